/*
 * Builds poses from position, angles and scale, and reads them back. The three axes are the
 * columns of a matrix: each tells where a unit step of the inner space leads in the outer one.
 * Pose and Rotation depend on the same order of turns, z, then x, then y, so a change to one needs
 * the same change in the other.
 */
#include "engine/stage/Affine.h"

#include "engine/stage/Products.h"

#include <numbers>

namespace Engine
{

namespace
{

constexpr float radiansPerDegree = std::numbers::pi_v<float> / 180;

// A vector of length 0 stays as it is instead of being divided by 0.
Vec3f Normal(Vec3f vector)
{
    const float length = vector.Length();
    return length > 0 ? vector * (1 / length) : vector;
}

// Takes what asin and atan2 answer, so one added circle is enough: -90 degrees becomes 270.
float FullCircle(float radians)
{
    const float degrees = radians / radiansPerDegree;
    return degrees < 0 ? degrees + 360 : degrees;
}

} // namespace

Affine Affine::Pose(Vec3f position, Vec3f rotation, Vec3f scale)
{
    Affine pose{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, position};
    if (rotation.z != 0)
    {
        const float sine = std::sin(rotation.z * radiansPerDegree);
        const float cosine = std::cos(rotation.z * radiansPerDegree);
        pose.X = {cosine, sine, 0};
        pose.Y = {-sine, cosine, 0};
    }
    if (rotation.x != 0 || rotation.y != 0)
    {
        const float sineX = std::sin(rotation.x * radiansPerDegree);
        const float cosineX = std::cos(rotation.x * radiansPerDegree);
        const float sineY = std::sin(rotation.y * radiansPerDegree);
        const float cosineY = std::cos(rotation.y * radiansPerDegree);
        const Affine tilt{{cosineY, 0, -sineY},
                          {sineY * sineX, cosineX, cosineY * sineX},
                          {sineY * cosineX, -sineX, cosineY * cosineX},
                          {}};
        // The turn about z leaves the z axis alone, so only X and Y have to be carried through the
        // tilt.
        pose.X = tilt.Direction(pose.X);
        pose.Y = tilt.Direction(pose.Y);
        pose.Z = tilt.Z;
    }
    // Scaling the finished axes stretches the object along its own directions, before it is
    // turned.
    pose.X *= scale.x;
    pose.Y *= scale.y;
    pose.Z *= scale.z;
    return pose;
}

Affine Affine::Inverse() const
{
    const float volume = Dot(X, Cross(Y, Z));
    if (volume == 0)
        return {{}, {}, {}, {}};
    // The rows of the inverse, turned into its columns.
    const Vec3f a = Cross(Y, Z) * (1 / volume);
    const Vec3f b = Cross(Z, X) * (1 / volume);
    const Vec3f c = Cross(X, Y) * (1 / volume);
    Affine inverse{{a.x, b.x, c.x}, {a.y, b.y, c.y}, {a.z, b.z, c.z}, {}};
    // Chosen so that the old origin lands on 0: with a scale of 2 and an origin at x = 3, it is
    // -1.5.
    inverse.Origin = -inverse.Direction(Origin);
    return inverse;
}

std::optional<Vec2f> Affine::SeenAt(Vec2f world) const
{
    const float area = X.x * Y.y - Y.x * X.y;
    if (area == 0)
        return std::nullopt;
    // Solves offset = X * x + Y * y, leaving out depth. With X (2, 0), Y (0, 4) and an offset of
    // (2, 2), the answer is (1, 0.5).
    const Vec2f offset{world.x - Origin.x, world.y - Origin.y};
    return Vec2f{offset.x * Y.y - offset.y * Y.x, offset.y * X.x - offset.x * X.y} * (1 / area);
}

Vec3f Affine::Rotation() const
{
    Vec3f x = Normal(X);
    const Vec3f y = Normal(Y);
    const Vec3f z = Normal(Z);
    // A mirrored space is no pure turn, so one axis is flipped before the angles are read.
    if (Dot(x, Cross(y, z)) < 0)
        x = -x;
    const float sineX = -z.y;
    // Looking straight up or down, the turns about y and z share one axis. All of it is given to
    // z: a pose of (90, 30, 50) reads back as (90, 0, 20).
    if (std::abs(sineX) > 0.99999f)
        return {sineX > 0 ? 90.f : 270.f, 0, FullCircle(std::atan2(-y.x, x.x))};
    return {FullCircle(std::asin(sineX)), FullCircle(std::atan2(z.x, z.z)), FullCircle(std::atan2(x.y, y.y))};
}

Vec3f Affine::Scale() const
{
    return {X.Length(), Y.Length(), Z.Length()};
}

} // namespace Engine

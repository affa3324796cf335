#pragma once

#include "engine/base/Vector.h"

#include <optional>

namespace Engine
{

// How one space lies in another: the pose of an object in the world, or a frozen copy of it. The x axis goes
// right, y up and z away from the viewer.
struct Affine
{
    Vec3f X{1, 0, 0};
    Vec3f Y{0, 1, 0};
    Vec3f Z{0, 0, 1};
    Vec3f Origin;

    // Degrees; turned about z first, then about x, then about y.
    static Affine Pose(Vec3f position, Vec3f rotation, Vec3f scale);

    constexpr Vec3f Direction(Vec3f inner) const { return X * inner.x + Y * inner.y + Z * inner.z; }
    constexpr Vec3f Point(Vec3f inner) const { return Origin + Direction(inner); }
    constexpr Affine operator*(const Affine& inner) const
    {
        return {Direction(inner.X), Direction(inner.Y), Direction(inner.Z), Point(inner.Origin)};
    }

    // A space that is flat (scaled to 0) has no inverse: all points of it then answer its origin.
    Affine Inverse() const;
    // What of its plane of x and y is seen at a place in the world; nothing of a plane that is scaled to 0.
    std::optional<Vec2f> SeenAt(Vec2f world) const;

    // Each from 0 up to 360.
    Vec3f Rotation() const;
    // Never negative: a mirrored space is not told from a turned one.
    Vec3f Scale() const;

    bool operator==(const Affine&) const = default;
};

} // namespace Engine

/*
 * Converts between world, viewport and pixels, and hands the camera's view to the render queue.
 * All of these go through EyeOf, so that drawing and conversions agree.
 */
#include "engine/stage/Camera.h"

#include "engine/stage/Object.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Texture.h"

namespace Engine
{

namespace
{

// Leaves out the scale of the object, so that only Size decides how much is seen.
Affine EyeOf(const Affine& world)
{
    return Affine::Pose(world.Origin, world.Rotation(), {1, 1, 1});
}

} // namespace

Vec2f Camera::PixelSize() const
{
    return Target ? Vec2f{float(Target->Width()), float(Target->Height())} : Stage().Screen.Size;
}

Vec2f Camera::ToViewport(Vec3f world) const
{
    const Vec3f seen = EyeOf(Owner().World()).Inverse().Point(world);
    // With a Size of 5 and an aspect of 2 the view is 20 units wide, so x = 10 lies at the right
    // edge, 1.
    return {0.5f + seen.x / (2 * Size * Aspect()), 0.5f + seen.y / (2 * Size)};
}

Vec2f Camera::ToScreen(Vec3f world) const
{
    const Vec2f point = ToViewport(world);
    const Vec2f pixels = PixelSize();
    return {point.x * pixels.x, point.y * pixels.y};
}

Vec3f Camera::ToWorld(Vec2f screen, float depth) const
{
    const Vec2f pixels = PixelSize();
    const float unitsPerPixel = 2 * Size / pixels.y;
    return EyeOf(Owner().World())
        .Point({(screen.x - pixels.x / 2) * unitsPerPixel, (screen.y - pixels.y / 2) * unitsPerPixel, depth});
}

void Camera::OnDraw(RenderQueue& queue, const DrawPlace& place)
{
    queue.AddView({EyeOf(place.World), Size, Layers, Order,
                   ClearsFirst ? std::optional(Background) : std::nullopt, Target.get()});
}

} // namespace Engine

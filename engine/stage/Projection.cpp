/*
 * Works out where the world or a canvas lies on a target, in coordinates from -1 to 1, and which
 * pixels a box covers there.
 */
#include "engine/stage/Projection.h"

#include <cmath>
#include <utility>

namespace Engine
{

Projection ProjectionOf(const View& view, Vec2f pixels)
{
    const Affine seen = view.Eye.Inverse();
    // Size is half the height: y = Size lands at 1. At 1920 by 1080 a Size of 5 shows 8.89 to
    // either side.
    const float width = view.Size * pixels.x / pixels.y;
    const auto scaled = [&](Vec3f axis) { return Vec2f{axis.x / width, axis.y / view.Size}; };
    return {scaled(seen.X), scaled(seen.Y), scaled(seen.Origin)};
}

Projection ProjectionOfCanvas(float width, Vec2f pixels)
{
    // A unit is equally long both ways: 1920 units on 1920 by 1080 pixels give 2 / 1920 and 2 /
    // 1080.
    return {{2 / width, 0}, {0, 2 / width * pixels.x / pixels.y}, {-1, -1}};
}

Box OnScreen(const Box& box, const Projection& projection, Vec2f pixels)
{
    const auto range = [&](float x, float y, float offset, float size)
    {
        const float middle = x * (box.Min.x + box.Max.x) / 2 + y * (box.Min.y + box.Max.y) / 2 + offset;
        // Absolute values keep a turned box within the result.
        const float half =
            (std::abs(x) * (box.Max.x - box.Min.x) + std::abs(y) * (box.Max.y - box.Min.y)) / 2;
        return std::pair((middle - half + 1) / 2 * size, (middle + half + 1) / 2 * size);
    };
    const auto [left, right] = range(projection.X.x, projection.Y.x, projection.Offset.x, pixels.x);
    const auto [bottom, top] = range(projection.X.y, projection.Y.y, projection.Offset.y, pixels.y);
    return {{left, bottom}, {right, top}};
}

bool IsSeenBy(const View& view, const RenderQueue::Piece& piece)
{
    return !piece.Order.IsOnCanvas && (view.Layers >> piece.ObjectLayer & 1) != 0;
}

} // namespace Engine

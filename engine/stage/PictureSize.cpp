#include "engine/stage/PictureSize.h"

#include "engine/stage/Texture.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace Engine
{

// The shader reads the copy that has most nearly as many pixels as the screen, along the side where the
// picture is the less pressed together.
int HalvingsFor(const RenderQueue& queue, const RenderQueue::Piece& piece, float pixelsPerUnit)
{
    const Vec2f size{float(piece.Brush.Texture->Width()), float(piece.Brush.Texture->Height())};
    const std::span<const Vertex> vertices = queue.Vertices();
    const auto indices = queue.Indices().subspan(piece.FirstIndex, piece.IndexCount);
    float least = std::numeric_limits<float>::max(); // squared, of the picture's pixels for one of the screen
    for (std::size_t index = 0; index + 2 < indices.size(); index += 3)
    {
        const Vertex& corner = vertices[indices[index]];
        const auto sides = [&](std::size_t other)
        {
            const Vertex& end = vertices[indices[index + other]];
            const Vec2f uv = end.Uv - corner.Uv;
            return std::pair((end.Position - corner.Position) * pixelsPerUnit,
                             Vec2f{uv.x * size.x, uv.y * size.y});
        };
        const auto [a, uvA] = sides(1);
        const auto [b, uvB] = sides(2);
        const float area = a.x * b.y - a.y * b.x;
        if (std::abs(area) < 0.01f)
            continue;
        const Vec2f across = (uvA * b.y - uvB * a.y) * (1 / area);
        const Vec2f down = (uvB * a.x - uvA * b.x) * (1 / area);
        for (const Vec2f step : {across, down})
            if (const float length = step.x * step.x + step.y * step.y; length > 0) // or all of it is alike
                least = std::min(least, length);
    }
    constexpr float rounding = 0.45f; // a little less than half, for what the shader finds out less exactly
    return int(std::ceil(std::log2(least) / 2 + rounding)) - 1;
}

} // namespace Engine

#include "tools/bake/Parts.h"

#include <algorithm>
#include <vector>

namespace Engine
{

namespace
{

// A pixel of the smallest copy.
constexpr int blending = 4;
// Smaller ones cost more calls than they hide pixels.
constexpr int leastOpaque = 48 * 48;

// Pixels, without the last ones.
struct PixelBox
{
    int Left = 0;
    int Bottom = 0;
    int Right = 0;
    int Top = 0;

    int Count() const { return (Right - Left) * (Top - Bottom); }
};

template <class IsVisible>
PixelBox FindVisible(int width, int height, IsVisible isVisible)
{
    PixelBox box{width, height, 0, 0};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (isVisible(x, y))
                box = {std::min(box.Left, x), std::min(box.Bottom, y), std::max(box.Right, x + 1),
                       std::max(box.Top, y + 1)};
    return box;
}

// The largest one that has no other pixels. Each row stands on the columns that go down from it.
template <class IsOpaque>
PixelBox FindOpaque(int width, int height, IsOpaque isOpaque)
{
    struct Step
    {
        int Left;
        int Height;
    };
    PixelBox largest;
    std::vector<int> columns(std::size_t(width) + 1);
    std::vector<Step> steps;
    for (int y = 0; y < height; ++y)
    {
        steps.clear();
        for (int x = 0; x <= width; ++x)
        {
            int& column = columns[std::size_t(x)];
            column = x < width && isOpaque(x, y) ? column + 1 : 0;
            int left = x;
            for (; !steps.empty() && steps.back().Height >= column; steps.pop_back())
            {
                left = steps.back().Left;
                const PixelBox box{left, y + 1 - steps.back().Height, x, y + 1};
                if (box.Count() > largest.Count())
                    largest = box;
            }
            steps.push_back({left, column});
        }
    }
    return largest;
}

} // namespace

PictureParts FindParts(const Texture& page, int x, int y, int width, int height)
{
    const auto opacityAt = [&](int column, int row)
    { return page.Pixels()[std::size_t(y + row) * std::size_t(page.Width()) + std::size_t(x + column)].a; };
    PixelBox visible =
        FindVisible(width, height, [&](int column, int row) { return opacityAt(column, row) > 0; });
    visible = {std::max(visible.Left - blending, 0), std::max(visible.Bottom - blending, 0),
               std::min(visible.Right + blending, width), std::min(visible.Top + blending, height)};
    PixelBox opaque =
        FindOpaque(width, height, [&](int column, int row) { return opacityAt(column, row) == 255; });
    // The edge of a picture goes on around it.
    opaque = {opaque.Left > 0 ? opaque.Left + blending : 0, opaque.Bottom > 0 ? opaque.Bottom + blending : 0,
              opaque.Right < width ? opaque.Right - blending : width,
              opaque.Top < height ? opaque.Top - blending : height};
    const bool isWorthIt =
        opaque.Right > opaque.Left && opaque.Top > opaque.Bottom && opaque.Count() >= leastOpaque;

    const auto uv = [&](const PixelBox& box) -> Box
    {
        const Vec2f size{float(page.Width()), float(page.Height())};
        return {{float(x + box.Left) / size.x, float(y + box.Bottom) / size.y},
                {float(x + box.Right) / size.x, float(y + box.Top) / size.y}};
    };
    return {visible.Right > visible.Left ? uv(visible) : Box(), isWorthIt ? uv(opaque) : Box()};
}

} // namespace Engine

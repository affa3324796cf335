#include "tools/bake/Parts.h"

#include <algorithm>
#include <numeric>
#include <utility>
#include <vector>

namespace Engine
{

namespace
{

// A pixel of the smallest copy.
constexpr int blending = 4;
// Smaller ones cost more calls than they hide pixels.
constexpr int leastOpaque = 48 * 48;
// Pixels of a picture that is worth several parts.
constexpr int large = 100'000;

// Pixels, without the last ones.
struct PixelBox
{
    int Left = 0;
    int Bottom = 0;
    int Right = 0;
    int Top = 0;

    int Count() const { return std::max(Right - Left, 0) * std::max(Top - Bottom, 0); }
};

template <class IsVisible>
PixelBox FindVisible(const PixelBox& area, IsVisible isVisible)
{
    PixelBox box{area.Right, area.Top, area.Left, area.Bottom};
    for (int y = area.Bottom; y < area.Top; ++y)
        for (int x = area.Left; x < area.Right; ++x)
            if (isVisible(x, y))
                box = {std::min(box.Left, x), std::min(box.Bottom, y), std::max(box.Right, x + 1),
                       std::max(box.Top, y + 1)};
    return box;
}

// Of a large picture: tiles where there is anything, joined in rows, and rows that are alike.
template <class IsVisible>
std::vector<PixelBox> FindVisibleTiles(int width, int height, IsVisible isVisible)
{
    constexpr int tile = 32;
    std::vector<PixelBox> boxes;
    std::size_t firstOfLast = 0; // row
    for (int y = 0; y < height; y += tile)
    {
        const std::size_t first = boxes.size();
        const int top = std::min(y + tile, height);
        for (int x = 0; x < width; x += tile)
        {
            const int right = std::min(x + tile, width);
            const PixelBox around{std::max(x - blending, 0), std::max(y - blending, 0),
                                  std::min(right + blending, width), std::min(top + blending, height)};
            if (FindVisible(around, isVisible).Count() == 0)
                continue;
            if (boxes.size() > first && boxes.back().Right == x)
                boxes.back().Right = right;
            else
                boxes.push_back({x, y, right, top});
        }
        const auto isSame = [&](const PixelBox& below, const PixelBox& above)
        { return below.Left == above.Left && below.Right == above.Right && below.Top == above.Bottom; };
        const auto last = boxes.begin() + std::ptrdiff_t(firstOfLast);
        const auto row = boxes.begin() + std::ptrdiff_t(first);
        if (first > firstOfLast && std::equal(last, row, row, boxes.end(), isSame))
        {
            std::for_each(last, row, [&](PixelBox& box) { box.Top = top; });
            boxes.erase(row, boxes.end());
        }
        else
            firstOfLast = first;
    }
    return boxes;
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
    const auto isVisible = [&](int column, int row) { return opacityAt(column, row) > 0; };
    PixelBox around = FindVisible({0, 0, width, height}, isVisible);
    around = {std::max(around.Left - blending, 0), std::max(around.Bottom - blending, 0),
              std::min(around.Right + blending, width), std::min(around.Top + blending, height)};
    std::vector<PixelBox> visible{around};
    if (width * height >= large)
    {
        std::vector<PixelBox> tiles = FindVisibleTiles(width, height, isVisible);
        const int count = std::accumulate(tiles.begin(), tiles.end(), 0,
                                          [](int sum, const PixelBox& box) { return sum + box.Count(); });
        if (count < around.Count() * 3 / 4)
            visible = std::move(tiles);
    }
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
    PictureParts parts{.Visible = {}, .Opaque = isWorthIt ? uv(opaque) : Box()};
    for (const PixelBox& box : visible)
        parts.Visible.push_back(box.Count() > 0 ? uv(box) : Box());
    return parts;
}

} // namespace Engine

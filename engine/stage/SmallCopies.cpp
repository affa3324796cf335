/*
 * Halves a picture up to twice on the CPU and packs the results into one texture with it.
 * SmallCopiesOf alone decides sizes and columns; AddSmallCopies follows its list and makes each
 * copy from the one before, so the list must run from large to small.
 */
#include "engine/stage/SmallCopies.h"

#include "engine/stage/Texture.h"

#include <algorithm>

namespace Engine
{

namespace
{

// Neighbours in an atlas are too near for more.
constexpr int MaximalCount = 2;

Pixel Mean(const Pixel& a, const Pixel& b, const Pixel& c, const Pixel& d)
{
    // The sum is an int, so four bytes can't overflow it. Adding 2 rounds to the nearest: 1, 1, 2
    // and 2 give 2, not 1.
    const auto mean = [&](std::uint8_t Pixel::*channel)
    { return std::uint8_t((a.*channel + b.*channel + c.*channel + d.*channel + 2) / 4); };
    return {mean(&Pixel::r), mean(&Pixel::g), mean(&Pixel::b), mean(&Pixel::a)};
}

} // namespace

std::vector<SmallCopy> SmallCopiesOf(int width, int height)
{
    std::vector<SmallCopy> copies;
    // 100 by 60 gives 50 by 30 at column 0, then 25 by 15 at column 50, as the step is the width
    // already halved.
    for (int column = 0; int(copies.size()) < MaximalCount && width > 1 && height > 1; column += width)
    {
        width /= 2;
        height /= 2;
        copies.push_back({width, height, column});
    }
    return copies;
}

std::shared_ptr<const Texture> AddSmallCopies(const Texture& picture)
{
    const int width = picture.Width();
    auto all = std::make_shared<Texture>(width, picture.Height() + picture.Height() / 2);
    const std::span<Pixel> pixels = all->Change();
    std::ranges::copy(picture.Pixels(), pixels.begin());
    const auto strip = pixels.subspan(picture.Pixels().size());
    const Pixel* larger = pixels.data();
    for (const SmallCopy& copy : SmallCopiesOf(width, picture.Height()))
    {
        for (int y = 0; y < copy.Height; ++y)
        {
            // Picture and copies share rows of the full width, so the same stride serves both. An
            // odd last row or column is left out.
            const Pixel* lower = larger + 2 * y * width;
            const Pixel* upper = lower + width;
            Pixel* target = &strip[std::size_t(y * width + copy.Column)];
            for (int x = 0; x < copy.Width; ++x)
                target[x] = Mean(lower[2 * x], lower[2 * x + 1], upper[2 * x], upper[2 * x + 1]);
        }
        larger = &strip[std::size_t(copy.Column)];
    }
    return all;
}

} // namespace Engine

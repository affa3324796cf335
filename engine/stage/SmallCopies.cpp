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
    const auto mean = [&](std::uint8_t Pixel::*channel)
    { return std::uint8_t((a.*channel + b.*channel + c.*channel + d.*channel + 2) / 4); };
    return {mean(&Pixel::r), mean(&Pixel::g), mean(&Pixel::b), mean(&Pixel::a)};
}

} // namespace

std::vector<SmallCopy> SmallCopiesOf(int width, int height)
{
    std::vector<SmallCopy> copies;
    for (int row = height; int(copies.size()) < MaximalCount && std::max(width, height) > 1; row += height)
    {
        width = std::max(1, width / 2);
        height = std::max(1, height / 2);
        copies.push_back({width, height, row});
    }
    return copies;
}

std::shared_ptr<const Texture> AddSmallCopies(const Texture& picture)
{
    const std::vector<SmallCopy> copies = SmallCopiesOf(picture.Width(), picture.Height());
    const int height = copies.empty() ? picture.Height() : copies.back().FirstRow + copies.back().Height;
    auto all = std::make_shared<Texture>(picture.Width(), height);
    const std::span<Pixel> pixels = all->Change();
    std::ranges::copy(picture.Pixels(), pixels.begin());
    const auto row = [&](int number) { return &pixels[std::size_t(number) * std::size_t(all->Width())]; };
    SmallCopy last{picture.Width(), picture.Height(), 0};
    for (const SmallCopy& copy : copies)
    {
        for (int y = 0; y < copy.Height; ++y)
        {
            const Pixel* lower = row(last.FirstRow + std::min(2 * y, last.Height - 1));
            const Pixel* upper = row(last.FirstRow + std::min(2 * y + 1, last.Height - 1));
            Pixel* target = row(copy.FirstRow + y);
            for (int x = 0; x < copy.Width; ++x)
            {
                const int right = std::min(2 * x + 1, last.Width - 1);
                target[x] = Mean(lower[2 * x], lower[right], upper[2 * x], upper[right]);
            }
        }
        last = copy;
    }
    return all;
}

} // namespace Engine

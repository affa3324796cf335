#include "engine/stage/Halving.h"

#include <algorithm>

namespace Engine
{

namespace
{

Pixel Mean(const Pixel& a, const Pixel& b, const Pixel& c, const Pixel& d)
{
    const auto mean = [&](std::uint8_t Pixel::*channel)
    { return std::uint8_t((a.*channel + b.*channel + c.*channel + d.*channel + 2) / 4); };
    return {mean(&Pixel::r), mean(&Pixel::g), mean(&Pixel::b), mean(&Pixel::a)};
}

} // namespace

int HalvingsOf(int width, int height)
{
    const int size = std::min(width, height);
    return size >= 4 ? 2 : size / 2;
}

Texture Halve(const Texture& picture)
{
    Texture half(picture.Width() / 2, picture.Height() / 2);
    const std::span<Pixel> pixels = half.Change();
    const auto width = std::size_t(picture.Width());
    for (std::size_t place = 0; place < pixels.size(); ++place)
    {
        const std::size_t column = place % std::size_t(half.Width());
        const std::size_t row = place / std::size_t(half.Width());
        const auto lower = picture.Pixels().subspan(2 * (row * width + column));
        const auto upper = lower.subspan(width);
        pixels[place] = Mean(lower[0], lower[1], upper[0], upper[1]);
    }
    return half;
}

} // namespace Engine

#include "engine/stage/Gradient.h"

#include "engine/stage/Texture.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace Engine
{

namespace
{

template <class Key, class Mix>
auto Between(const std::vector<Key>& keys, float time, Mix mix)
{
    const auto after = std::ranges::upper_bound(keys, time, {}, &Key::Time);
    if (after == keys.begin())
        return mix(keys.front(), keys.front(), 0);
    if (after == keys.end())
        return mix(keys.back(), keys.back(), 0);
    const Key& before = *std::prev(after);
    return mix(before, *after, (time - before.Time) / (after->Time - before.Time));
}

} // namespace

Color Gradient::At(float time) const
{
    const Color color = Colors.empty() ? White
                                       : Between(Colors, time,
                                                 [](const ColorKey& from, const ColorKey& to, float share)
                                                 { return Lerp(from.Color, to.Color, share); });
    const float opacity = Opacities.empty()
                              ? 1
                              : Between(Opacities, time,
                                        [](const OpacityKey& from, const OpacityKey& to, float share)
                                        { return std::lerp(from.Opacity, to.Opacity, share); });
    return color.WithAlpha(color.a * opacity);
}

void Gradient::Paint(std::span<Pixel> row) const
{
    const float last = std::max(float(row.size()) - 1, 1.0f);
    for (std::size_t column = 0; column < row.size(); ++column)
    {
        const Color color = At(float(column) / last);
        const auto channel = [](float value) { return std::uint8_t(std::lround(value * 255)); };
        row[column] = {channel(color.r), channel(color.g), channel(color.b), channel(color.a)};
    }
}

} // namespace Engine

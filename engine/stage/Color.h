#pragma once

#include <boost/describe/class.hpp>

namespace Engine
{

// Red, green, blue and opacity. Templates write it as "#RRGGBB" or "#RRGGBBAA". Light above 1 brightens what
// it is multiplied with.
struct Color
{
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;

    bool operator==(const Color&) const = default;

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr Color operator*(Color other) const
    {
        return {r * other.r, g * other.g, b * other.b, a * other.a};
    }
};
BOOST_DESCRIBE_STRUCT(Color, (), (r, g, b, a))

constexpr Color Lerp(Color from, Color to, float share)
{
    const auto mix = [share](float a, float b) { return a * (1 - share) + b * share; };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

inline constexpr Color White{1, 1, 1, 1};
inline constexpr Color Clear{1, 1, 1, 0};

} // namespace Engine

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

inline constexpr Color White{1, 1, 1, 1};
inline constexpr Color Clear{1, 1, 1, 0};

} // namespace Engine

#pragma once

#include "engine/stage/Color.h"

#include <boost/describe/class.hpp>

#include <span>
#include <vector>

namespace Engine
{

struct Pixel;

struct ColorKey
{
    float Time = 0;
    Engine::Color Color;

    bool operator==(const ColorKey&) const = default;
};
BOOST_DESCRIBE_STRUCT(ColorKey, (), (Time, Color))

struct OpacityKey
{
    float Time = 0;
    float Opacity = 1;

    bool operator==(const OpacityKey&) const = default;
};
BOOST_DESCRIBE_STRUCT(OpacityKey, (), (Time, Opacity))

// Colours from 0 to 1, with an opacity of their own. Keys stand in the order of their times; beyond the first
// and the last one nothing changes. Without any it is opaque white.
struct Gradient
{
    std::vector<ColorKey> Colors;
    std::vector<OpacityKey> Opacities;

    Color At(float time) const;
    // The first pixel is at 0, the last one at 1.
    void Paint(std::span<Pixel> row) const;

    bool operator==(const Gradient&) const = default;
};
BOOST_DESCRIBE_STRUCT(Gradient, (), (Colors, Opacities))

} // namespace Engine

#pragma once

#include "engine/base/Curve.h"

#include <boost/describe/class.hpp>

namespace Engine
{

// A value with some chance in it: somewhere between two curves over time.
struct ValueRange
{
    Curve Low;
    Curve High; // without keys the same as Low

    static ValueRange Constant(float value) { return {Curve::Constant(value), {}}; }
    static ValueRange Between(float low, float high) { return {Curve::Constant(low), Curve::Constant(high)}; }

    // The blend goes from 0, the low curve, to 1, the high one.
    float At(float time, float blend) const
    {
        const float low = Low.At(time);
        return High.Keys.empty() ? low : low + (High.At(time) - low) * blend;
    }
};
BOOST_DESCRIBE_STRUCT(ValueRange, (), (Low, High))

} // namespace Engine

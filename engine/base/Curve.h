#pragma once

#include <boost/describe/class.hpp>

#include <vector>

namespace Engine
{

struct Keyframe
{
    float Time = 0;
    float Value = 0;
    // The slopes with which the curve reaches the key and leaves it.
    float InTangent = 0;
    float OutTangent = 0;

    bool operator==(const Keyframe&) const = default;
};
BOOST_DESCRIBE_STRUCT(Keyframe, (), (Time, Value, InTangent, OutTangent))

// A value that changes smoothly over time. Before the first key and after the last one it stands still; a
// curve without keys is 0.
struct Curve
{
    std::vector<Keyframe> Keys; // in the order of their times

    static Curve Constant(float value);
    // From 0 at 0 to 1 at 1; answers every time in between exactly.
    static Curve Linear();

    float At(float time) const;
    float LastTime() const { return Keys.empty() ? 0 : Keys.back().Time; }

    bool operator==(const Curve&) const = default;
};
BOOST_DESCRIBE_STRUCT(Curve, (), (Keys))

} // namespace Engine

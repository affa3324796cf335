#include "engine/base/Curve.h"

#include <algorithm>

namespace Engine
{

Curve Curve::Constant(float value)
{
    return {{{.Value = value}}};
}

Curve Curve::Linear()
{
    return {{{.Time = 0, .Value = 0, .InTangent = 1, .OutTangent = 1},
             {.Time = 1, .Value = 1, .InTangent = 1, .OutTangent = 1}}};
}

float Curve::At(float time) const
{
    if (Keys.empty())
        return 0;
    const auto next = std::ranges::upper_bound(Keys, time, {}, &Keyframe::Time);
    if (next == Keys.begin())
        return Keys.front().Value;
    if (next == Keys.end())
        return Keys.back().Value;

    // The cubic that passes both keys with their tangents, in powers of the time since the first of the two.
    // On a straight line the higher terms are exactly 0.
    const Keyframe& from = *(next - 1);
    const float length = next->Time - from.Time;
    const float slope = (next->Value - from.Value) / length;
    const float square = (3 * slope - 2 * from.OutTangent - next->InTangent) / length;
    const float cube = (from.OutTangent + next->InTangent - 2 * slope) / (length * length);
    const float t = time - from.Time;
    return from.Value + t * (from.OutTangent + t * (square + t * cube));
}

} // namespace Engine

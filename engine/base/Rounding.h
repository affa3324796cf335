#pragma once

#include <cmath>

namespace Engine
{

// The nearest whole number; exact halves go to the even one, so that 2.5 gives 2 and 3.5 gives 4.
inline int RoundHalfToEven(float value)
{
    return static_cast<int>(std::nearbyint(value));
}

} // namespace Engine

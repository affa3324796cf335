#pragma once

#include <cmath>
#include <cstdint>

namespace Engine
{

// The nearest whole number; exact halves go to the even one, so that 2.5 gives 2 and 3.5 gives 4.
inline int RoundHalfToEven(float value)
{
    return static_cast<int>(std::nearbyint(value));
}

// Keeps the low 8 bits: 200 gives -56.
constexpr std::int8_t WrapToInt8(int value)
{
    return static_cast<std::int8_t>(value);
}

} // namespace Engine

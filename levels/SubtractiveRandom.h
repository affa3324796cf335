#pragma once

#include <array>
#include <cstdint>

namespace Vorsk::Shared
{

// The subtractive generator with a table of 55, which gives every player of an event the same endless levels.
class SubtractiveRandom
{
public:
    explicit SubtractiveRandom(std::int32_t seed);

    // 0 to 2147483646.
    std::int32_t Next();
    // Below the limit.
    std::int32_t Next(std::int32_t limit);

private:
    std::array<std::int32_t, 56> _table{};
    int _first = 0;
    int _second = 21;
};

} // namespace Vorsk::Shared

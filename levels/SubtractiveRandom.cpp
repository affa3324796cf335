/*
 * Produces a repeatable series of numbers from a seed by subtracting entries of a table. The
 * constructor fills and mixes places 1 to 55, and each draw overwrites one of them, so a result
 * depends on the seed and the draws before it. Changing any step changes which endless levels
 * players get.
 */
#include "levels/SubtractiveRandom.h"

#include <cstdlib>
#include <limits>

namespace Vorsk::Shared
{

namespace
{

constexpr std::int32_t largest = std::numeric_limits<std::int32_t>::max();

// Wraps around, and lifts what is negative.
std::int32_t Difference(std::int32_t left, std::int32_t right)
{
    const auto difference =
        static_cast<std::int32_t>(static_cast<std::uint32_t>(left) - static_cast<std::uint32_t>(right));
    return difference < 0 ? difference + largest : difference;
}

} // namespace

SubtractiveRandom::SubtractiveRandom(std::int32_t seed)
{
    // The smallest integer has no positive counterpart, so it is replaced. Seeds 5 and -5 give the
    // same series.
    const std::int32_t size = seed == std::numeric_limits<std::int32_t>::min() ? largest : std::abs(seed);
    std::int32_t last = static_cast<std::int32_t>(161803398 - static_cast<std::int64_t>(size));
    std::int32_t next = 1;
    _table[55] = last;
    for (std::size_t i = 1; i < 55; ++i)
    {
        // 21 and 55 share no factor, so this reaches each place from 1 to 54 once: 21, 42, 8 and
        // so on.
        const std::size_t place = 21 * i % 55;
        _table[place] = next;
        next = Difference(last, next);
        last = _table[place];
    }
    for (int round = 0; round < 4; ++round)
        for (std::size_t i = 1; i < 56; ++i)
            _table[i] = Difference(_table[i], _table[1 + (i + 30) % 55]);
}

std::int32_t SubtractiveRandom::Next()
{
    // Place 0 is unused, so 55 is followed by 1.
    const auto advance = [](int& cursor) { cursor = cursor == 55 ? 1 : cursor + 1; };
    advance(_first);
    advance(_second);
    std::int32_t& entry = _table[static_cast<std::size_t>(_first)];
    const std::int64_t difference =
        static_cast<std::int64_t>(entry) - _table[static_cast<std::size_t>(_second)];
    // Keeps the draw below largest, or Next(limit) could reach the limit itself.
    std::int32_t drawn = static_cast<std::int32_t>(difference == largest ? largest - 1 : difference);
    if (drawn < 0)
        drawn += largest;
    return entry = drawn;
}

std::int32_t SubtractiveRandom::Next(std::int32_t limit)
{
    // Scales the draw down to 0 up to limit - 1: 1,073,741,824 with a limit of 10 gives 5.
    return static_cast<std::int32_t>(Next() * (1.0 / largest) * limit);
}

} // namespace Vorsk::Shared

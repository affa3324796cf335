#pragma once

#include <cstdint>
#include <random>

namespace Vorsk::Core
{

// Where random numbers come from. A level takes every decision from one seeded source, and its replay must
// get the same numbers on every machine: each call below takes exactly one word, also when there is nothing
// to choose, and a call that fails takes none.
class RandomSource
{
public:
    virtual ~RandomSource() = default;

    virtual std::uint32_t NextUInt32() = 0;

    // 0 to 1, both included.
    double Sample();
    // 0 to 2147483647.
    int Next();
    // minValue to maxValue. The upper end comes up only once in 2^32 draws: use PickIndex for an index.
    int Next(int minValue, int maxValue);
    int Next(int maxValue);
};

// An index into a list of that many elements.
int PickIndex(RandomSource& random, int count);

class MersenneTwisterRandom final : public RandomSource
{
public:
    explicit MersenneTwisterRandom(int seed);

    void Reseed(int seed);
    int GetSeed() const { return _seed; }

    std::uint32_t NextUInt32() override { return _mt(); }

private:
    // std::mt19937 with words of 32 bits, which halves the cost of a copy.
    std::mersenne_twister_engine<std::uint32_t, 32, 624, 397, 31, 0x9908B0DF, 11, 0xFFFFFFFF, 7, 0x9D2C5680,
                                 15, 0xEFC60000, 18, 1812433253>
        _mt;
    int _seed;
};

// A seed that nobody can foresee, 0 to 2147483647.
int UnpredictableSeed();

} // namespace Vorsk::Core

#include "core/Random.h"

#include "engine/base/Errors.h"

#include <algorithm>

namespace Vorsk::Core
{

double RandomSource::Sample()
{
    return NextUInt32() * (1.0 / 4294967295.0);
}

int RandomSource::Next()
{
    return static_cast<int>(NextUInt32() >> 1);
}

int RandomSource::Next(int minValue, int maxValue)
{
    if (maxValue < minValue)
        throw Engine::ArgumentOutOfRangeError("minValue", "minValue cannot be greater than maxValue");
    const double range = static_cast<double>(maxValue) - minValue;
    return static_cast<int>(minValue + static_cast<std::int64_t>(Sample() * range));
}

int RandomSource::Next(int maxValue)
{
    return Next(0, maxValue);
}

int PickIndex(RandomSource& random, int count)
{
    return std::min(random.Next(count), std::max(count - 1, 0));
}

MersenneTwisterRandom::MersenneTwisterRandom(int seed)
{
    Reseed(seed);
}

void MersenneTwisterRandom::Reseed(int seed)
{
    _mt.seed(static_cast<std::uint32_t>(seed));
    _seed = seed;
}

int UnpredictableSeed()
{
    return static_cast<int>(std::random_device()() >> 1);
}

} // namespace Vorsk::Core

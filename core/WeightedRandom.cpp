#include "core/WeightedRandom.h"

#include <cstdint>
#include <numeric>
#include <stdexcept>

namespace Vorsk::Core::WeightedRandom
{

RandomSource& DefaultRandom()
{
    static MersenneTwisterRandom random(UnpredictableSeed());
    return random;
}

std::size_t GetRandomIndex(const std::vector<int>& weights, RandomSource& random)
{
    const std::int64_t total = std::accumulate(weights.begin(), weights.end(), std::int64_t{0});
    if (total != static_cast<int>(total))
        throw std::overflow_error("The sum of the weights is too large");

    int draw = PickIndex(random, static_cast<int>(total));
    for (std::size_t index = 0; index < weights.size(); ++index)
    {
        if (draw < weights[index])
            return index;
        draw -= weights[index];
    }
    throw Engine::InvalidOperationError("Should never reach here if weights are properly handled");
}

} // namespace Vorsk::Core::WeightedRandom

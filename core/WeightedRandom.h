#pragma once

#include "core/Random.h"
#include "engine/base/Errors.h"

#include <cstddef>
#include <vector>

namespace Vorsk::Core::WeightedRandom
{

// For choices that nobody has to repeat. On the main thread only.
RandomSource& DefaultRandom();

// An index, drawn in proportion to its weight. One of weight 0 is never drawn.
std::size_t GetRandomIndex(const std::vector<int>& weights, RandomSource& random);

template <class T>
const T& GetRandom(const std::vector<T>& values, const std::vector<int>& weights,
                   RandomSource& random = DefaultRandom())
{
    if (values.size() != weights.size())
        throw Engine::ArgumentError("The number of values must match the number of weights");
    return values[GetRandomIndex(weights, random)];
}

// All weigh the same.
template <class T>
const T& GetRandom(const std::vector<T>& values, RandomSource& random = DefaultRandom())
{
    return GetRandom(values, std::vector<int>(values.size(), 1), random);
}

} // namespace Vorsk::Core::WeightedRandom

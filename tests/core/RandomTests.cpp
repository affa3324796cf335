#include "core/Random.h"
#include "core/WeightedRandom.h"
#include "engine/base/Errors.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

namespace
{

using namespace Vorsk::Core;
using testing::ElementsAre;

constexpr std::uint32_t highest = 0xFFFFFFFF;

template <class Draw>
auto Draws(int count, Draw draw)
{
    std::vector<decltype(draw())> draws;
    for (int i = 0; i < count; ++i)
        draws.push_back(draw());
    return draws;
}

// Hands out one word again and again.
struct SameWord final : RandomSource
{
    explicit SameWord(std::uint32_t word)
        : Word(word)
    {
    }
    std::uint32_t NextUInt32() override { return Word; }
    std::uint32_t Word;
};

// Recorded levels break with any of these numbers.
TEST(MersenneTwisterRandom, RepeatsTheNumbersOfASeed)
{
    MersenneTwisterRandom random(25);
    EXPECT_THAT(Draws(5, [&] { return random.NextUInt32(); }),
                ElementsAre(3737154692, 2989580606, 2500860378, 1860790415, 1197604157));
    random.Reseed(25);
    EXPECT_THAT(Draws(5, [&] { return random.Next(); }),
                ElementsAre(1868577346, 1494790303, 1250430189, 930395207, 598802078));
    random.Reseed(25);
    EXPECT_THAT(Draws(20, [&] { return random.Next(10); }),
                ElementsAre(8, 6, 5, 4, 2, 0, 1, 1, 4, 1, 1, 2, 6, 6, 4, 1, 5, 2, 3, 7));
    random.Reseed(25);
    EXPECT_EQ(Draws(625, [&] { return random.NextUInt32(); }).back(), 2331509120) << "the second block";
    random.Reseed(25);
    EXPECT_EQ(Draws(17, [&] { return random.Next(std::numeric_limits<int>::max()); }).back(), 1194493391)
        << "the divisor is 2^32 - 1";

    EXPECT_EQ(MersenneTwisterRandom(5489).NextUInt32(), 3499211612);
}

TEST(RandomSource, TakesOneWordForEachCallAndNoneForAFailure)
{
    MersenneTwisterRandom random(25);
    EXPECT_THROW(random.Next(3, 2), Engine::ArgumentOutOfRangeError);
    EXPECT_THROW(random.Next(-1), Engine::ArgumentOutOfRangeError);
    EXPECT_EQ(random.Next(7, 7), 7);
    EXPECT_EQ(random.Next(0), 0);
    EXPECT_EQ(PickIndex(random, 1), 0);
    EXPECT_EQ(random.NextUInt32(), 1860790415) << "the fourth word";
}

TEST(RandomSource, ReachesTheUpperEndButNeverPicksIt)
{
    SameWord random(highest);
    EXPECT_EQ(random.Sample(), 1.0);
    EXPECT_EQ(random.Next(-5, 10), 10);
    EXPECT_EQ(PickIndex(random, 10), 9);
    EXPECT_EQ(PickIndex(random, 0), 0);
}

TEST(WeightedRandom, PicksInProportion)
{
    const std::vector<std::string> values = {"first", "second", "third"};
    const std::vector<int> weights = {1, 0, 2};
    const struct
    {
        std::uint32_t Word;
        const char* Picked;
    } cases[] = {
        {0, "first"}, {highest / 3 + 1, "third"}, {highest / 3 * 2 + 1, "third"}, {highest, "third"}};
    for (const auto& [word, picked] : cases)
    {
        SameWord random(word);
        EXPECT_EQ(WeightedRandom::GetRandom(values, weights, random), picked) << word;
    }
    SameWord random(highest / 2);
    EXPECT_EQ(WeightedRandom::GetRandom(values, random), "second");
}

TEST(WeightedRandom, RefusesWeightsThatCannotBeDrawn)
{
    MersenneTwisterRandom random(25);
    const auto draw = [&](std::vector<int> weights) {
        return WeightedRandom::GetRandom(std::vector<int>{1, 2}, weights, random);
    };

    EXPECT_THROW(draw({1}), Engine::ArgumentError);
    EXPECT_THROW(draw({0, 0}), Engine::InvalidOperationError);
    EXPECT_THROW(draw({1, -2}), Engine::ArgumentOutOfRangeError);
    EXPECT_THROW(draw({std::numeric_limits<int>::max(), 1}), std::overflow_error);
}

} // namespace

/*
 * Plays the game's own pet levels with a simple automatic player and checks that each can be both
 * won and lost. FindPetLevels picks the levels before the tests run; a test then reads its level
 * once and plays it with many seeds, on a fresh clock and level for each, until the game is won,
 * lost, out of moves or too long.
 */
#include "LongRun.h"
#include "engine/base/Files.h"
#include "engine/base/FrameClock.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/petboard/PetPicture.h"
#include "switcher/petboard/ZandorLevel.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

// Some of the game's own rescue and lure levels, played to their end.
using namespace Vorsk::Switcher;

namespace
{

const int games = IsLongRun ? 5'000 : 20;
constexpr int ticksBetweenHastyMoves = 7;
constexpr int ticksAfterLoss = 300;

// Every fourth level has a pet, every twelfth a lure. The first two can hardly be lost.
std::vector<int> FindPetLevels()
{
    std::vector<int> numbers;
    // A step of 28 keeps to multiples of 4 but not of 12, so it meets both kinds: 12 is a multiple
    // of 12, 40 and 68 are not, 96 is again. The walk ends at the first number without a file.
    for (int number = 12;
         const auto text = Engine::ReadFile("content/levels/" + std::to_string(number) + ".json");
         number += 28)
        if (ReadLevel(*text).Config->ZandorMode)
            numbers.push_back(number);
    return numbers;
}

// Fires what there is, else makes the largest match.
void PlayMove(ZandorLevel& level)
{
    const auto taps = FindPossibleTaps(level.Grid);
    if (!taps.empty())
        return level.Input.Tap(taps.front().first);
    const auto swaps = FindPossibleSwaps(level.Grid);
    if (!swaps.empty())
    {
        const auto& largest = *std::ranges::max_element(
            swaps, {}, [](const MatchFound& swap) { return swap.coordinatesInvolved.size(); });
        level.Input.Swipe(largest.first, largest.second);
    }
}

} // namespace

class PetLevel : public testing::TestWithParam<int>
{
};

TEST_P(PetLevel, CanBeWonAndLost)
{
    const LevelData data =
        ReadLevel(*Engine::ReadFile("content/levels/" + std::to_string(GetParam()) + ".json"));
    int won = 0;
    int lost = 0;
    for (int seed = 1; seed <= games; ++seed)
    {
        Engine::FrameClock clock;
        ZandorLevel level(data, {}, {}, clock, {{.Seed = seed, .IsFullyHeadless = true}, false});
        bool isLost = false;
        bool hasNoMoves = false;
        const auto failed = level.Simulation.LevelFailed.Connect([&] { isLost = true; });
        const auto stuck = level.Simulation.NoMorePossibleMoves.Connect([&] { hasNoMoves = true; });
        // Shuffling and both handlers are set before PostStart, so that they already apply to
        // whatever happens during the start.
        level.Simulation.Shuffle().ShuffleEnabled = true;
        level.PostStart();
        constexpr int longestGame = 20'000;
        // Even seeds also move every seven ticks while things still fall or fly; odd seeds wait
        // until both boards are at rest.
        const bool isHasty = seed % 2 == 0;
        while (!isLost && !hasNoMoves && !level.Goals.IsLevelCompleted() && level.TickCount() < longestGame)
        {
            const bool isAtRest =
                level.Simulation.IdleState().IsGridIdle() && level.PetBoard.IsIdleIgnorePending();
            if (isAtRest || (isHasty && level.TickCount() % ticksBetweenHastyMoves == 0))
                PlayMove(level);
            level.PlayFrame();
        }
        // The loop ends with the loss, so the level runs on for a while to show whether something
        // still under way could complete the goals.
        if (isLost)
            for (int tick = 0; tick < ticksAfterLoss; ++tick)
                level.PlayFrame();
        EXPECT_FALSE(isLost && level.Goals.IsLevelCompleted()) << "lost and then won, with seed " << seed;
        EXPECT_TRUE(isLost || hasNoMoves || level.Goals.IsLevelCompleted())
            << "the game has no end, with seed " << seed << '\n'
            << Testing::Draw(level.PetGrid) << Testing::Draw(level.Grid);
        won += level.Goals.IsLevelCompleted();
        lost += isLost;
    }
    RecordProperty("won", won);
    EXPECT_GE(won, 1);
    EXPECT_GE(lost, 1);
}

INSTANTIATE_TEST_SUITE_P(Content, PetLevel, testing::ValuesIn(FindPetLevels()),
                         [](const auto& level) { return std::to_string(level.param); });

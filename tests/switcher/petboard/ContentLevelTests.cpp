#include "engine/base/Files.h"
#include "engine/base/FrameClock.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/petboard/ZandorLevel.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

// The game's own rescue and lure levels, played to their end.
using namespace Vorsk::Switcher;

namespace
{

constexpr int games = 20;

std::vector<int> FindPetLevels()
{
    std::vector<int> numbers;
    for (int number = 1;
         const auto text = Engine::ReadFile("content/levels/" + std::to_string(number) + ".json"); ++number)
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
        const auto failed = level.Simulation.LevelFailed.Connect([&] { isLost = true; });
        level.PostStart();
        constexpr int longestGame = 20'000;
        while (!isLost && !level.Goals.IsLevelCompleted() && level.TickCount() < longestGame)
        {
            if (level.Simulation.IdleState().IsGridIdle() && level.PetBoard.IsIdleIgnorePending())
                PlayMove(level);
            level.PlayFrame();
        }
        won += level.Goals.IsLevelCompleted();
        lost += isLost;
    }
    EXPECT_EQ(won + lost, games) << "a game has no end";
    RecordProperty("won", won);
    EXPECT_GE(won, games / 4);
    EXPECT_GE(lost, 1);
}

INSTANTIATE_TEST_SUITE_P(Content, PetLevel, testing::ValuesIn(FindPetLevels()),
                         [](const auto& level) { return std::to_string(level.param); });

/*
 * Checks the level files of the game itself, read by number from the content folder. Some tests
 * look at the data alone: how many new kinds a level brings and whether its curtains show their
 * counts. The others play: Learn starts a level and repeats a cycle in which Follow does what the
 * current tutorial step asks and PlayUntilAtRest lets the boards settle, until the lesson ends or
 * the level is won. An empty answer from Learn means success, and any other text becomes the
 * failure message.
 */
#include "LongRun.h"
#include "engine/base/Files.h"
#include "engine/base/FrameClock.h"
#include "switcher/board/ItemStore.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/items/CurtainGridItem.h"
#include "switcher/items/GridItemFactory.h"
#include "switcher/items/LevelBoard.h"
#include "switcher/petboard/PetPicture.h"
#include "switcher/petboard/ZandorLevel.h"
#include "switcher/simulation/SwitcherLevel.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <vector>

// What the game's own levels teach, followed to the letter by players with other boards each.
using namespace Vorsk::Switcher;

namespace
{

// The number of seeds that each taught level is played with.
const int pupils = IsLongRun ? 1'000 : 100;

// The file has to exist, since the result of the read is used unchecked. Loops over the levels
// therefore try the same path first.
LevelData ReadContentLevel(int number)
{
    return ReadLevel(*Engine::ReadFile("content/levels/" + std::to_string(number) + ".json"));
}

// Numbers are tried from 1 until a file is missing, so a gap in the numbering would hide all later
// levels.
std::vector<int> FindTaughtLevels()
{
    std::vector<int> numbers;
    for (int number = 1; Engine::ReadFile("content/levels/" + std::to_string(number) + ".json"); ++number)
        if (!ReadContentLevel(number).TutorialConfig->TutorialSteps.empty())
            numbers.push_back(number);
    return numbers;
}

// Tries booster 1 with the number 10, booster 2 with 11 and so on. Call it only while a booster
// step is active, as nothing else ends the loop.
InGameBoosterTypes FindShownBooster(const TutorialHandler& tutorial)
{
    int booster = 1;
    while (!tutorial.IsCorrectBoosterStepActive(9 + booster))
        ++booster;
    return static_cast<InGameBoosterTypes>(booster);
}

// As the game does when the player does what a step says.
void Follow(Level& level)
{
    SwitcherSimulation& simulation = level.GetSimulation();
    TutorialHandler& tutorial = simulation.Tutorial();
    // A copy, because the actions below may move the tutorial on to its next step.
    const TutorialStep step = tutorial.CurrentTutorialStep();
    if (step.HideType == TutorialHideType::OnDiscard)
        level.Input.Tap({4, 4});
    else if (step.HideType == TutorialHideType::OnBoosterClick)
    {
        // Looked up before the step is cleared, because the search relies on that step being
        // active.
        const InGameBoosterTypes booster = FindShownBooster(tutorial);
        tutorial.InGameBoosterStepClear(true);
        simulation.Boosters().InGameBoosterActivated(booster);
    }
    else if (step.MatchingTiles.empty())
    {
        simulation.Boosters().TriggerInGameBoosterSequence(InGameBoosterTypes::Shuffle);
        tutorial.InGameBoosterStepClear(false);
    }
    else if (step.ForcedMatchType == TutorialMatchType::Tap)
        level.Input.Tap(step.MatchingTiles.front());
    else
        level.Input.Swipe(step.MatchingTiles[0], step.MatchingTiles[1]);
}

// Whether there is the power-up that a step names.
bool IsTrue(const TutorialStep& step, const CellGrid& grid)
{
    const auto isThere = [&](GridItemType type)
    {
        const GridItem* item = grid.GetItem(step.MatchingTiles.front());
        return item && item->Type == type;
    };
    // Only the two texts that name a power-up are checked. For other steps the tiles are not read,
    // so their list may be empty.
    if (step.TextKey == TutorialTextKey::FirstPowerupTap)
        return isThere(GridItemType::LineblastHorizontal) || isThere(GridItemType::LineblastVertical);
    return step.TextKey != TutorialTextKey::LevThreeTrigBomb || isThere(GridItemType::Bomb);
}

bool IsAtRest(SwitcherSimulation& simulation)
{
    // The pet board counts only in levels that have one.
    return simulation.IdleState().IsGridIdle() && !simulation.Shuffle().IsShuffling() &&
           !simulation.Boosters().InGameBoosterIsUsing() &&
           !simulation.Boosters().WaitingForInGameBoosterAnimation() &&
           (!simulation.PetBoard() || simulation.PetBoard()->IsIdleIgnorePending());
}

void PlayUntilAtRest(Level& level)
{
    constexpr int longest = 3'000;
    const int end = level.TickCount() + longest;
    // At least one frame is played before rest is asked for; otherwise a board that has not yet
    // reacted to the input would pass as settled. After 3,000 ticks it gives up silently, and the
    // caller has to judge by the state it finds.
    do
        level.PlayFrame();
    while (!IsAtRest(level.GetSimulation()) && level.TickCount() < end);
}

// Answers what went wrong.
std::string Learn(Level& level)
{
    SwitcherSimulation& simulation = level.GetSimulation();
    const TutorialHandler& tutorial = simulation.Tutorial();
    simulation.Shuffle().ShuffleEnabled = true;
    level.PostStart();
    PlayUntilAtRest(level);
    while (tutorial.IsTutorialActive() && !simulation.GetGoalsHandler().IsLevelCompleted())
    {
        const int step = tutorial.CurrentStep();
        if (!IsTrue(tutorial.CurrentTutorialStep(), simulation.Grid()))
            return "step " + std::to_string(step) + " speaks of another power-up";
        Follow(level);
        PlayUntilAtRest(level);
        // Each round either returns or changes the step, so a step that the player's action does
        // not finish can't keep the loop running.
        if (tutorial.CurrentStep() == step)
            return "step " + std::to_string(step) + " can't be done";
    }
    // A won level needs no further move; otherwise one swap or one tap is enough.
    const bool goesOn = simulation.GetGoalsHandler().IsLevelCompleted() ||
                        !FindPossibleSwaps(simulation.Grid()).empty() ||
                        !FindPossibleTaps(simulation.Grid()).empty();
    return goesOn ? "" : "no move is left";
}

// All that stands on the boards of a level, or comes later.
std::set<std::int32_t> FindKinds(const LevelData& level)
{
    // Kinds of both boards are kept as plain integers in one set, so two with the same number
    // would count as one.
    std::set<std::int32_t> kinds;
    const auto add = [&kinds](const auto& item)
    {
        if (item)
            kinds.insert(static_cast<std::int32_t>(item->Type));
    };
    // Pieces and power-ups are left out, as they do not count as something new.
    for (const GridCellData& cell : level.Grid->Cells)
        for (const auto& item : {cell.Base, cell.Item, cell.Overlay})
            if (item && item->Type != GridItemType::Piece &&
                !HasItemAttribute(item->Type, GridItemType::PowerUp))
                add(item);
    if (level.PetGrid)
        for (const PetCellData& cell : level.PetGrid->Cells)
        {
            add(cell.Below);
            // What drops barrels and snowballs is not seen.
            if (cell.Above && cell.Above->Type != PetItemType::BarrelSpawner &&
                cell.Above->Type != PetItemType::SnowballSpawner)
                add(cell.Above);
            if (cell.PathItems)
                std::ranges::for_each(*cell.PathItems, add);
        }
    return kinds;
}

} // namespace

TEST(ContentLevels, BringOneNewThingAtATime)
{
    std::set<std::int32_t> known;
    for (int number = 1; Engine::ReadFile("content/levels/" + std::to_string(number) + ".json"); ++number)
    {
        const std::size_t before = known.size();
        // The set grows from level to level, so a kind counts as new only where it first appears.
        // With 5 known before, at most 6 may be known after.
        known.merge(FindKinds(ReadContentLevel(number)));
        EXPECT_LE(known.size(), before + 1) << "level " << number;
    }
}

// It does so in its middle, where there has to be a piece of it.
TEST(ContentLevels, ShowHowMuchEachCurtainAsksFor)
{
    for (int number = 1; Engine::ReadFile("content/levels/" + std::to_string(number) + ".json"); ++number)
    {
        const LevelData data = ReadContentLevel(number);
        ItemStore store;
        GridItemFactory items(store);
        const CellGrid grid = BuildBoard(*data.Grid, items);
        std::size_t shown = 0;
        for (int index = 0; index < grid.CellCount(); ++index)
        {
            // A curtain may lie over many cells, but only a cell whose overlay has a CounterItem
            // is counted, and there must be as many of those as entries in the cover list.
            const auto* curtain = dynamic_cast<const CurtainGridItem*>(grid.GetAtIndex(index).Overlay);
            shown += curtain && curtain->CounterItem ? 1 : 0;
        }
        EXPECT_EQ(shown, data.Config->LevelCoverList.size()) << "level " << number;
    }
}

// Its first board is the same for every player. One great cascade may still win it.
TEST(ContentLevels, TheFirstIsSeldomWonByThePlayersFirstMoveAfterTheLesson)
{
    const LevelData data = ReadContentLevel(1);
    // Starts at 1 so that the first round runs; that round then sets the real number of swaps.
    // Each round plays the lesson again from the start and tries the next swap.
    std::size_t moves = 1;
    std::size_t won = 0;
    for (std::size_t move = 0; move < moves; ++move)
    {
        Engine::FrameClock clock;
        SwitcherLevel level(data, {}, clock, {.IsFullyHeadless = true});
        ASSERT_EQ(Learn(level), "");
        const std::vector<MatchFound> swaps = FindPossibleSwaps(level.GetSimulation().Grid());
        moves = swaps.size();
        // at() throws if the lesson leaves no swap, so the test can't pass on an empty list.
        level.Input.Swipe(swaps.at(move).first, swaps[move].second);
        PlayUntilAtRest(level);
        won += level.GetSimulation().GetGoalsHandler().IsLevelCompleted() ? 1 : 0;
    }
    // The division drops the remainder: with 25 swaps the limit is 2, so one win is allowed.
    EXPECT_LT(won, moves / 10) << "of " << moves;
}

class TaughtLevel : public testing::TestWithParam<int>
{
};

TEST_P(TaughtLevel, CanBeFollowedAndGoesOn)
{
    const LevelData data = ReadContentLevel(GetParam());
    for (int seed = 1; seed <= pupils; ++seed)
    {
        // Declared before the level, which is given the clock, so that it is destroyed after it.
        Engine::FrameClock clock;
        const LevelOptions options{.Seed = seed, .IsFullyHeadless = true};
        std::unique_ptr<Level> level;
        // The data decides which kind of level is built; Learn handles both through their base
        // class.
        if (data.Config->ZandorMode)
            level = std::make_unique<ZandorLevel>(data, SwitcherSimulationValues(), ZandorSimulationValues(),
                                                  clock, ZandorLevelOptions{options, false});
        else
            level = std::make_unique<SwitcherLevel>(data, SwitcherSimulationValues(), clock, options);
        EXPECT_EQ(Learn(*level), "") << "seed " << seed << '\n'
                                     << Testing::Draw(level->GetSimulation().Grid());
    }
}

// Tests are named after the level number instead of the position in the list, so a failure points
// to its file.
INSTANTIATE_TEST_SUITE_P(Content, TaughtLevel, testing::ValuesIn(FindTaughtLevels()),
                         [](const auto& level) { return std::to_string(level.param); });

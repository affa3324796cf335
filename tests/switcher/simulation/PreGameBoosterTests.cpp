/*
 * Checks how boosters brought into a level turn into power-ups on its board. A test draws a board,
 * starts a sequence from the spawner, lets time pass and counts the power-ups that stand there.
 * Pre-game boosters come one by one, may be held back for some moves, and stay pending while they
 * cannot be placed; streak boosters come together once their animation gives the sign. Settings
 * must go into the level data before the level is built from it.
 */
#include "switcher/TestLevel.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/items/PowerUpGridItem.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

using namespace Vorsk::Switcher;
using testing::ElementsAre;
using Vorsk::Switcher::Testing::LevelFromPicture;
using Vorsk::Switcher::Testing::Picture;
using Vorsk::Switcher::Testing::TestLevel;

namespace
{

const std::vector<GridItemType> bombAndMissile{GridItemType::Bomb, GridItemType::Missile};

struct PreGameLevel : TestLevel
{
    using TestLevel::TestLevel;

    // Bound to the handler inside this object's own Level, which the base has built by then. A
    // copy of the struct would still refer to the handler of the first one.
    PreGameSpawnerHandler& Spawner = Level.Simulation.PreGameBoosters();

    int CountPowerUps()
    {
        return static_cast<int>(Level.Simulation.EndSequence().GetAllBoostersLeft().size());
    }
    void Swipe(GridCoordinate from, GridCoordinate to)
    {
        Level.Input.Swipe(from, to);
        Tick();
        Settle();
    }
};

// Only the middle row is left to chance.
LevelData WithRandomRow(const char* picture)
{
    LevelData data = LevelFromPicture(picture);
    // Cells are stored row by row, so on a board 5 wide this empties cells 5 to 9. A cell without
    // an item is filled by the level itself, from its seed.
    for (int x = 0; x < data.Grid->Width; ++x)
        data.Grid->Cells[data.Grid->Width + x].Item.reset();
    return data;
}

} // namespace

TEST(PreGameBoosters, ComeOneAfterTheOther)
{
    PreGameLevel level("R B G Y R\nG Y R B G");
    level.Level.Simulation.Start(level.Spawner.PreGameBoosterSpawn(bombAndMissile));
    // This swap would line up nothing, so if it were taken it would be noted as invalid. The count
    // of 0 below thus shows that input is closed.
    level.Level.Input.Swipe({0, 0}, {1, 0});
    level.Settle();
    std::vector<int> ticks;
    // The ticks come out as 11 and 20: the second booster starts only when the first is done, nine
    // ticks later.
    for (const auto& [tick, what] : level.Notes)
        if (what.starts_with("created"))
            ticks.push_back(tick);
    // 0.1 s, then for each booster the removal and 5 ticks.
    EXPECT_THAT(ticks, ElementsAre(2 + 4 + 5, 2 + 2 * (4 + 5)));
    EXPECT_EQ(level.CountPowerUps(), 2);
    EXPECT_FALSE(level.Spawner.HasBoostersToSpawn());
    EXPECT_EQ(level.CountOf("invalid swap"), 0) << "no moves until they stand";
    EXPECT_TRUE(level.Level.Simulation.Statistics().BoostersCreated.empty());
}

TEST(PreGameBoosters, SpareWhatADesignerPlaced)
{
    for (int seed = 1; seed <= 20; ++seed)
    {
        LevelData data = WithRandomRow("R B G Y R\nG Y R B G\nR B G Y R");
        data.Config->Seed = seed;
        PreGameLevel level(std::move(data));
        level.Level.Simulation.Start(level.Spawner.PreGameBoosterSpawn({GridItemType::Bomb}));
        level.Settle();
        int inMiddle = 0;
        for (int x = 0; x < 5; ++x)
            inMiddle += level.Level.Grid.GetItem({x, 1})->IsPowerUp();
        EXPECT_EQ(inMiddle, 1) << level.Picture();
    }
}

TEST(PreGameBoosters, WaitUntilTheyMayAndCanBePlaced)
{
    // Held back for the first two moves.
    LevelData data = LevelFromPicture("B R G B R Y\nR B R Y B B");
    data.Config->StoppingBoosterSpawn = 2;
    PreGameLevel level(std::move(data));
    level.Level.Simulation.Start(level.Spawner.PreGameBoosterSpawn({GridItemType::Bomb}));
    level.Settle();
    // Lines up R R R in the lower row. B B G drops into the gap, so that the next swipe completes
    // B B B in the last three columns and the second move is spent.
    level.Swipe({1, 1}, {1, 0});
    EXPECT_EQ(level.CountPowerUps(), 0);
    EXPECT_TRUE(level.Spawner.HasBoostersToSpawn());
    level.Swipe({3, 1}, {3, 0});
    level.Tick(60);
    EXPECT_EQ(level.CountPowerUps(), 1) << level.Picture();
    EXPECT_FALSE(level.Spawner.HasBoostersToSpawn());
    EXPECT_FALSE(level.Level.Simulation.Input().InputLocked);

    // One piece cannot take in two boosters. Nothing is placed, not even the first, and the
    // spawner goes on holding them.
    PreGameLevel full("R x x");
    full.Level.Simulation.Start(full.Spawner.PreGameBoosterSpawn(bombAndMissile));
    full.Settle();
    EXPECT_EQ(full.Picture(), Picture("R x x"));
    EXPECT_TRUE(full.Spawner.HasBoostersToSpawn());
}

TEST(PreGameBoosters, LookAgainWhereTheBoardHasChanged)
{
    PreGameLevel level("R B G Y R");
    SwitcherSimulation& simulation = level.Level.Simulation;
    simulation.Start(level.Spawner.PreGameBoosterSpawn(bombAndMissile));
    while (level.CountPowerUps() == 0)
        level.Tick();
    std::vector<GridItem*> pieces =
        GetItemsWhere(level.Level.Grid, [](const GridItem& item)
                      { return item.IsPiece() && item.State() == GridItemState::None; });
    // Piece 0 stays as a place for the second booster; the others turn to boxes, among them
    // perhaps the one it had picked. A booster that held on to its old choice would replace a box,
    // and the count would fall.
    for (std::size_t i = 1; i < pieces.size(); ++i)
        simulation.ReplaceItem(ToGridCoord(pieces[i]->Position), GridItemType::Box, {}, {});
    const std::string picture = level.Picture();
    const auto boxes = std::ranges::count(picture, 'x');
    level.Settle();
    const std::string after = level.Picture();
    EXPECT_EQ(std::ranges::count(after, 'x'), boxes) << after;
}

// A board that still moves seems to have no moves left, and would be shuffled in full flight.
TEST(PreGameBoosters, LetTheBoardSettleBeforeItsMovesAreLookedFor)
{
    LevelData data = LevelFromPicture("B R G B R Y\nR B R Y B B");
    data.Config->StoppingBoosterSpawn = 1;
    PreGameLevel level(std::move(data));
    SwitcherSimulation& simulation = level.Level.Simulation;
    simulation.Start(level.Spawner.PreGameBoosterSpawn({GridItemType::Bomb}));
    int searches = 0;
    const auto search = simulation.PredictiveMatchHandler.Connect(
        [&]
        {
            ++searches;
            EXPECT_TRUE(simulation.IdleState().IsGridIdle());
        });
    level.Level.Input.Swipe({1, 1}, {1, 0});
    for (int frame = 0; frame < 100; ++frame)
        level.Level.PlayFrame();
    EXPECT_EQ(level.CountPowerUps(), 1);
    // Without a search the check in the handler would never have run.
    EXPECT_GT(searches, 0);
}

TEST(StreakBoosters, ComeTogetherWithTheirAnimation)
{
    PreGameLevel level("R B G Y R\nG Y R B G");
    level.Note(level.Level.Simulation.StartStreakBoosterSpawn,
               [](int count) { return "streak of " + std::to_string(count); });
    level.Note(level.Level.Simulation.StreakBoosterSpawned, [] { return std::string("streak placed"); });
    level.Level.Simulation.Start(level.Spawner.StreakBonusBoosterSpawn(bombAndMissile));
    for (int frame = 0; frame < 40; ++frame)
        level.Level.PlayFrame();
    EXPECT_EQ(level.CountOf("streak of 2"), 1);
    EXPECT_EQ(level.CountPowerUps(), 0);
    // For 40 frames nothing was placed: the boosters wait for this flag. One frame after it is
    // set, both stand.
    level.Spawner.StreakEventSet = true;
    level.Level.PlayFrame();
    EXPECT_EQ(level.CountPowerUps(), 2);
    EXPECT_EQ(level.CountOf("streak placed"), 1);
    level.Tick(15);
    EXPECT_FALSE(level.Spawner.HasBoostersToSpawn());
}

/*
 * Checks what the obstacles of a board do to the goals and to their own views when they are hit.
 * Most tests build a small level, hit a cell, step a set number of frames and then compare the
 * goal count with the views still in the tree. The frame counts matter, as they decide whether an
 * animation is halfway or over. One long test plays forty real levels by chance and looks for
 * views that outlive their items.
 */
#include "core/Random.h"
#include "engine/stage/Object.h"
#include "game/GameTest.h"
#include "game/PlacedItems.h"
#include "game/views/CoinSwitcherSpawnHandle.h"

#include <set>
#include <string>

namespace Vorsk::Game::Testing
{

namespace
{

using Switcher::GridColor;
using Switcher::GridCoordinate;
using Switcher::GridItemConfig;
using Switcher::GridItemType;

} // namespace

class Obstacles : public GameTest
{
protected:
    // Sets off a power-up, or else swaps any two pieces that match.
    void Play(Core::RandomSource& random)
    {
        const Switcher::CellGrid& grid = Simulation().Grid();
        // A power-up under an overlay is passed over, and so is a Colorbomb. The first one found
        // is tapped and ends the turn, so each call makes at most one move.
        for (int index = 0; index < grid.CellCount(); ++index)
            if (const Switcher::GridCell& cell = grid.GetAtIndex(index);
                cell.Item && cell.Item->IsPowerUp() && !cell.Overlay &&
                cell.Item->Type != GridItemType::Colorbomb)
            {
                Tap(GridCoordinate::GetCoord(index, grid.Width()));
                return Settle();
            }
        const auto swaps = Switcher::FindPossibleSwaps(grid);
        if (!swaps.empty())
        {
            // The index is drawn from the number of swaps, which the check above keeps from being
            // zero.
            const auto& swap =
                swaps[static_cast<std::size_t>(Core::PickIndex(random, static_cast<int>(swaps.size())))];
            Swipe(swap.first, swap.second);
        }
        // Settles even when there was nothing to swap, so that the loop in the level test gets
        // frames in which the level can end.
        Settle();
    }

    // Power-ups look after their own.
    std::string NamesOfViewsWithoutItem()
    {
        // Items are compared by address. Empty layers add a null pointer, which does no harm
        // because a view is looked up by the address of a real item.
        std::set<const Switcher::GridItem*> items;
        const Switcher::CellGrid& grid = Simulation().Grid();
        // Goes up to the full height, so items in rows beyond the playable ones count as present
        // too.
        for (int y = 0; y < grid.FullHeight(); ++y)
            for (int x = 0; x < grid.Width(); ++x)
            {
                const Switcher::GridCell& cell = *grid.GetFullGrid(x, y);
                items.insert({cell.Base, cell.Item, cell.Overlay});
            }
        std::string names;
        for (const GridItemView* view : Board().Owner().AllInTree<GridItemView>())
            if (!view->Item().IsPowerUp() && !items.contains(&view->Item()))
                names += view->Owner().Name + " ";
        return names;
    }

    // This is the sum the handler reports, so a test with a single goal can read it as that goal's
    // amount.
    int GoalLeft() { return Controller().GoalsHandler().RemainingGoals(); }
};

TEST_F(Obstacles, AButterflyCountsWhenItReachesItsGoal)
{
    Switcher::LevelData level = LevelWith({{{2, 2}, GridItemType::Butterfly}});
    level.Config->Goals = {{GridItemType::Butterfly, GridColor::None, 1}};
    Open(std::move(level));
    Show("butterfly-0");
    bool isLost = false;
    const Engine::Connection lost = Simulation().LevelFailed.Connect([&] { isLost = true; });
    Hit({2, 2});
    // The last move is taken away while the butterfly is in the air and its goal still open. The
    // level must wait for the landing instead of failing.
    Simulation().Moves().SetAmount(0);
    Step(8);
    EXPECT_EQ(CountViews(GridItemType::Butterfly), 0);
    Show("butterfly-1");
    Step(30);
    Show("butterfly-2");
    // 38 frames after the hit the goal is still open, though the view left the board by frame 8.
    // After 88 frames it has to be counted.
    EXPECT_EQ(GoalLeft(), 1) << "still on its way";
    Step(50);
    EXPECT_EQ(GoalLeft(), 0);
    EXPECT_FALSE(isLost) << "with the last move";
}

TEST_F(Obstacles, CountAtOnceWhileALevelIsTested)
{
    Switcher::LevelData level = LevelWith({{{2, 2}, GridItemType::Butterfly}});
    level.Config->Goals = {{GridItemType::Butterfly, GridColor::None, 1}};
    // With this set the goal is down after 8 frames, whereas the flight in the test above still
    // leaves it open after 38.
    flow.Launch.IsTesting = true;
    Open(std::move(level));
    Hit({2, 2});
    Step(8);
    EXPECT_EQ(GoalLeft(), 0);
}

// As when the player skips the end of a level.
TEST_F(Obstacles, ButterfliesCountOnceWhenTheirFlightIsCutShort)
{
    Switcher::LevelData level =
        LevelWith({{{1, 2}, GridItemType::Butterfly}, {{4, 3}, GridItemType::Butterfly}});
    // Three are asked for but two are on the board, so one must remain. A goal of two would end at
    // zero and could hide a butterfly that was counted twice.
    level.Config->Goals = {{GridItemType::Butterfly, GridColor::None, 3}};
    Open(std::move(level));
    Hit({1, 2});
    Hit({4, 3});
    Step(20);
    const Switcher::IGoalsHandler& goals = Controller().GoalsHandler();
    ASSERT_EQ(goals.GetActiveGoalTypes().size(), 2);
    // Both butterflies are in flight at this point, as the two active goal types above confirm.
    // Ending the flights has to count each of them at once.
    Scene().Services().Get<CoinSwitcherSpawnHandle>().HideAllActiveFlyingCoinElements();
    // The first pass steps no frame and checks the count right after the cut. The second one
    // catches a late landing that would count again.
    for (const int later : {0, 90}) // longer than any flight
    {
        Step(later);
        EXPECT_EQ(GoalLeft(), 1);
        EXPECT_EQ(goals.GetActiveGoalTypes().size(), 0);
    }
}

TEST_F(Obstacles, ACuckooFliesFromTheFloorToItsGoal)
{
    Switcher::LevelData level = LevelWith({{{1, 1}, GridItemType::Cuckoo}, {{4, 1}, GridItemType::Cuckoo}});
    level.Config->Goals = {{GridItemType::Cuckoo, GridColor::None, 2}};
    Open(std::move(level));
    Show("cuckoo-0");
    // Row 0 is the floor. Clearing the cell beneath the left cuckoo lets it drop there, while the
    // one in column 4 keeps its piece below and stays.
    Hit({1, 0});
    Step(36);
    Show("cuckoo-1");
    Step(15);
    Show("cuckoo-2");
    Step(80);
    EXPECT_EQ(CountViews(GridItemType::Cuckoo), 1) << "the other one has not come down yet";
    EXPECT_EQ(GoalLeft(), 1);
}

TEST_F(Obstacles, MusicBoxesPlayUntilTheTuneIsComplete)
{
    Switcher::LevelData level =
        LevelWith({{{1, 2}, GridItemType::MusicBox}, {{4, 3}, GridItemType::MusicBox}});
    level.Config->Goals = {{GridItemType::MusicBox, GridColor::None, 2}};
    Open(std::move(level));
    Show("musicbox-0");
    Hit({1, 2});
    Step(10);
    Show("musicbox-1");
    Hit({4, 3});
    Step(30);
    Show("musicbox-2");
    Step(80);
    EXPECT_EQ(GoalLeft(), 0);
    // Unlike the butterflies, the boxes stay on the board when their goal is met, so both views
    // must still be there.
    EXPECT_EQ(CountViews(GridItemType::MusicBox), 2);
    Show("musicbox-3");
    // The box at {4, 3} was hit last, so its shaking is the one that the closing can interrupt.
    const GridItemView& last = *Board().Views.GetGridItemView(*Simulation().Grid().GetItem({4, 3}));
    EXPECT_EQ(last.ViewTransform->FindPath("Box")->LocalScale.y, 1) << "though it still shook when it closed";
}

// Their views show every hit and are gone after the last one.
TEST_F(Obstacles, AreHitDownToTheirEnd)
{
    struct Obstacle
    {
        GridItemType Type;
        GridItemConfig Config;
        // The number of hits that destroys it, which must fit the health in Config.
        int Hits;
        GridColor Color = GridColor::None;
    };
    for (const Obstacle& obstacle : {Obstacle{GridItemType::Box, GridItemConfig::Health3, 3},
                                     {GridItemType::Box, GridItemConfig::Health3, 3, GridColor::Red},
                                     {GridItemType::Cloud, GridItemConfig::Health1, 1},
                                     {GridItemType::Sand, GridItemConfig::Health2, 2},
                                     {GridItemType::Stone, GridItemConfig::Health2, 2},
                                     {GridItemType::Apple, GridItemConfig::Health2, 2},
                                     {GridItemType::Ice, GridItemConfig::Health2, 2},
                                     {GridItemType::Chain, GridItemConfig::Health2, 2},
                                     {GridItemType::Walnut, GridItemConfig::Default, 2},
                                     {GridItemType::LadyBug, GridItemConfig::Default, 2},
                                     {GridItemType::Mole, GridItemConfig::Default, 3},
                                     {GridItemType::Soda, GridItemConfig::Default, 8},
                                     {GridItemType::PetBox, GridItemConfig::Default, 5},
                                     {GridItemType::GrassSpawner, GridItemConfig::Default, 5},
                                     {GridItemType::Firework, GridItemConfig::Default, 8}})
    {
        const std::string name(Engine::EnumName(obstacle.Type));
        SCOPED_TRACE(name);
        // A kind with this attribute fills two by two cells and needs an item in each. Config and
        // Color are left out for such a block, so setting them in the table would have no effect
        // on it.
        const bool isBlock = Switcher::HasItemAttribute(obstacle.Type, GridItemType::MultiItem);
        Open(isBlock ? LevelWith({{{2, 2}, obstacle.Type},
                                  {{3, 2}, obstacle.Type},
                                  {{2, 3}, obstacle.Type},
                                  {{3, 3}, obstacle.Type}})
                     : LevelWith({{{2, 2}, obstacle.Type, obstacle.Config, obstacle.Color}}));
        for (int hit = 0; hit < obstacle.Hits; ++hit)
        {
            // Checked before each hit, so an obstacle with three hits must still show its one view
            // after 0, 1 and 2 of them.
            EXPECT_EQ(CountViews(obstacle.Type), 1) << "after " << hit << " hits";
            // Takes one picture about halfway: after 1 of 3 hits, after 4 of 8, and before the
            // first when there is but one.
            if (hit == obstacle.Hits / 2)
                Show(name);
            Hit({2, 2});
            Step(30);
        }
        // Gives the last animation 120 frames on top of the 30 after the hit, since a view may
        // fade after its item has gone.
        Step(120);
        EXPECT_EQ(CountViews(obstacle.Type), 0);
        EXPECT_EQ(NamesOfViewsWithoutItem(), "");
    }
}

// Also when a hit or a finger doesn't wait until the last hit has faded.
TEST_F(Obstacles, KeepTheirShape)
{
    for (const bool isTouched : {false, true})
    {
        Open(LevelWith({{{2, 2}, GridItemType::Box, GridItemConfig::Health3}}));
        Hit({2, 2});
        // After 8 frames the first hit is still being shown, so the second hit or the tap starts
        // from a scale that is not at rest.
        Step(8);
        if (isTouched)
            Tap({2, 2});
        else
            Hit({2, 2});
        Step(60);
        const GridItemView& box = *Board().Views.GetGridItemView(*Simulation().Grid().GetItem({2, 2}));
        // Had the second animation taken the disturbed scale for its resting one, the box would
        // stay deformed. The length of the difference covers all three axes.
        EXPECT_LT((box.ViewTransform->LocalScale - Engine::Vec3f{1, 1, 1}).Length(), 0.001f) << isTouched;
    }
}

TEST_F(Obstacles, ShrinkAwayAfterTheirLastHit)
{
    Open(LevelWith({{{2, 2}, GridItemType::Box, GridItemConfig::Health1}}));
    Hit({2, 2});
    Step(4);
    // Four frames after the hit the item's view no longer counts, yet its picture remains in the
    // tree to shrink. By frame 16 that has to be gone as well.
    EXPECT_EQ(CountViews(GridItemType::Box), 0);
    EXPECT_TRUE(Board().ItemsTransform->FindPath("Visual"));
    Step(12);
    EXPECT_FALSE(Board().ItemsTransform->FindPath("Visual"));
}

// It stands once in the tree, and under each of its four items in the registry.
TEST_F(Obstacles, ABlockHasOneView)
{
    const GridCoordinate cells[] = {{2, 2}, {3, 2}, {2, 3}, {3, 3}};
    Open(LevelWith({{cells[0], GridItemType::Soda},
                    {cells[1], GridItemType::Soda},
                    {cells[2], GridItemType::Soda},
                    {cells[3], GridItemType::Soda}}));
    EXPECT_EQ(CountViews(GridItemType::Soda), 1);
    // Looks up the registry by the item in the cell and returns the pointer, so the comparison
    // below asks for the very same view and not for an equal one.
    const auto viewAt = [this](GridCoordinate cell)
    { return Board().Views.GetGridItemView(*Simulation().Grid().GetItem(cell)); };
    for (const GridCoordinate cell : cells)
        EXPECT_EQ(viewAt(cell), viewAt(cells[0]));
}

// Played by chance, with moves enough.
TEST_F(Obstacles, TheirLevelsCanBeWonAndLeaveNothingBehind)
{
    // The fixed seed makes the run repeatable. All levels draw from this one source, so a change
    // in how one level plays also changes the choices in those after it.
    Core::MersenneTwisterRandom random(3);
    int levelsWon = 0;
    for (int number = 21; number <= 60; ++number)
    {
        SCOPED_TRACE("level " + std::to_string(number));
        const auto file = Engine::ContentFolder() / "levels" / (std::to_string(number) + ".json");
        Switcher::LevelData level = Switcher::ReadLevel(*Engine::ReadFile(file));
        level.Config->Moves = 400;
        level.TutorialConfig->TutorialSteps.clear();
        Open(std::move(level));
        // Set after opening, because it belongs to the simulation of the level that is now
        // running.
        Simulation().Shuffle().ShuffleEnabled = true;
        bool isOver = false;
        // Any of the three events ends the level, but a win is counted on completion alone. The
        // connections belong to this pass of the loop, as does the flag they set.
        const Engine::Connection ends[] = {
            Simulation().LevelCompletedPost.Connect([&] { isOver = true, ++levelsWon; }),
            Simulation().LevelFailed.Connect([&] { isOver = true; }),
            Simulation().NoMorePossibleMoves.Connect([&] { isOver = true; })};
        // Stops when the moves are used up or the goals are met. The event that sets isOver may
        // come later than that.
        while (!isOver && Simulation().Moves().HasMovesLeft() &&
               !Controller().GoalsHandler().IsLevelCompleted())
            Play(random);
        // Leaves up to 300 seconds of game time for what follows the last move, and stops within a
        // second of the final event.
        for (int second = 0; second < 300 && !isOver; ++second)
            Step(60);
        EXPECT_TRUE(isOver);
        Step(120);
        EXPECT_EQ(NamesOfViewsWithoutItem(), "");
    }
    // There are 40 levels from 21 to 60, so two of them may be lost.
    EXPECT_GE(levelsWon, 38) << "Chance may leave a board without a move now and then";
}

// The snake covers six cells from its coil at {4, 1} to its head at {1, 3}. Each hit on the coil
// draws the head one cell back along the body, so four hits bring it next to the coil and a fifth
// removes it.
TEST_F(Obstacles, ASnakeGoesHomeAroundItsCorners)
{
    //     <-+ .
    //       | .      the coil is at the right
    //       +---@
    Open(LevelWith({{{4, 1}, GridItemType::Snake, GridItemConfig::EndLeft},
                    {{3, 1}, GridItemType::Snake, GridItemConfig::LeftRight},
                    {{2, 1}, GridItemType::Snake, GridItemConfig::RightUp},
                    {{2, 2}, GridItemType::Snake, GridItemConfig::UpDown},
                    {{2, 3}, GridItemType::Snake, GridItemConfig::LeftDown},
                    {{1, 3}, GridItemType::Snake, GridItemConfig::LeftRight}}));
    // Gives false when there is no head, and otherwise compares places in the world, so the head
    // must have finished its move.
    const auto headIsAt = [this](GridCoordinate cell)
    {
        const Engine::Object* head = Board().ItemsTransform->FindPath("SnakeHead");
        return head && (head->WorldPosition() - Board().Layout().GetWorldPosition(cell)).Length() < 0.01f;
    };
    EXPECT_TRUE(headIsAt({1, 3}));
    Show("snake-0");
    // The cells of the body in the order in which the head passes them, with corners at {2, 3} and
    // {2, 1}.
    const GridCoordinate way[] = {{2, 3}, {2, 2}, {2, 1}, {3, 1}};
    int picture = 0;
    for (const GridCoordinate next : way)
    {
        Hit({4, 1});
        // Each hit has 32 frames in all, with a picture on the way and one on arrival. Four hits
        // make pictures 1 to 8, and the last hit adds number 9.
        Step(8);
        Show("snake-" + std::to_string(++picture));
        Step(24);
        EXPECT_TRUE(headIsAt(next)) << next.ToString();
        Show("snake-" + std::to_string(++picture));
    }
    Hit({4, 1});
    Step(24);
    Show("snake-9");
    Step(40);
    EXPECT_EQ(CountViews(GridItemType::Snake), 0);
    EXPECT_FALSE(Board().ItemsTransform->FindPath("SnakeHead"));
}

} // namespace Vorsk::Game::Testing

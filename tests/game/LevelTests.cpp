/*
 * Plays levels by swipes and counted frames, and checks that the views on the board stay true to
 * the items of the simulation. FindFaultOfViews is the common measure: it compares the grid with
 * the views of a resting board and tells a fault as text, so the tests expect an empty string.
 * Rest brings a board to that state, as Settle alone can be too early. Moves picked by chance come
 * from generators with fixed seeds.
 */
#include "LongRun.h"
#include "core/Random.h"
#include "engine/stage/Object.h"
#include "game/DefaultLevel.h"
#include "game/GameTest.h"
#include "switcher/BoardPicture.h"

#include <algorithm>
#include <set>

namespace Vorsk::Game::Testing
{

namespace
{

// What is wrong with the views of a board at rest. Empty when each item has its one view at its place, and no
// view is left over.
std::string FindFaultOfViews(SwitcherGridView& board, const Switcher::CellGrid& grid)
{
    // Views reached through an item. It serves twice: to notice a view that comes up again, and at
    // the end to find those that no item led to.
    std::set<const GridItemView*> seen;
    // Goes through the full height, beyond the visible rows, or the views of items waiting up
    // there would be reported as left over.
    for (int y = 0; y < grid.FullHeight(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const Switcher::GridCell& cell = *grid.GetFullGrid(x, y);
            for (const Switcher::GridItem* item : {cell.Base, cell.Item, cell.Overlay})
            {
                if (!item)
                    continue;
                const std::string place = Switcher::GridCoordinate(x, y).ToString() + ": ";
                const GridItemView* view = board.Views.GetGridItemView(*item);
                if (!view)
                    return place + "no view of " + std::string(Engine::EnumName(item->Type));
                const bool isNew = seen.insert(view).second;
                // Only a multi item may lead to the same view again. One that is met in four cells
                // gives one new view and three repeats.
                if (!isNew && !item->IsMultiItem())
                    return place + "the view of another item";
                const Engine::Vec3f away = view->Owner().WorldPosition() -
                                           board.Layout().GetWorldPosition(Engine::Vec2f(item->Position));
                // Places are compared for new views of single items in the visible rows, with a
                // little room for rounding.
                if (isNew && !item->IsMultiItem() && y < grid.Height() && away.Length() > 0.001f)
                    return place + "its view stands elsewhere";
            }
        }
    std::string left;
    for (const GridItemView* view : board.Owner().AllInTree<GridItemView>())
        if (!seen.contains(view))
            left += view->Owner().Name + " is left over. ";
    return left;
}

} // namespace

class Levels : public GameTest
{
protected:
    // A board that has settled may begin again by itself, and views play their ends a little longer.
    void Rest()
    {
        Settle();
        // Wants 45 quiet frames in a row. Any movement sets the count back, after which 44 more
        // quiet frames end the loop.
        for (int quiet = 0; quiet < 45; ++quiet)
        {
            Step();
            if (!Simulation().IdleState().IsGridIdle())
                quiet = 0;
        }
    }
};

TEST_F(Levels, ASwipeSwapsTwoPieces)
{
    Open(1);
    const int moves = Simulation().Moves().Amount();
    const auto swaps = Switcher::FindPossibleSwaps(Simulation().Grid());
    // Level 1 has to offer a swap of just two cells, as the result is used at once.
    const Switcher::MatchFound move =
        *std::ranges::find_if(swaps, [](const auto& swap) { return swap.coordinatesInvolved.size() == 2; });
    // Taken before the swipe, while the piece still lies in its first cell. The view is then
    // followed on its way.
    const Switcher::GridItem* piece = Simulation().Grid().GetItem(move.first);
    const GridItemView* view = Board().Views.GetGridItemView(*piece);
    Show("start");

    Swipe(move.first, move.second);
    Step(3);
    // The way is measured in cells from the start: 0 is the old place, 0.5 halfway, 1 the new one.
    const Engine::Vec3f from = Board().Layout().GetWorldPosition(move.first);
    const float way = (view->Owner().WorldPosition() - from).Length() / Board().Layout().Pitch();
    EXPECT_GT(way, 0.1f) << "The view moves with its piece";
    EXPECT_LT(way, 0.95f) << "...and stands between two cells meanwhile";
    Show("swap");
    Step(11);
    Show("match");
    Step(4);
    Show("burst");
    Step(9);
    Show("fall");

    Settle();
    EXPECT_EQ(Simulation().Moves().Amount(), moves - 1);
    EXPECT_EQ(FindFaultOfViews(Board(), Simulation().Grid()), "");
}

TEST_F(Levels, AHesitatingPlayerSeesAMove)
{
    Open(2);
    // A hinted piece shows by its brighter foreground, so the hint is read from the views and not
    // from the simulation.
    const auto countHints = [this]
    {
        int hinted = 0;
        for (const GridItemView* view : Board().Views.GetAllItemsOf())
            hinted += view->Foreground->Multiplier > 1.1f ? 1 : 0;
        return hinted;
    };
    EXPECT_EQ(countHints(), 0);
    int frames = 0;
    while (countHints() == 0 && frames < 600)
        Step(), ++frames;
    // A match takes at least three pieces, so fewer bright ones would not show a whole move.
    EXPECT_GE(countHints(), 3);
    Show("hint");
}

TEST_F(Levels, APowerUpThatAMatchMakesIsCounted)
{
    Open(Switcher::Testing::LevelFromPicture(R"(
        R G B Y R
        B Y R G B
        R R B R G )"));
    // The R at {2, 1} goes down into the gap of the lowest row, R R B R, which makes four in a
    // line and so one power-up.
    Swipe({2, 1}, {2, 0});
    Settle();
    const auto& made = Simulation().Statistics().BoostersCreated;
    ASSERT_EQ(made.size(), 1u);
    EXPECT_EQ(made.begin()->second, 1);
}

// A player who sees the next move need not wait until the last one has played out.
TEST_F(Levels, ASwipeIsTakenWhileOtherPiecesFall)
{
    Open(Switcher::Testing::LevelFromPicture(R"(
        R G B Y R G B Y R
        B R Y G B Y R G B
        R Y G B Y R G Y G )"));
    // Brings the R from {1, 1} into the first column, where it makes three R. The pieces there are
    // still on their way 12 frames later.
    Swipe({0, 1}, {1, 1});
    Step(12);
    ASSERT_FALSE(Simulation().IdleState().IsGridIdle());
    int swaps = 0;
    // Connected after the first swipe, so that only the second one is counted.
    const Engine::Connection started =
        Simulation().ItemSwapStarted.Connect([&swaps](Switcher::GridItem&, Switcher::GridItem*) { ++swaps; });
    // Brings a G down between two others in the lowest row, far from the column that moves.
    Swipe({7, 1}, {7, 0});
    EXPECT_EQ(swaps, 1);
}

// A level that starts anew in its scene leaves nothing of the one before.
TEST_F(Levels, ALevelStartsAgainInPlace)
{
    Open(20);
    const auto moves = Switcher::FindPossibleSwaps(Simulation().Grid());
    Swipe(moves.front().first, moves.front().second);
    Step(12);
    // Begins 12 frames after a swipe, so that the new level has to clear away a board in motion.
    const Engine::Task<> start = Controller().StartAsync(DefaultLevelData({}));
    while (!start.IsDone())
        Step();
    Controller().MakeSwitcherActive();
    Rest();
    // The count belongs to the default level, so moves kept from level 20 would show here.
    EXPECT_EQ(Simulation().Moves().Amount(), 88);
    EXPECT_EQ(FindFaultOfViews(Board(), Simulation().Grid()), "");
}

// Whatever moves then, nothing of the level goes on without it.
TEST_F(Levels, ALevelCanBeLeftAtAnyMoment)
{
    Core::MersenneTwisterRandom random(5);
    // Each Open may come while the last visit still moves. Up to three swipes are made, each
    // followed by fewer than 30 frames. Nothing is compared: the test passes if the levels can be
    // left without a crash. The short run reaches levels 1 to 40, the long one goes round 1 to 60.
    for (int visit = 0; visit < (IsLongRun ? 2000 : 40); ++visit)
    {
        SCOPED_TRACE(visit);
        Open(visit % 60 + 1);
        for (int touch = 0; touch < 3; ++touch)
        {
            if (const auto swaps = Switcher::FindPossibleSwaps(Simulation().Grid()); !swaps.empty())
                Swipe(swaps.front().first, swaps.front().second);
            Step(Core::PickIndex(random, 30));
        }
    }
}

// Levels one after the other, with moves made up by chance. LEVEL=12 plays only that one.
TEST_F(Levels, ViewsStayWithTheirItems)
{
    constexpr int levels = 40;
    const char* const only = std::getenv("LEVEL");
    // The long run comes first: with LEVEL=12 it plays that level 1000 times with other moves each
    // time, while a short run plays it once.
    const int games = IsLongRun ? 1000 : only ? 1 : levels;
    const int turns = IsLongRun ? 40 : 4;
    Core::MersenneTwisterRandom random(7);
    for (int game = 0; game < games; ++game)
    {
        // Games go round the levels: game 39 plays level 40, and game 40 begins again with level
        // 1.
        const int level = only ? std::atoi(only) : game % levels + 1;
        SCOPED_TRACE("game " + std::to_string(game) + ", level " + std::to_string(level));
        Open(level);
        if (game < levels)
            Show("level-" + std::to_string(level));
        // Checked before the first move too, so that a fault of the opening is not blamed on a
        // turn.
        std::string fault = FindFaultOfViews(Board(), Simulation().Grid());
        for (int turn = 0; turn < turns && fault.empty(); ++turn)
        {
            const auto moves = Switcher::FindPossibleSwaps(Simulation().Grid());
            if (moves.empty() || !Simulation().Moves().HasMovesLeft() ||
                Controller().GoalsHandler().IsLevelCompleted())
                break;
            const auto& move =
                moves[static_cast<std::size_t>(Core::PickIndex(random, static_cast<int>(moves.size())))];
            Swipe(move.first, move.second);
            Rest();
            // The first fault ends the game, and the turn is added to tell when it came.
            fault = FindFaultOfViews(Board(), Simulation().Grid());
            if (!fault.empty())
                fault += " After turn " + std::to_string(turn);
        }
        EXPECT_EQ(fault, "");
    }
}

} // namespace Vorsk::Game::Testing

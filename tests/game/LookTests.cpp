/*
 * Brings levels to set moments by counted frames and compares what is shown with stored pictures,
 * so a change of timing fails here just as a change of looks does.
 */
#include "game/GameTest.h"
#include "game/PlacedItems.h"

namespace Vorsk::Game::Testing
{

// Set moments of a level beside the pictures in golden/.
using Look = GameTest;

TEST_F(Look, OfAMatch)
{
    Open(1);
    Step(20);
    ExpectPicture("level");
    Swipe({2, 1}, {3, 1});
    Step(4);
    ExpectPicture("swap");
    Step(14);
    ExpectPicture("burst");
}

TEST_F(Look, OfObstaclesHalfway)
{
    using enum Switcher::GridItemType;
    using enum Switcher::GridItemConfig;
    Open(LevelWith({{{1, 4}, Box, Health3},
                    {{2, 4}, Stone, Health2},
                    {{3, 4}, Ice, Health2},
                    {{4, 4}, Apple, Health2},
                    {{1, 1}, Soda},
                    {{2, 1}, Soda},
                    {{1, 2}, Soda},
                    {{2, 2}, Soda},
                    {{4, 2}, Sand, Health2},
                    {{4, 1}, Sand, Health2}}));
    // One hit each leaves obstacles of two or more health standing but damaged. The Sand at {4, 1}
    // is not hit.
    for (const Switcher::GridCoordinate cell :
         {Switcher::GridCoordinate{1, 4}, {2, 4}, {3, 4}, {4, 4}, {4, 2}})
        Hit(cell);
    for (int hit = 0; hit < 4; ++hit)
    {
        Hit({1, 1});
        Step(20);
    }
    Step(60);
    ExpectPicture("obstacles");
}

// What a player sees: the window's own loop, in real time.
TEST_F(Look, IsTheSameInTheWindow)
{
    flow.Start(1);
    // Waits for a tick of the simulation, since frames in real time can't be counted ahead. The
    // picture is the one OfAMatch uses.
    while (!flow.Scene() || !Controller().IsActive() || Simulation().GetTick() < 15)
        ASSERT_TRUE(window->RunFrame(flow.Stage, *renderer));
    ExpectPicture("level");
}

TEST_F(Look, OfAWin)
{
    Open(1);
    auto& theme = *flow.Stage.Root().FindInTree<GameThemeManager>();
    // Lets the theme play the praise when the simulation calls for it.
    const Engine::Connection celebration =
        Simulation().TriggerCelebrationCallback.Connect([&theme] { return theme.PlayCelebrationSequence(); });
    // Level 1 must ask for red pieces, or this loop would not end.
    while (!Controller().GoalsHandler().IsLevelCompleted())
        Controller().GoalsHandler().Decrement(Switcher::GridItemType::Piece, Switcher::GridColor::Red);
    Step(60);
    ExpectPicture("praise");
}

} // namespace Vorsk::Game::Testing

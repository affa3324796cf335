/*
 * Checks that the line of goals and moves keeps its distance from the safe top of the screen, and
 * that its notice comes and goes with each shuffle.
 */
#include "engine/stage/Object.h"
#include "game/GameTest.h"
#include "game/LevelLine.h"

namespace Vorsk::Game::Testing
{

class GoalsAndMoves : public GameTest
{
protected:
    LevelLine& Line() { return *flow.Stage.Root().FindInTree<LevelLine>(); }
};

TEST_F(GoalsAndMoves, StayBelowANotch)
{
    Engine::Screen& screen = flow.Stage.Screen;
    Open(1);
    Step(60);
    const auto top = [&] { return Line().Camera->ToScreen(Line().Owner().WorldPosition()).y; };
    const float free = screen.Size.y - top();
    screen.SafeMax.y -= 70;
    // Opened again for the new edge: with 70 less at the top, the line must stand 70 lower.
    Open(1);
    Step(60);
    EXPECT_NEAR(screen.SafeMax.y - top(), free, 1);
}

TEST_F(GoalsAndMoves, SayEachTimeThatTheBoardMixesItself)
{
    Open(1);
    for (int time = 0; time < 2; ++time)
    {
        Simulation().CommittedShuffle.Raise();
        Step(30);
        EXPECT_GT(Line().Notice->LocalScale.x, 0.9f);
        Step(60);
        EXPECT_LT(Line().Notice->LocalScale.x, 0.01f);
    }
}

} // namespace Vorsk::Game::Testing

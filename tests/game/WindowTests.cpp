#include "engine/stage/WindowMouse.h"
#include "game/GameTest.h"
#include "game/LevelLine.h"

namespace Vorsk::Game::Testing
{

// The whole way from a mouse to the next level, in the window's own loop.
class InTheWindow : public GameTest
{
protected:
    bool RunFrame() { return window->RunFrame(flow.Stage, *renderer); }

    void Mouse(Uint32 type, Engine::Vec2f place)
    {
        Engine::MoveMouse(type, place, flow.Stage.Screen);
        RunFrame();
    }

    void Drag(Switcher::GridCoordinate from, Switcher::GridCoordinate to)
    {
        Mouse(SDL_MOUSEBUTTONDOWN, ScreenAt(from));
        Mouse(SDL_MOUSEMOTION, ScreenAt(to));
        Mouse(SDL_MOUSEBUTTONUP, ScreenAt(to));
    }
};

TEST_F(InTheWindow, AMouseWinsTheFirstLevel)
{
    flow.Start(1);
    flow.Stage.Clock.TimeScale = 10;
    for (int frame = 0; frame < 20'000 && flow.LevelNumber() == 1; ++frame)
    {
        RunFrame();
        const LevelLine* line = flow.Stage.Root().FindInTree<LevelLine>();
        if (line && line->Result->IsActive())
            Drag({0, 0}, {0, 0});
        else if (line && Controller().IsActive() && Simulation().IdleState().IsGridIdle())
        {
            const Switcher::MatchFound move = FindSwapForFirstLevel();
            Drag(move.first, move.second);
        }
    }
    EXPECT_EQ(flow.LevelNumber(), 2);
}

} // namespace Vorsk::Game::Testing

#include "game/GameTest.h"
#include "game/LevelLine.h"

#include <SDL.h>

namespace Vorsk::Game::Testing
{

// The whole way from a mouse to the next level, in the window's own loop.
class InTheWindow : public GameTest
{
protected:
    bool RunFrame() { return window->RunFrame(flow.Stage, *renderer); }

    void Mouse(Uint32 type, Engine::Vec2f place)
    {
        SDL_Event event{};
        event.type = type;
        event.button.button = SDL_BUTTON_LEFT;
        Sint32& x = type == SDL_MOUSEMOTION ? event.motion.x : event.button.x;
        Sint32& y = type == SDL_MOUSEMOTION ? event.motion.y : event.button.y;
        x = static_cast<Sint32>(place.x);
        y = static_cast<Sint32>(flow.Stage.Screen.Size.y - place.y);
        SDL_PushEvent(&event);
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

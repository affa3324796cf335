#include "game/GameTest.h"

#include <SDL.h>

#include <algorithm>

namespace Vorsk::Game::Testing
{

using Graphics = GameTest;

// A phone takes the graphics context away from a game that is not seen, and gives it another one afterwards.
TEST_F(Graphics, ALevelGoesOnInANewContext)
{
    Open(10);
    Step(60);
    flow.Stage.Clock.TimeScale = 0;
    const auto before = Picture();

    SDL_Window* const screen = SDL_GL_GetCurrentWindow();
    SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
    ASSERT_TRUE(SDL_GL_CreateContext(screen));
    SDL_Event reset{};
    reset.type = SDL_RENDER_DEVICE_RESET;
    SDL_PushEvent(&reset);
    EXPECT_TRUE(window->RunFrame(flow.Stage, *renderer));

    EXPECT_TRUE(std::ranges::equal(Picture()->Pixels(), before->Pixels()));
}

// The next level would begin without its pictures.
TEST_F(Graphics, StayInMemoryFromLevelToLevel)
{
    Open(10);
    Step(60);
    Picture();
    flow.Start(10);
    for (int frame = 0; frame < 60; ++frame)
    {
        Step();
        renderer->Draw(flow.Stage);
        EXPECT_EQ(renderer->LastFrame().MissingPictures, 0) << frame;
    }
}

// The place, what lies below the masks of the board, everything else, the bars and who watches.
TEST_F(Graphics, ALevelNeedsFewDrawCalls)
{
    for (const int level : {1, 21, 41})
    {
        Open(level);
        Step(60);
        renderer->Draw(flow.Stage);
        renderer->Forget(); // the screen, but not the masks
        renderer->Draw(flow.Stage);
        EXPECT_LE(renderer->LastFrame().DrawCalls, 20) << level;
    }
}

} // namespace Vorsk::Game::Testing

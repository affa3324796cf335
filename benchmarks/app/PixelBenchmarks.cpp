/*
 * Counts what drawing the game at a phone's size costs: pixels, draw calls, texture memory and the
 * time of a step. Each benchmark opens an offscreen window with an OpenGL context, plays a game to
 * the wanted place and then lets Count step and draw it. The context has to exist before the game,
 * whose constructor already calls OpenGL.
 */
#include "ThreadClock.h"
#include "app/PlayedGame.h"
#include "economy/store/EndlessOffersManager.h"
#include "engine/stage/Renderer.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <benchmark/benchmark.h>

#include <functional>
#include <stdexcept>
#include <string>

namespace Vorsk::Shared
{

namespace
{

// The window, the stage and the unit of the result share this size: one screen is 1080 * 1920 =
// 2,073,600 pixels.
constexpr Engine::Vec2f phone{1080, 1920};
constexpr GLenum drawnSamples = 0x8914; // OpenGL ES can't count them

// A context of the larger OpenGL, which also understands what the game says.
class CountingScreen
{
public:
    CountingScreen()
    {
        // The last argument keeps a driver that the environment already names.
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        SDL_InitSubSystem(SDL_INIT_VIDEO);
        // SDL reads these attributes when it makes the window and the context, so they come first.
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 4);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 5);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
        _window = SDL_CreateWindow("", 0, 0, int(phone.x), int(phone.y), SDL_WINDOW_OPENGL);
        // A failed window leaves the context null as well, so one check covers both.
        _context = _window ? SDL_GL_CreateContext(_window) : nullptr;
        if (!_context)
            throw std::runtime_error(SDL_GetError());
    }
    ~CountingScreen()
    {
        SDL_GL_DeleteContext(_context);
        SDL_DestroyWindow(_window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    // The window and the context are owned here, and a copy would destroy them twice.
    CountingScreen(const CountingScreen&) = delete;
    CountingScreen& operator=(const CountingScreen&) = delete;

private:
    SDL_Window* _window;
    SDL_GLContext _context = nullptr;
};

class DrawnGame : public PlayedGame
{
public:
    DrawnGame()
    {
        // Set before the first steps, so that they already run at the phone's size; the whole
        // screen counts as safe area.
        Root->Stage().Screen.Size = Root->Stage().Screen.SafeMax = phone;
        glGenQueries(1, &_query);
        Agree();
        StepUntilIn("Game");
    }

    void GoHome(int level)
    {
        GivePet();
        // The endless offer is marked as shown, or its popup would lie over home and be counted
        // with it.
        Get<EndlessOffersManager>().Init();
        Get<EndlessOffersManager>().DidShowPopup();
        Get<ILevelProgressionManager>().SetCurrentLevel(level);
        ComeHome();
    }

    Game::SwitcherGameController& Board()
    {
        // Throws std::bad_cast when the current scene is no level, so call it only after OpenLevel
        // or in the first level.
        return dynamic_cast<LevelScene&>(*Root->Scenes().Scene()).Game().Controller();
    }

    void StepUntilPlayable()
    {
        StepUntil([this] { return Board().IsActive() && !Board().Simulation().Input().InputLocked; });
    }

    // Four seconds, which the phone's graphics processor would spend on so many screens of pixels a frame.
    void Count(
        benchmark::State& state, const std::function<void()>& eachHalfSecond = [] {})
    {
        // At 60 frames a second these are four seconds, and the callback runs 8 times, at frames
        // 0, 30 and so on to 210.
        constexpr int frames = 240;
        // Nothing steps here and nothing is counted, so the loading of textures doesn't weigh on
        // the measured frames.
        for (int frame = 0; frame < 30; ++frame) // brings all pictures
            Draw();
        double screens = 0;
        double calls = 0;
        ThreadClock::duration time{};
        for (int frame = 0; frame < frames; ++frame)
        {
            if (frame % 30 == 0)
                eachHalfSecond();
            // Only the step is timed, in this thread's own time; drawing is left out.
            const ThreadClock::time_point start = ThreadClock::now();
            Step();
            time += ThreadClock::now() - start;
            // The query spans the drawing alone. A pixel painted twice counts twice: 4,147,200
            // samples in a frame make 2 screens.
            glBeginQuery(drawnSamples, _query);
            Draw();
            glEndQuery(drawnSamples);
            GLuint pixels = 0;
            // Asking for the result waits until the drawing is done, which is harmless as the
            // clock has already stopped.
            glGetQueryObjectuiv(_query, GL_QUERY_RESULT, &pixels);
            screens += double(pixels) / double(phone.x * phone.y);
            calls += _renderer.LastFrame().DrawCalls;
        }
        state.counters["screens of pixels"] = screens / frames;
        state.counters["draw calls"] = calls / frames;
        // Taken from the last frame and not averaged, unlike the others.
        state.counters["textures, MB"] = double(_renderer.LastFrame().TextureBytes) / 1e6;
        state.counters["a step, ms"] = ThreadClock::Milliseconds(time) / frames;
    }

private:
    void Draw() { _renderer.Draw(Root->Stage(), false, 1); }

    Engine::Renderer _renderer;
    GLuint _query = 0;
};

} // namespace

// What heats a phone. At most 1 screen of pixels a frame at home and in a lesson, 0.5 in a level at rest, 2
// in a pet level with a swipe every half second; textures under 90 MB.
static void DrawOnAPhone(benchmark::State& state,
                         const std::function<void(benchmark::State&, DrawnGame&)>& play)
{
    for (auto _ : state)
    {
        // Declared before the game and so destroyed after it: the renderer inside the game needs
        // the context to its end.
        const CountingScreen screen;
        DrawnGame game;
        play(state, game);
    }
}

BENCHMARK_CAPTURE(DrawOnAPhone, Home,
                  [](benchmark::State& state, DrawnGame& game)
                  {
                      game.GoHome(32);
                      game.Count(state);
                  })
    ->Unit(benchmark::kSecond)
    ->Iterations(1);
BENCHMARK_CAPTURE(DrawOnAPhone, Level,
                  [](benchmark::State& state, DrawnGame& game)
                  {
                      game.GoHome(30);
                      game.OpenLevel();
                      game.StepUntilPlayable();
                      // No callback is given, so the board is left at rest.
                      game.Count(state);
                  })
    ->Unit(benchmark::kSecond)
    ->Iterations(1);
BENCHMARK_CAPTURE(DrawOnAPhone, PetLevel,
                  [](benchmark::State& state, DrawnGame& game)
                  {
                      game.GoHome(32);
                      game.OpenLevel();
                      game.StepUntilPlayable();
                      game.Count(state,
                                 [&]
                                 {
                                     // Refilled before each swipe, so that the level can't run out
                                     // of moves while it is counted.
                                     game.Board().Simulation().Moves().SetAmount(30);
                                     const auto swaps =
                                         Switcher::FindPossibleSwaps(game.Board().Simulation().Grid());
                                     // With no possible swap this half second passes without a
                                     // swipe, as front() needs an element.
                                     if (!swaps.empty())
                                         game.Board().Input().Swipe(swaps.front().first,
                                                                    swaps.front().second);
                                 });
                  })
    ->Unit(benchmark::kSecond)
    ->Iterations(1);
BENCHMARK_CAPTURE(DrawOnAPhone, Lesson,
                  [](benchmark::State& state, DrawnGame& game)
                  {
                      // The constructor has already brought the game into its first level, so five
                      // seconds of steps are enough here.
                      game.Step(300); // the first match is shown
                      game.Count(state);
                  })
    ->Unit(benchmark::kSecond)
    ->Iterations(1);

} // namespace Vorsk::Shared

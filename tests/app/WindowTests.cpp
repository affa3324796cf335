/*
 * Drives the game through its window with mouse events, frame by frame, until a won level leads to
 * the next, and checks separately that the game quits after the last level. Both tests put a level
 * in place of the world scene while the game is being built, so the handler has to be connected
 * before Restart. Moves are found by asking the simulation, but made through screen positions, so
 * camera, layout and input are tested too.
 */
#include "app/LevelAfterLevel.h"
#include "app/PlayerInLevel.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/WindowMouse.h"
#include "engine/stage/window/Window.h"
#include "levels/LevelRuntimeManager.h"

namespace Vorsk::Shared
{

// The whole way from a mouse to the next level, in the window's own loop.
class InTheWindow : public testing::Test
{
protected:
    InTheWindow()
    {
        // Must come before the window is created, as SDL reads the driver when video starts. The
        // final 0 keeps a value already set outside. This is also why Window and Renderer are
        // optionals, filled in the constructor's body.
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        Window.emplace(Engine::WindowSettings{.FramesPerSecond = 0, .WaitsForScreen = false});
        Renderer.emplace();
        const Engine::Connection built =
            Game.Built.Connect([this] { LevelAfterLevel::PutInPlaceOfWorld(*Game.Root, 1); });
        Game.Restart();
    }

    void RunFrame() { Window->RunFrame(Game.Root->Stage(), *Renderer); }
    // Press, motion and release get a frame each, so the game handles them one after another. With
    // from equal to to it is a click.
    void Drag(Engine::Vec2f from, Engine::Vec2f to)
    {
        const Engine::Screen& screen = Game.Root->Stage().Screen;
        Engine::MoveMouse(SDL_MOUSEBUTTONDOWN, from, screen);
        RunFrame();
        Engine::MoveMouse(SDL_MOUSEMOTION, to, screen);
        RunFrame();
        Engine::MoveMouse(SDL_MOUSEBUTTONUP, to, screen);
        RunFrame();
    }

    PlayedGame Game{{.Content = Engine::ContentFolder(), .FirstScene = "World", .Seed = 11}};
    std::optional<Engine::Window> Window;
    std::optional<Engine::Renderer> Renderer;
};

TEST_F(InTheWindow, AMouseWinsTheFirstLevelAndGoesOn)
{
    Game.Root->Stage().Clock.TimeScale = 10;
    const auto& progression = Game.Get<ILevelProgressionManager>();
    const auto& root = Game.Root->Stage().Root();
    // Looked up anew on each use, since scenes are replaced. Null means that the current scene is
    // not a level.
    const auto scene = [this] { return dynamic_cast<LevelScene*>(Game.Root->Scenes().Scene()); };
    int opened = 0; // levels; the second one may lie where the first one lay in memory
    const Engine::Connection started =
        Game.Root->Scenes().Started().Connect([&] { opened += scene() != nullptr; });
    for (int frame = 0; frame < 20'000 && opened < 2; ++frame)
    {
        RunFrame();
        if (!scene() || !scene()->Game().Controller().IsActive())
            continue;
        // The win screen is in the tree even while hidden, so being found says nothing; its owner
        // has to be active.
        if (const auto& won = *root.FindInTree<Game::WinScreenView>(); won.Owner().IsActive())
        {
            Drag(Game.PixelOf(*won.playButton), Game.PixelOf(*won.playButton));
            continue;
        }
        // Frames in which pieces still move or input is locked are passed over; the next one asks
        // again.
        Switcher::SwitcherSimulation& simulation = scene()->Game().Controller().Simulation();
        if (!simulation.IdleState().IsGridIdle() || simulation.Input().InputLocked)
            continue;
        // A running lesson decides the move, otherwise the first possible swap is taken. With
        // neither, cells stays empty and the frame passes without a drag.
        const Switcher::TutorialHandler& lesson = simulation.Tutorial();
        std::vector<Switcher::GridCoordinate> cells;
        if (lesson.IsTutorialActive())
            cells = lesson.CurrentTutorialStep().MatchingTiles;
        else if (const auto swaps = Switcher::FindPossibleSwaps(simulation.Grid()); !swaps.empty())
            cells = {swaps.front().first, swaps.front().second};
        const auto& board = *root.FindInTree<Game::SwitcherGridView>();
        const auto pixelOf = [&](Switcher::GridCoordinate cell)
        { return board.Camera->ToScreen(board.Layout().GetWorldPosition(cell)); };
        if (!cells.empty())
            Drag(pixelOf(cells.front()), pixelOf(cells.back()));
    }
    EXPECT_EQ(opened, 2);
    EXPECT_EQ(progression.CurrentLevel(), 2);
}

TEST(LevelAfterLevel, LeadsOutOfTheGameAfterTheLastOne)
{
    PlayedGame game({.Content = Engine::ContentFolder(), .FirstScene = "World"});
    // Captured by reference below, so the same handler serves both restarts: with 40 levels the
    // first opens level 40 and the second asks for 41, which doesn't exist.
    int level = game.Get<LevelRuntimeManager>().GetNumberOfLevels();
    const Engine::Connection built =
        game.Built.Connect([&] { LevelAfterLevel::PutInPlaceOfWorld(*game.Root, level); });
    game.Restart();
    EXPECT_TRUE(game.StepUntilIn("Game"));
    EXPECT_FALSE(game.HasQuit);
    ++level;
    game.Restart();
    EXPECT_TRUE(game.StepUntil([&] { return game.HasQuit; }));
}

} // namespace Vorsk::Shared

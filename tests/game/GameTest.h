#pragma once

#include "engine/base/Files.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Content.h"
#include "engine/stage/GoldenPicture.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/Texture.h"
#include "engine/stage/window/Window.h"
#include "game/GameScene.h"
#include "game/LevelAlone.h"
#include "game/SwitcherGameController.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/items/Goals.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <utility>

namespace Vorsk::Game::Testing
{

// The game without a screen, at 60 frames a second that pass only when a test says so.
class GameTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        setenv("SDL_AUDIODRIVER", "dummy", 0);
        window.emplace(Engine::WindowSettings{.FramesPerSecond = 0, .WaitsForScreen = false});
        renderer.emplace();
    }

    static void TearDownTestSuite()
    {
        renderer.reset();
        window.reset();
    }

    explicit GameTest(Engine::SoundTarget sound = Engine::SoundTarget::Loudspeakers)
        : flow(Engine::ContentFolder(), 7, sound)
    {
        flow.Stage.Screen.Size = flow.Stage.Screen.SafeMax = {540, 960};
    }

    // A level of the test's own.
    void Open(Switcher::LevelData level)
    {
        _scene.emplace(flow.Services());
        _scene->Start();
        const Engine::Task<> start = Controller().StartAsync(std::move(level));
        while (!start.IsDone())
            Step();
        Controller().MakeSwitcherActive();
    }

    // A level of the game, until it can be played.
    void Open(int number)
    {
        flow.Start(number);
        for (int frame = 0; frame < 60 && !(flow.Scene() && Controller().IsActive()); ++frame)
            Step();
        ASSERT_TRUE(flow.Scene() && Controller().IsActive());
    }

    // For levels of the test's own; those of the game bring them.
    void LoadSounds()
    {
        const Engine::Task<> load = AddLevelBanksAsync(flow.Services().Get<Audio::AudioBankLoader>(),
                                                       flow.Services().Get<Audio::IAudioService>());
        while (!load.IsDone())
            Step();
    }

    void Step(int frames = 1)
    {
        for (int frame = 0; frame < frames; ++frame)
            flow.Stage.Step(std::chrono::nanoseconds(std::chrono::seconds(1)) / 60);
    }
    void Settle()
    {
        Step(6); // until the simulation has heard of the touch
        while (!Simulation().IdleState().IsGridIdle() || Simulation().Shuffle().IsShuffling())
            Step();
    }

    GameScene& Scene() { return _scene ? *_scene : *flow.Scene(); }
    SwitcherGameController& Controller() { return Scene().Controller(); }
    Switcher::SwitcherSimulation& Simulation() { return Controller().Simulation(); }
    SwitcherGridView& Board() { return *flow.Stage.Root().FindInTree<SwitcherGridView>(); }

    // As if a power-up had reached the cell. There has to be one on the board.
    void Hit(Switcher::GridCoordinate cell)
    {
        const Switcher::CellGrid& grid = Simulation().Grid();
        Switcher::GridItem* powerUp = nullptr;
        for (int index = 0; index < grid.CellCount(); ++index)
            if (Switcher::GridItem* item = grid.GetAtIndex(index).Item; item && item->IsPowerUp())
                powerUp = item;
        static_cast<Switcher::IInteractionContext&>(Simulation())
            .AddProcessRequest(cell, powerUp, cell, Switcher::GridItemOp::Damage);
    }

    // On the board or on their way.
    int CountViews(Switcher::GridItemType type)
    {
        return static_cast<int>(std::ranges::count_if(Board().Owner().AllInTree<GridItemView>(),
                                                      [type](const GridItemView* view)
                                                      { return view->Item().Type == type; }));
    }

    // A finger on the screen.
    Engine::Vec2f ScreenAt(Switcher::GridCoordinate cell)
    {
        return Board().Camera->ToScreen(Board().Layout().GetWorldPosition(cell));
    }
    void Tap(Switcher::GridCoordinate cell)
    {
        flow.Stage.Input.Press(0, ScreenAt(cell));
        Step();
        flow.Stage.Input.Lift(0, ScreenAt(cell));
        Step();
    }
    void Swipe(Switcher::GridCoordinate from, Switcher::GridCoordinate to)
    {
        flow.Stage.Input.Press(0, ScreenAt(from));
        Step();
        flow.Stage.Input.Move(0, ScreenAt(to));
        Step();
        flow.Stage.Input.Lift(0, ScreenAt(to));
        Step();
    }

    std::shared_ptr<Engine::Texture> Picture() { return renderer->Screenshot(flow.Stage); }
    // Compares with the one in golden/.
    void ExpectPicture(const std::string& name)
    {
        Engine::ExpectGolden(*Picture(), "tests/game/golden/" + name + ".png");
    }
    // To look at: it stands in the folder "seen" beside the test program.
    void Show(const std::string& name)
    {
        Engine::WriteFileSafely(Engine::ContentFolder().parent_path() / "seen" / (name + ".png"),
                                Picture()->ToPng());
    }

    static inline std::optional<Engine::Window> window;
    static inline std::optional<Engine::Renderer> renderer;

    LevelAlone flow;

private:
    std::optional<GameScene> _scene;
};

} // namespace Vorsk::Game::Testing

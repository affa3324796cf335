/*
 * Starts a game, brings it home and gives tests the means to tap, to change the screen and to
 * compare pictures. The constructor ends in the world scene with nothing locked, so a test can tap
 * at once. Get reaches the services of the scene that is shown now, while Game.Get asks the game
 * itself.
 */
#pragma once

#include "app/PlayedGame.h"
#include "engine/stage/GoldenPicture.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/window/Window.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/WorldScene.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaScreensView.h"
#include "world/screens/NavBarView.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

namespace Vorsk::World
{

using namespace Shared;

// A player who looks through his pages.
class PagesOfHome : public testing::Test
{
protected:
    explicit PagesOfHome(RootSettings settings = {.Content = Engine::ContentFolder(), .Seed = 11})
        : Game(std::move(settings))
    {
        ComeHome();
    }

    // The pet and level 13 are given before the world is loaded. Then it waits for the scene, and
    // after that for the input, since taps mean little while something is locked.
    void ComeHome()
    {
        Game.GivePet();
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(13);
        Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(nullptr));
        EXPECT_TRUE(Game.StepUntilIn("World"));
        EXPECT_TRUE(Game.StepUntil([&] { return !Get<WorldInputToggler>().IsAnythingLocked(); }));
    }

    // The cast to a reference throws std::bad_cast when the current scene is not the world. What
    // it returns belongs to that scene, so it has to be fetched again after another load.
    template <class T>
    T& Get()
    {
        return dynamic_cast<WorldScene&>(*Game.Root->Scenes().Scene()).Services().Get<T>();
    }

    void Tap(const Engine::Component& target, int frames = 40)
    {
        Game.Tap(target);
        Game.Step(frames);
    }
    const ButtonView& Button(MetaScreenId id)
    {
        return *Get<NavBarView>().GetButtonIconRect(id).Owner().Parent()->Find<ButtonView>();
    }

    // Changing the size alone tells nobody: Resized has to be raised, and two frames give the
    // layout time to follow.
    void SetScreen(Engine::Vec2f size)
    {
        Engine::Screen& screen = Game.Root->Stage().Screen;
        screen.Size = screen.SafeMax = size;
        screen.Resized.Raise();
        Game.Step(2);
    }

    void Expect(const std::string& picture)
    {
        Engine::ExpectGolden(*Renderer.Screenshot(Game.Root->Stage()),
                             "tests/world/screens/golden/" + picture + ".png");
    }
    // On a short phone, a long one and a tablet.
    void ExpectOnAllScreens(const std::string& picture)
    {
        for (const auto& [name, size] : {std::pair{"-short", Engine::Vec2f{540, 960}},
                                         {"-long", Engine::Vec2f{540, 1170}},
                                         {"-tablet", Engine::Vec2f{720, 960}}})
        {
            SetScreen(size);
            Expect(picture + name);
        }
    }

    // Members are built in the order in which they are declared, so the variable is set before the
    // window opens. The last argument 0 keeps a driver that the environment already names.
    const int Offscreen = setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Engine::Window Window{{.Size = {270, 480}, .FramesPerSecond = 0, .WaitsForScreen = false}};
    Engine::Renderer Renderer;
    PlayedGame Game;
};

} // namespace Vorsk::World

#include "app/PlayedGame.h"
#include "app/ServerSettings.h"
#include "core/storage/Backend.h"
#include "engine/stage/GoldenPicture.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/WindowMouse.h"
#include "engine/stage/window/Window.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/popups/Popup.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <string>

namespace Vorsk::Shared
{

// The whole game in its window.
class AppWindow : public testing::Test
{
protected:
    void Expect(PlayedGame& game, const std::string& picture)
    {
        Engine::ExpectGolden(*Renderer.Screenshot(game.Root->Stage()),
                             "tests/app/golden/" + picture + ".png");
    }

    static RootSettings WithPages(RootSettings settings)
    {
        settings.Legal = {.Terms = "https://terms", .Privacy = "https://privacy"};
        return settings;
    }

    // As a new player, and as one who comes back.
    void ExpectStartAndHome(PlayedGame& game)
    {
        ASSERT_TRUE(game.StepUntil([&] { return game.Consent() != nullptr; }));
        game.Step(60);
        Expect(game, "consent");
        game.Tap(*game.Consent()->_acceptButton);
        ASSERT_TRUE(game.StepUntilIn("Game"));
        game.Step(60); // until the player has got the first coins
        game.GivePet();
        game.Get<ILevelProgressionManager>().SetCurrentLevel(5);
        game.Restart();
        game.Step();
        Expect(game, "start");
        ASSERT_TRUE(game.StepUntilIn("World"));
        game.Step(60);
        game.CalmHome();
        Expect(game, "home-at-start");
    }

    void RunFrame(PlayedGame& game) { Window.RunFrame(game.Root->Stage(), Renderer); }

    // At another program, and back.
    void LookElsewhere(PlayedGame& game)
    {
        for (const SDL_WindowEventID change : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_FOCUS_GAINED})
        {
            SDL_Event event{};
            event.window.type = SDL_WINDOWEVENT;
            event.window.event = static_cast<Uint8>(change);
            SDL_PushEvent(&event);
            RunFrame(game);
        }
    }

    void Click(PlayedGame& game, const Engine::Component& target)
    {
        const Engine::Screen& screen = game.Root->Stage().Screen;
        const Engine::Vec3f place = target.Owner().WorldPosition();
        for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP})
        {
            Engine::MoveMouse(type, Engine::Canvas::ToScreen(screen, {place.x, place.y}), screen);
            RunFrame(game);
        }
    }

    const int Offscreen = setenv("SDL_VIDEODRIVER", "offscreen", 0);
    Engine::Window Window{{.Size = {270, 480}, .FramesPerSecond = 0, .WaitsForScreen = false}};
    Engine::Renderer Renderer;
};

TEST_F(AppWindow, ShowsStartAndHomeOffline)
{
    PlayedGame game(WithPages({.Content = Engine::ContentFolder(), .Seed = 11}));
    ExpectStartAndHome(game);
}

TEST_F(AppWindow, ShowsStartAndHomeOnline)
{
    Tests::GameServer server(Tests::GameServer::Security::Tls);
    PlayedGame game(WithPages(SettingsFor(server)));
    ExpectStartAndHome(game);
    EXPECT_TRUE(game.StepUntil([&] { return game.Get<Online::IConnectionHandler>().IsConnected(); }));
}

// Though he looks elsewhere before the first picture, and again and again.
TEST_F(AppWindow, LetsAMouseIntoTheFirstLevel)
{
    PlayedGame game;
    LookElsewhere(game);
    const auto run = [&](const std::function<bool()>& condition)
    {
        for (int frame = 0; frame < 20'000 && !condition(); ++frame)
        {
            RunFrame(game);
            if (frame < 3 || frame % 50 == 0)
                LookElsewhere(game);
        }
        return condition();
    };
    game.Root->Stage().Clock.TimeScale = 10;
    ASSERT_TRUE(run([&] { return game.Consent() && game.Consent()->Owner().Get<Popup>().IsShown(); }));
    for (int frame = 0; frame < 20'000 && game.Consent(); ++frame)
        Click(game, *game.Consent()->_acceptButton);
    EXPECT_TRUE(run(
        [&]
        { return game.Root->Scenes().Name() == "Game" && !game.Get<LoadingScreen>().Owner().IsActive(); }));
}

} // namespace Vorsk::Shared

#include "app/PlayedGame.h"
#include "engine/stage/GoldenPicture.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/window/Window.h"
#include "levelstart/BuyBoosterPopupView.h"
#include "levelstart/OutOfLivesView.h"
#include "levelstart/PlayPopupController.h"
#include "levelstart/PlayPopupView.h"
#include "shop/ShopScreenView.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

namespace Vorsk::Shared
{

// A player at home, at a level.
class LevelStart : public testing::Test
{
protected:
    explicit LevelStart(int level = 24)
    {
        EXPECT_TRUE(Game.Agree() && Game.StepUntilIn("Game"));
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(level);
        const auto toHome = Game.Root->Scenes().LoadWorldAsync(nullptr);
        Game.Step(90);
    }

    template <class T>
    T& View()
    {
        return Game.Get<T>();
    }

    PlayedGame Game;
};

TEST_F(LevelStart, LooksAsItShould)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const Engine::Window window({.FramesPerSecond = 0, .WaitsForScreen = false});
    Engine::Renderer renderer;
    Engine::Stage& stage = Game.Root->Stage();
    const auto look = [&](const char* name)
    {
        constexpr Engine::Vec2f shapes[] = {{540, 1260}, {540, 960}, {720, 960}};
        Engine::Texture all(1800, 1260);
        int left = 0;
        for (const Engine::Vec2f shape : shapes)
        {
            stage.Screen.Size = stage.Screen.SafeMax = shape;
            stage.Screen.Resized.Raise();
            Game.Step();
            const auto picture = renderer.Screenshot(stage);
            for (int row = 0; row < picture->Height(); ++row)
                std::copy_n(picture->Pixels().begin() + row * picture->Width(), picture->Width(),
                            all.Change().begin() + row * all.Width() + left);
            left += picture->Width();
        }
        stage.Screen.Size = stage.Screen.SafeMax = {540, 960};
        stage.Screen.Resized.Raise();
        Game.Step();
        Engine::ExpectGolden(all, std::filesystem::path("tests/app/golden") / (std::string(name) + ".png"));
    };
    look("home");
    Game.Tap(*Game.Home()->Play);
    Game.Step(60);
    look("play-popup");
    Game.Tap(*View<PlayPopupView>().boosterPanel->boosterViews[0]);
    Game.Step(60);
    look("buy-booster");
    Game.Tap(*View<BuyBoosterPopupView>().closeButton);
    Game.Step(30);
    Game.Tap(*View<PlayPopupView>().closeButton);
    Game.Step(30);
    Game.Get<LifeManager>().SetLife(0);
    Game.Tap(*Game.Home()->Play);
    Game.Step(60);
    look("out-of-lives");
    Game.Tap(*View<OutOfLivesView>().closeButton);
    Game.Step(30);
    Game.Tap(*Game.Home()->Coins);
    Game.Step(60);
    look("shop");
}

} // namespace Vorsk::Shared

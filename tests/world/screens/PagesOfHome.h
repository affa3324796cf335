#pragma once

#include "app/PlayedGame.h"
#include "engine/stage/GoldenPicture.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/window/Window.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/views/RewardItemView.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaScreensView.h"
#include "world/screens/NavBarView.h"
#include "world/screens/Registration.h"
#include "world/screens/WorldUIController.h"
#include "world/unlocks/Registration.h"

#include <gtest/gtest.h>

#include <string>

namespace Vorsk::World
{

using namespace Shared;

// Home's pages in front of the garden, without all that happens there.
class PagesScene final : public IScene
{
public:
    explicit PagesScene(Engine::Scope& app)
        : _root(app.Get<Engine::Stage>().Root().AddChild("Home"))
        , Services([&](Engine::ContainerBuilder& builder) { Install(builder, app.Get<Engine::Assets>()); },
                   &app)
    {
        _root.SetServices(Services);
        _root.Stage().Wake(_root);
    }
    ~PagesScene() override { _root.Destroy(); }

    void Start() override { Services.Start(); }

private:
    void Install(Engine::ContainerBuilder& builder, Engine::Assets& assets)
    {
        for (const char* part :
             {"home/YardWithScenes", "home/Screens", "home/EffectPlayer", "kit/TutorialPanel"})
            _root.Stage().Build(assets.Get<Engine::Template>(part)->Root(), _root);
        _root.AddChild("Others").Add<WorldUIController>();
        Engine::Object& ladder = _root.GetInTree<MetaScreensView>().Owner().AddChild("Ladder");
        ladder.Add<Engine::Rect>().Stretch();
        auto& place = ladder.Add<LazyPrefab>();
        place.component = "ForeshadowLadderView";
        place.prefab = {"home/Ladder"};

        builder.Instance(_root.GetInTree<Engine::Camera>());
        builder.Instance(_root.GetInTree<CanvasEffectPlayer>());
        builder.Single<LazyPrefabLoader>();
        builder.Single<RewardIconFactory>();
        InstallUnlocks(builder, _root);
        InstallHomeScreens(builder, _root);
    }

    Engine::Object& _root;

public:
    Engine::Scope Services;
};

// A player who looks through his pages.
class PagesOfHome : public testing::Test
{
protected:
    PagesOfHome()
    {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        Game.Root->Scenes().Add("World",
                                [](Engine::Scope& app) { return std::make_unique<PagesScene>(app); });
        Game.GivePet();
        Open();
    }

    void Open()
    {
        Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(nullptr));
        EXPECT_TRUE(Game.StepUntilIn("World"));
        Game.Get<Engine::TaskScope>().Start(Game.Get<LoadingScreen>().FadeOutAsync(0));
        EXPECT_TRUE(Game.StepUntil([&] { return !Game.Get<LoadingScreen>().Owner().IsActive(); }));
    }

    template <class T>
    T& Get()
    {
        return dynamic_cast<PagesScene&>(*Game.Root->Scenes().Scene()).Services.Get<T>();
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

    Engine::Window Window{{.Size = {270, 480}, .FramesPerSecond = 0, .WaitsForScreen = false}};
    Engine::Renderer Renderer;
    PlayedGame Game;
};

} // namespace Vorsk::World

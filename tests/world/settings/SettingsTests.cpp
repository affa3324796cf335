#include "core/CurrentApplicationSessionData.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "online/OnlineEnvironment.h"
#include "ui/popups/LegalLinks.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/screens/PagesOfHome.h"
#include "world/settings/RateUsView.h"
#include "world/settings/SettingsPopupView.h"

#include <chrono>
#include <vector>

namespace Vorsk::World
{

class Settings : public PagesOfHome
{
protected:
    SettingsPopupView& Open()
    {
        Tap(*Get<HomeSettingsButtonView>().buttonView, 60);
        return Get<Engine::Object>().GetInTree<SettingsPopupView>();
    }

    static std::vector<bool> ShownStates(const SettingsPopupView& view)
    {
        std::vector<bool> states;
        for (const auto& container : view.settingsContainer)
            states.push_back(container->on->Alpha == 1);
        return states;
    }
};

TEST_F(Settings, LookRight)
{
    Open();
    ExpectOnAllScreens("settings");
}

TEST_F(Settings, OutliveTheRun)
{
    {
        const SettingsPopupView& view = Open();
        EXPECT_EQ(ShownStates(view), (std::vector<bool>{true, true, true}));
        EXPECT_FALSE(view.settingsContainer[2]->Owner().IsActive()) << "nothing here can vibrate";
        view.settingsContainer[2]->Owner().SetActive(true); // as on a phone
        Game.Step(2);
        for (const auto& container : view.settingsContainer)
            Tap(*container->button);
        Tap(*view.settingsContainer[1]->button);
        EXPECT_EQ(ShownStates(view), (std::vector<bool>{false, true, false}));
    }
    Game.Restart();
    EXPECT_FALSE(Game.Get<Audio::IAudioService>().IsMusicEnabled());
    EXPECT_TRUE(Game.Get<Audio::IAudioService>().IsSfxEnabled());
    EXPECT_FALSE(Game.Get<Core::VorskHaptics>().GetHapticState());
    ComeHome();
    EXPECT_EQ(ShownStates(Open()), (std::vector<bool>{false, true, false}));
}

TEST_F(Settings, LeadToTheLegalPages)
{
    Game.Get<LegalLinks>().Overview = "https://our.game/legal";
    const SettingsPopupView& view = Open();
    Tap(*view.legalButton);
    EXPECT_EQ(Game.OpenedLinks, std::vector<std::string>{"https://our.game/legal"});
    Tap(*view.closeButton);
    EXPECT_FALSE(view.Owner().IsActive());
    EXPECT_EQ(&Open(), &view);
    EXPECT_TRUE(view.Owner().IsActive());
}

class RateUs : public PagesOfHome
{
protected:
    void Win(int levels)
    {
        Game.Get<Online::OnlineSettings>().StorePackageId = "our.game";
        for (; levels > 0; --levels)
            Game.Get<Core::CurrentApplicationSessionData>().GameWon();
    }
    // Whoever comes home at this level is asked, or not.
    const RateUsView* ComeHomeAt(int level)
    {
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(level);
        const Engine::Task<> toHome = Game.Root->Scenes().LoadWorldAsync(nullptr);
        EXPECT_TRUE(Game.StepUntil([&] { return toHome.IsDone(); }));
        Game.Step(400);
        return Game.Root->Stage().Root().FindInTree<RateUsView>(Engine::Inactive::Skip);
    }
};

TEST_F(RateUs, ComesAfterThreeWinsUntilThePlayerHasRated)
{
    Win(2);
    EXPECT_FALSE(ComeHomeAt(41)) << "two wins are too few";
    Win(1);
    EXPECT_FALSE(ComeHomeAt(40));
    const RateUsView* view = ComeHomeAt(41);
    ASSERT_TRUE(view);
    Expect("rate");
    Tap(*view->closeButtonView);
    EXPECT_FALSE(ComeHomeAt(42)) << "so soon";

    Game.Clock.Advance(std::chrono::days(3));
    view = ComeHomeAt(42);
    ASSERT_TRUE(view);
    Tap(*view->rateButtonView);
    EXPECT_EQ(Game.OpenedLinks, std::vector<std::string>{"market://details?id=our.game"});

    Game.Restart();
    ASSERT_TRUE(Game.Agree());
    Game.GivePet();
    Win(3);
    Game.Clock.Advance(std::chrono::days(30));
    EXPECT_FALSE(ComeHomeAt(43)) << "it has been rated";
}

} // namespace Vorsk::World

/*
 * Checks the settings window and what it leads to: switches that outlive a restart, the legal
 * page, the support desk, the account windows and the request to rate the game. The plain fixture
 * plays without a server, AllSettings adds one and a support desk, and RateUs comes home from
 * chosen levels. Windows are either opened by their buttons or loaded and filled directly when
 * only their looks matter.
 */
#include "app/ServerSettings.h"
#include "core/CurrentApplicationSessionData.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "core/storage/Storage.h"
#include "economy/GameToWorldContext.h"
#include "events/missions/WorldMissionView.h"
#include "online/OnlineEnvironment.h"
#include "people/PlayerTutorialData.h"
#include "ui/popups/LegalLinks.h"
#include "ui/screen/LazyPrefab.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/screens/PagesOfHome.h"
#include "world/settings/ChooseProgressView.h"
#include "world/settings/RateUsView.h"
#include "world/settings/SaveProgressPopupView.h"
#include "world/settings/SettingsPopupView.h"
#include "world/settings/SignInStatusPopupView.h"

#include <chrono>
#include <memory>
#include <utility>
#include <vector>

namespace Vorsk::World
{

class Settings : public PagesOfHome
{
protected:
    using PagesOfHome::PagesOfHome;

    SettingsPopupView& Open()
    {
        Tap(*Get<HomeSettingsButtonView>().buttonView, 60);
        return Get<Engine::Object>().GetInTree<SettingsPopupView>();
    }

    // Reads the state that the player sees, not the one that is stored. A switch counts as on only
    // when its picture for on is fully opaque.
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
        // The reference is kept inside this block because the window belongs to the game before
        // the restart and must not be used after it.
        const SettingsPopupView& view = Open();
        EXPECT_EQ(ShownStates(view), (std::vector<bool>{true, true, true}));
        EXPECT_FALSE(view.settingsContainer[2]->Owner().IsActive()) << "nothing here can vibrate";
        view.settingsContainer[2]->Owner().SetActive(true); // as on a phone
        Game.Step(2);
        // Each switch is tapped once, which turns all three off, and then the second one once
        // more: off, on, off. Mixed values show that each setting is stored for itself.
        for (const auto& container : view.settingsContainer)
            Tap(*container->button);
        Tap(*view.settingsContainer[1]->button);
        EXPECT_EQ(ShownStates(view), (std::vector<bool>{false, true, false}));
    }
    Game.Restart();
    // Asks the services before home is opened, so the values must come from what was saved and not
    // from the window.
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
    // Opening again has to bring back the same window and not make a second one, so the addresses
    // are compared.
    EXPECT_EQ(&Open(), &view);
    EXPECT_TRUE(view.Owner().IsActive());
}

// Of a game that has a server and a support desk.
class AllSettings : protected WithServer, public Settings
{
protected:
    // WithServer is the first base, so the server exists before the game is given its settings.
    // The wait for the connection spares each test from doing so.
    AllSettings()
        : Settings(SettingsWithDesk(Server))
    {
        EXPECT_TRUE(Game.StepUntil([this] { return Game.Get<Online::IConnectionHandler>().IsConnected(); }));
    }

    // Static, because it is called for the arguments of a base that has not been built yet; the
    // server is handed in for the same reason.
    static RootSettings SettingsWithDesk(const Tests::GameServer& server)
    {
        RootSettings settings = SettingsFor(server);
        settings.Support.Domain = "help.our.game";
        return settings;
    }
    // Loads a window without the buttons that lead to it and waits until it is in the tree, so
    // that a test can fill it with its own data.
    template <class View>
    View& Load()
    {
        auto loading = Get<LazyPrefabLoader>().LoadAsync<View>();
        EXPECT_TRUE(Game.StepUntil([&] { return loading.IsDone(); }));
        return Get<Engine::Object>().GetInTree<View>();
    }
};

TEST_F(AllSettings, LookRight)
{
    Game.CalmHome();
    // The count is set before it is asked for and before the window opens, so that the badge is in
    // the picture.
    Game.SupportDesk.Unread = "2";
    Game.SupportDesk.RequestUnreadMessageCount();
    const SettingsPopupView& view = Open();
    view.settingsContainer[2]->Owner().SetActive(true); // as on a phone
    Game.Step(2);
    ExpectOnAllScreens("settings-all");
    Tap(*view.saveProgressButton, 60);
    Expect("save-progress");
    Tap(*Load<SaveProgressPopupView>().closeButton);

    auto& status = Load<SignInStatusPopupView>();
    status.ToggleSignedOut(Online::SignInSource::Google);
    const Engine::Task<> out = status.Show();
    Game.Step(60);
    Expect("signed-out");
    status.ToggleSignedIn();
    Game.Step(2);
    Expect("signed-in");
    Tap(*status.continueButton, 60);

    auto& choice = Load<ChooseProgressView>();
    // Taken from the game's clock, so the times of the two players stay the same distance apart in
    // every run: one was seen now, the other 3 * 86,400,000 ms ago, which is three days.
    const auto now = Game.Clock.UtcNow().UnixMilliseconds();
    choice.SetData({.userId = 1,
                    .level = 128,
                    .coins = 4200,
                    .lastSeen = now,
                    .name = "Amara",
                    .avatar = Online::PlayerAvatar{.headId = 5, .skinToneId = 3, .hairId = 12},
                    .pet = Online::PlayerPet{.name = "Miso", .type = Online::PetType::Cat}},
                   {.userId = 2,
                    .level = 64,
                    .coins = 12450,
                    .lastSeen = now - 3 * 86'400'000,
                    .name = "Noor",
                    .avatar = Online::PlayerAvatar{.headId = 1, .skinToneId = 2, .hairId = 4},
                    .pet = Online::PlayerPet{.name = "Biscuit", .type = Online::PetType::Dog}});
    const Engine::Task<std::int64_t> chosen = choice.Show();
    Game.Step(60);
    ExpectOnAllScreens("choose-progress");
    Tap(*choice.infoButton, 60);
    Expect("choose-progress-info");
}

TEST_F(AllSettings, LeadToTheSupportDesk)
{
    // Looks the button up anew on each call, since every restart and every load of home makes
    // another one.
    const auto hasBadge = [this] { return Get<HomeSettingsButtonView>()._notification->Owner().IsActive(); };
    // The check at the top of a round sees the count of the round before. The first one sees home
    // before any count is set, those after it see "none" and "0", and the badge for "3" is checked
    // after the loop.
    for (const char* count : {"none", "0", "3"})
    {
        EXPECT_FALSE(hasBadge()) << count;
        Game.SupportDesk.Unread = count;
        Game.Restart();
        ComeHome();
    }
    EXPECT_TRUE(hasBadge());
    const SettingsPopupView& view = Open();
    EXPECT_TRUE(view._supportNotification->IsActive());
    Tap(*view.supportButton);
    // The second tap shows the desk again but must not log in again: two showings, one login with
    // nothing but the user's id.
    Tap(*view.supportButton);
    EXPECT_FALSE(hasBadge());
    EXPECT_FALSE(view._supportNotification->IsActive());
    EXPECT_EQ(Game.SupportDesk.Shown.size(), 2u);
    const std::string user = std::to_string(Server.PlayerOf("Ann's phone"));
    EXPECT_EQ(Game.SupportDesk.Logins, (std::vector<Engine::ISupportDesk::Values>{{{"userId", user}}}))
        << "once, and nothing else";

    // Home is loaded again without a restart, although the desk's count is still set to "3".
    const Engine::Task<> toHome = Game.Root->Scenes().LoadWorldAsync(nullptr);
    ASSERT_TRUE(Game.StepUntil([&] { return toHome.IsDone(); }));
    Game.Step(2);
    EXPECT_FALSE(hasBadge()) << "they have been read";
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
    // Whoever comes home from this level is asked, or not.
    const RateUsView* ComeHomeAt(int level, bool hasWon = false)
    {
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(level);
        // Tells the world that the player comes from a level, and whether he has won it.
        const Engine::Task<> toHome = Game.Root->Scenes().LoadWorldAsync(std::make_shared<GameToWorldContext>(
            GameToWorldContext{.Empty = false, .CompletedLevel = hasWon}));
        EXPECT_TRUE(Game.StepUntil([&] { return toHome.IsDone(); }));
        // The request comes some time after home has been loaded, so null means that it has not
        // shown itself within 400 frames.
        Game.Step(400);
        return Game.Root->Stage().Root().FindInTree<RateUsView>(Engine::Inactive::Skip);
    }
};

TEST_F(RateUs, ComesAfterThreeWinsUntilThePlayerHasRated)
{
    // Takes the conditions apart: level 41 with two wins stays silent, and so does level 40 with
    // three. Only level 41 with three wins brings the request.
    Win(2);
    EXPECT_FALSE(ComeHomeAt(41)) << "two wins are too few";
    Win(1);
    EXPECT_FALSE(ComeHomeAt(40));
    const RateUsView* view = ComeHomeAt(41);
    ASSERT_TRUE(view);
    Game.CalmHome();
    Expect("rate");
    Tap(*view->closeButtonView);
    EXPECT_FALSE(ComeHomeAt(42)) << "so soon";

    // Closing the window only puts the request off. At level 42 it stays away at first and comes
    // back after three days.
    Game.Clock.Advance(std::chrono::days(3));
    view = ComeHomeAt(42);
    ASSERT_TRUE(view);
    Tap(*view->rateButtonView);
    EXPECT_EQ(Game.OpenedLinks, std::vector<std::string>{"market://details?id=our.game"});

    Game.Restart();
    ASSERT_TRUE(Game.Agree());
    Game.GivePet();
    // Three wins and 30 days are given again after the restart, so that neither too few wins nor
    // too short a wait can be what keeps the request away.
    Win(3);
    Game.Clock.Advance(std::chrono::days(30));
    EXPECT_FALSE(ComeHomeAt(43)) << "it has been rated";
}

TEST_F(RateUs, WaitsForAnotherVisitWhenSomethingNewExplainsItself)
{
    Win(3);
    // Only these two introductions are marked as seen, so the one for the missions is still to
    // come and takes the place of the request.
    Game.Get<IMutableStorage<PlayerTutorialData>>().Data() = {.hasSeenSocialGiftTutorial = true,
                                                              .hasSeenNeighbor1Tutorial = true};
    EXPECT_FALSE(ComeHomeAt(45, true));
    const auto isAsked = [this]
    { return Game.Root->Stage().Root().FindInTree<RateUsView>(Engine::Inactive::Skip) != nullptr; };
    // Another 1200 frames show that the request is not merely late: it stays away for as long as
    // the missions explain themselves.
    EXPECT_FALSE(Game.StepUntil(isAsked, 1200));
    const WorldMissionView& missions = Get<WorldMissionView>();
    ASSERT_TRUE(missions.missionInfoPopup->IsShown());
    Tap(*missions.missionInfoCloseButton);
    // The request was put off and not lost: once the explanation has been closed, the next visit
    // at the same level brings it.
    EXPECT_TRUE(ComeHomeAt(45));
}

} // namespace Vorsk::World

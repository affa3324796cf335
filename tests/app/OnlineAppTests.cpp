#include "app/NukeHandler.h"
#include "app/PlayerInLevel.h"
#include "app/ServerSettings.h"
#include "core/KeyValueStore.h"
#include "levels/start/PlayersStakes.h"
#include "online/DeviceIdProvider.h"
#include "online/ISignInService.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/popups/UpdateGamePopupView.h"

#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

using namespace std::string_literals;
using Tests::GameServer;

// The game, and a server that knows its player.
class OnlineApp : public testing::Test
{
protected:
    // The game waits for an answer for two seconds of its own time, which passes slowly here.
    bool WaitForAnswer(const std::function<bool()>& condition)
    {
        for (int wait = 0; wait < 20'000 && !condition(); ++wait)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Game.Root->Stage().Step(std::chrono::microseconds(100));
        }
        return condition();
    }

    GameServer Server{GameServer::Security::Tls};
    const GameServer::PlayerId Ann = Server.PlayerOf("Ann's phone");
    PlayedGame Game{SettingsFor(Server)};
};

TEST_F(OnlineApp, LeavesAVersionThatIsTooOldNoOtherWayThanToTheStore)
{
    Server.Write(GameServer::World, "/releaseInfo/minimum", R"({"major":1,"minor":1,"patch":0})");
    ASSERT_TRUE(Game.Agree());
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(5);
    Game.Restart();
    const auto popup = [this] { return Game.Root->Stage().Root().FindInTree<UpdateGamePopupView>(); };
    ASSERT_TRUE(WaitForAnswer([&] { return popup() != nullptr; }));
    Game.Step(60);
    EXPECT_EQ(Game.Root->Scenes().Name(), "Start");
    Game.Tap(*popup()->_updateButton);
    EXPECT_TRUE(Game.StepUntilIn("World"));
    EXPECT_EQ(Game.OpenedLinks, std::vector<std::string>{"market://details?id=our.game"});
}

TEST_F(OnlineApp, LetsThePlayerInWhileTheServerIsSilent)
{
    Server.Write(GameServer::World, "/releaseInfo/minimum", R"({"major":1,"minor":1,"patch":0})");
    ASSERT_TRUE(Game.Agree());
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(5);
    Server.Freeze();
    Game.Restart();
    EXPECT_TRUE(Game.StepUntil(
        [this] { return Game.IsHome() && !Game.Get<LoadingScreen>().Owner().IsActive(); }, 60 * 4));

    // The answer comes after all, but interrupts no level, nor the way there.
    const auto popup = [this] { return Game.Root->Stage().Root().FindInTree<UpdateGamePopupView>(); };
    const Engine::Task<> cover = Game.Get<LoadingScreen>().FadeInAsync(0.15f, 0.7f);
    Server.Thaw();
    Game.Step(60);
    EXPECT_EQ(popup(), nullptr);
    const Engine::Task<> toLevel = Game.Root->Scenes().LoadGameAsync(nullptr);
    ASSERT_TRUE(Game.StepUntilIn("Game"));
    Game.Step(60);
    EXPECT_EQ(popup(), nullptr);
    Game.GivePet();
    const Engine::Task<> toHome =
        Game.Root->Scenes().LoadWorldAsync(std::make_shared<GameToWorldContext>(GameToWorldContext{
            .Empty = false, .CompletedLevel = true, .GatheredCurrencies = {{Consumable::Coin, 40}}}));
    ASSERT_TRUE(Game.StepUntil([&] { return popup() != nullptr; }));
    Game.Step(60); // until it has come in
    Game.Tap(*popup()->_updateButton);
    Game.Step(2);
    EXPECT_TRUE(Game.HasQuit);
}

// It is made ready meanwhile.
TEST_F(OnlineApp, ShowsTheFirstLevelAsSoonAsItNoLongerWaitsForTheServer)
{
    Server.Freeze();
    ASSERT_TRUE(Game.Agree());
    EXPECT_TRUE(Game.StepUntil([this] { return !Game.Get<LoadingScreen>().Owner().IsActive(); }, 60 * 5 / 2));
    EXPECT_EQ(Game.Root->Scenes().Name(), "Game");
    Server.Thaw();
}

TEST_F(OnlineApp, KeepsNobodyWaitingAfterAWinWhileTheServerIsSilent)
{
    ASSERT_TRUE(Game.Agree() && Game.StepUntilIn("Game"));
    Game.GivePet();
    Game.Step(60);
    Server.Freeze();
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(62); // with friends and all events
    Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(
        std::make_shared<GameToWorldContext>(GameToWorldContext{.Empty = false, .CompletedLevel = true})));
    Game.Step(3); // until the old scene has gone
    EXPECT_TRUE(Game.StepUntil(
        [&] { return !Game.Home().Services.Get<WorldInputToggler>().IsAnythingLocked(); }, 60 * 9 / 2));
}

TEST_F(OnlineApp, StartsAnewOnceItsProgressIsWipedOut)
{
    Server.Write(Ann, "/progression/currentLevel", "5");
    ASSERT_TRUE(Game.Agree());
    auto& progression = Game.Get<ILevelProgressionManager>();
    ASSERT_TRUE(Game.StepUntil([&] { return progression.CurrentLevel() == 5; }));
    auto& preferences = Game.Get<Core::IKeyValueStore>();

    const auto nuke = [&]
    {
        const Engine::Task<> nuked = Game.Get<NukeHandler>().Nuke();
        EXPECT_FALSE(Game.Get<Online::IConnectionHandler>().AutoReconnect);
        EXPECT_TRUE(Game.StepUntil([&] { return nuked.IsDone(); }));
        EXPECT_TRUE(Game.Get<Online::IConnectionHandler>().AutoReconnect);
    };
    Server.Spoil("AdminService.ResetProgress", Tests::Fault::Refused("No"));
    nuke();
    EXPECT_EQ(progression.CurrentLevel(), 5);
    EXPECT_EQ(preferences.GetInt("UserHasConsented", 0), 1);

    nuke();
    EXPECT_EQ(progression.CurrentLevel(), 1);
    EXPECT_EQ(Server.Read(Ann, "/progression/currentLevel"), "1");
    EXPECT_EQ(preferences.GetInt("UserHasConsented", 0), 0);
    EXPECT_TRUE(Game.Get<Online::ISignInService>().IsSignedIn());
}

TEST_F(OnlineApp, TellsOfEveryCoinOnceThoughNobodyAnswers)
{
    ASSERT_TRUE(Game.Agree() && Game.StepUntilIn("Game"));
    const auto hasServer = [this](const char* coins)
    {
        for (int wait = 0; wait < 5'000 && Server.Read(Ann, "/wallet/items/4") != coins; ++wait)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Game.Clock.Advance(std::chrono::milliseconds(20));
            Game.Root->Stage().Step(std::chrono::milliseconds(20));
        }
        return Server.Read(Ann, "/wallet/items/4") == coins;
    };
    Server.Spoil("ConsumableService.Append", Tests::Fault::Lost());
    ASSERT_TRUE(hasServer("2000"));
    Game.Get<ICurrencyInventory>().Deposit(Consumable::Coin, 250, "shop");
    EXPECT_TRUE(hasServer("2250"));
}

TEST_F(OnlineApp, LeadsAPlayerWhoIsBackOnANewDeviceHome)
{
    Server.Write(Ann, "/progression/currentLevel", "40");
    Server.Write(Ann, "/profile",
                 R"({"id":1,"name":"Ann","avatar":{"headId":1},"pet":{"name":"Tom","type":100}})");
    Server.Freeze();
    Game.Restart();
    ASSERT_TRUE(Game.Agree());
    Server.Thaw();
    ASSERT_TRUE(WaitForAnswer([this] { return Game.Root->Scenes().Name() != "Start"; }));
    ASSERT_EQ(Game.Root->Scenes().Name(), "World");
    EXPECT_TRUE(Game.StepUntil([this] { return Game.Home().Play.IsLive() && Game.Home().Pet(); }));
}

// He has played on another device, and the answer comes late: also while he is about to play here.
TEST_F(OnlineApp, ShowsAtHomeWhatTheServerKnowsBetter)
{
    ASSERT_TRUE(Game.Agree() && Game.StepUntilIn("Game"));
    Game.GivePet();
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(5);
    ASSERT_TRUE(Game.StepUntil([this] { return Server.Read(Ann, "/wallet/items/4") == "2000"; }));
    Server.Freeze();
    Game.Restart();
    ASSERT_TRUE(Game.StepUntilIn("World"));
    Game.Step(60);
    const auto home = [this]
    {
        return std::pair(Game.Home().Play.mainText->Owner().Get<Engine::Text>().Content,
                         Game.Home().Coins.Owner().GetInTree<Engine::Text>().Content);
    };
    ASSERT_EQ(home(), std::pair("Level 5"s, "2 000"s));
    Game.Tap(Game.Home().Play);
    Game.Step(60);
    ASSERT_TRUE(Game.Get<PlayPopupView>().IsShown());

    Server.Write(Ann, "/progression/currentLevel", "21");
    Server.Write(Ann, "/wallet/items/4", "5000");
    Server.Thaw();
    EXPECT_TRUE(Game.StepUntil([&] { return home() == std::pair("Level 21"s, "5 000"s); }));
    EXPECT_FALSE(Game.Get<PlayPopupView>().IsShown()) << "for a level that he has won";
}

TEST_F(OnlineApp, LetsNobodyMakeAPetThatTheServerKnows)
{
    ASSERT_TRUE(Game.Agree() && Game.StepUntilIn("Game"));
    Server.Freeze();
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(8);
    Game.Restart();
    const auto maker = [this]
    { return Game.Root->Stage().Root().FindInTree<PetCreatorView>(Engine::Inactive::Skip); };
    ASSERT_TRUE(Game.StepUntil([&] { return maker() != nullptr; }));
    Game.Step(60);
    Game.Tap(*maker()->_catButton);
    Server.Write(Ann, "/profile", R"({"id":1,"pet":{"name":"Tom","type":200}})");
    Server.Thaw();
    EXPECT_TRUE(Game.StepUntil([&] { return !maker() && Game.Home().Play.IsLive() && Game.Home().Pet(); }));
}

// Two players share a phone.
class SharedPhone : WithServer, public PlayerInLevel
{
protected:
    SharedPhone()
        : PlayerInLevel(SettingsFor(Server))
    {
    }

    // Within a moment of the game's time.
    void SignInAs(const std::string& device)
    {
        const auto before = Game.Get<Online::ISignInService>().UserId();
        Game.Get<Online::DeviceIdProvider>().SetDeviceId(device);
        Game.Get<Online::ISignInService>().SignOut();
        const Engine::Task<> connecting = Game.Get<Online::IConnectionHandler>().Connect();
        for (int wait = 0; wait < 10000 && !connecting.IsDone(); ++wait)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Game.Root->Stage().Step({});
        }
        ASSERT_NE(Game.Get<Online::ISignInService>().UserId(), before);
    }
};

TEST_F(SharedPhone, ShowsEachPlayerHisOwnPet)
{
    const auto hasPet = [this] { return Game.Home().Pet() != nullptr; };
    ASSERT_TRUE(hasPet());
    SignInAs("Bob's phone");
    EXPECT_TRUE(Game.StepUntil([&] { return !hasPet(); }));
    SignInAs("Ann's phone");
    EXPECT_TRUE(Game.StepUntil(hasPet));
}

TEST_F(SharedPhone, GivesNothingBackForALevelThatTheOtherHasPlayed)
{
    const auto owned = [this]
    { return std::pair(Game.Get<LifeManager>().Life(), Owned(Consumable::PreGameBooster1)); };
    ComeHomeAt(35);
    Game.Get<LifeManager>().SetLife(3);
    Own(Consumable::PreGameBooster1, 1);
    OpenPlayPopup();
    Tap(*View<PlayPopupView>().boosterPanel->BoosterViews()[0]);
    Game.Tap(*View<PlayPopupView>().playButtonView);
    ASSERT_EQ(owned(), std::pair(2, 0));
    WaitUntilUncovered();
    SignInAs("Bob's phone");
    WaitForBoard();
    SignInAs("Ann's phone");
    Game.Restart();
    EXPECT_EQ(owned(), std::pair(2, 0));
}

TEST_F(SharedPhone, KeepsCountOfTheTriesOfWhoeverSignsInWhileALevelFailsToOpen)
{
    ComeHomeAt(35);
    OpenPlayPopup();
    Game.Tap(*View<PlayPopupView>().playButtonView);
    SignInAs("Bob's phone");
    auto& progression = Game.Get<ILevelProgressionManager>();
    progression.SetCurrentLevelAttempt(3);
    Game.Get<PlayersStakes>().Return();
    EXPECT_EQ(progression.CurrentLevelAttempt(), 3);
}

} // namespace Vorsk::Shared

#include "app/NukeHandler.h"
#include "app/PlayedGame.h"
#include "app/ServerSettings.h"
#include "core/KeyValueStore.h"
#include "online/ISignInService.h"
#include "ui/popups/UpdateGamePopupView.h"

#include <gtest/gtest.h>

namespace Vorsk::Shared
{

using Tests::GameServer;

// The game, and a server that knows its player.
class OnlineApp : public testing::Test
{
protected:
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
    ASSERT_TRUE(Game.StepUntil([&] { return popup() != nullptr; }));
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
    EXPECT_TRUE(Game.StepUntil([this] { return Game.Root->Scenes().Name() == "World"; }, 150));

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
    const Engine::Task<> toHome = Game.Root->Scenes().LoadWorldAsync(nullptr);
    EXPECT_TRUE(Game.StepUntil([&] { return popup() != nullptr; }));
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

} // namespace Vorsk::Shared

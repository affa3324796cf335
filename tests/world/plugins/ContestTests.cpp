#include "FirstMorning.h"
#include "OfferEvent.h"
#include "app/PlayerInLevel.h"
#include "app/ServerSettings.h"
#include "events/DuelEventManager.h"
#include "events/OnlineEventManager.h"
#include "events/races/AgilityRaceLeaderboardView.h"
#include "game/plugins/DuelViews.h"
#include "game/session/OutOfMovesView.h"
#include "game/session/WinScreenView.h"
#include "levels/start/IPlayPopupBottomAttachment.h"

#include <chrono>
#include <cstdint>
#include <string>

namespace Vorsk::World
{

using namespace Shared;
using namespace std::chrono_literals;
using Online::EventId;
using Online::PluginId;
using Tests::Fault;
using Tests::GameServer;

// It offers duels, and a race over five hurdles.
struct ServerWithContests : WithServer
{
    ServerWithContests()
    {
        const auto now = Engine::DateTime::FromUnixMilliseconds(Tests::FirstMorning);
        OfferEvent(Server, Ann, "duel", PluginId::DUEL, 0, now);
        OfferEvent(Server, Ann, "hurdles", PluginId::AGILITY_RACE, 5, now);
    }

    const GameServer::PlayerId Ann = Server.PlayerOf("Ann's phone");
};

// The first level that she plays in the race is her first duel, too.
class Contests : protected ServerWithContests, public PlayerInLevel
{
protected:
    static constexpr int DuelLevel = 62; // of 17 moves, without a lesson

    Contests()
        : PlayerInLevel(SettingsFor(Server))
    {
        Game.FramePause = 2ms;
        Server.Call(Ann, "WorldEventService.Join", R"({"id":"hurdles","type":2})");
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(DuelLevel);
        Game.Get<ILevelProgressionManager>().SetCurrentLevelAttempt(0);
        EXPECT_TRUE(Game.ComeHome());
        CloseOffers();
        EXPECT_TRUE(
            Game.StepUntil([this] { return !Game.Get<DuelEventManager>().NeedsToFetchMoreServerDuels(); }));
    }

    // --- What she sees

    bool IsAnnounced(EventId event)
    {
        const auto& popup = View<PlayPopupView>();
        return popup.IsShown() && popup.HasBottomAttachment(event) &&
               popup.BorrowBottomAttachment(event).GetTransform().IsActive();
    }
    bool IsInDuel() { return InLevel<Game::DuelMovesContainerView>().Owner().IsActive(); }

    // On the way out of the level.
    bool LeavingCostsTheRace()
    {
        const auto& bar = *InLevel<Game::GameScreenView>().bottomBarView;
        Tap(*bar.buttonView);
        Game.Step(60); // until it has come in
        return bar.RaceCost->IsActive();
    }

    // --- What she does

    // Of the race. It opens by itself when there is news.
    void CloseBoard()
    {
        const auto board = [this]
        { return Game.Root->Stage().Root().FindInTree<AgilityRaceLeaderboardView>(Engine::Inactive::Skip); };
        ASSERT_TRUE(Game.StepUntil([&] { return board() != nullptr; }));
        Game.Step(90); // until it has come in
        Tap(*board()->closeButton);
        EXPECT_TRUE(Game.StepUntil([&] { return !board(); }));
        Game.Step(30); // until home is free to touch
    }
    void BeginDuel()
    {
        OpenPlayPopup();
        ASSERT_TRUE(IsAnnounced(EventId::Duel));
        ASSERT_FALSE(IsAnnounced(EventId::AgilityRace));
        Play();
        ASSERT_TRUE(IsInDuel());
    }
    void Play()
    {
        Tap(*View<PlayPopupView>().playButtonView);
        ASSERT_TRUE(Game.StepUntil([this] { return Scene() && Board().IsActive(); }));
        WaitForBoard();
    }
    // She is as far as her opponent at his end, and the level isn't won.
    void LoseDuel()
    {
        Board().Simulation().Moves().SetAmount(Game.Get<DuelEventManager>().GetDuelData()->Moves + 1);
        Move();
        ASSERT_TRUE(Game.StepUntil([this] { return !IsInDuel(); }));
        WaitForBoard();
    }
    void RunOutOfMoves()
    {
        Board().Simulation().Moves().SetAmount(1);
        Move();
        ASSERT_TRUE(WaitForView<Game::OutOfMovesView>());
    }
    void GiveUp()
    {
        const auto& offer = InLevel<Game::OutOfMovesView>();
        for (int taps = 0; taps < 3 && !Game.IsHome() && offer.Owner().Get<Shared::Popup>().IsShown(); ++taps)
            Tap(*offer.EndButton);
    }
    void WinLevel()
    {
        ReachGoals();
        ASSERT_TRUE(WaitForView<Game::WinScreenView>());
    }
    void GoHome()
    {
        Tap(*InLevel<Game::WinScreenView>().playButton);
        ASSERT_TRUE(Game.StepUntilHome());
    }

    // --- What has come of it

    int WonDuels() { return Game.Get<WorldEventManager>().FindParticipation(EventId::Duel)->NumCollected; }
    // On the phone and on the server.
    void ExpectInRace(int score)
    {
        const auto race = Game.Get<OnlineEventManager>().Status(EventId::AgilityRace);
        ASSERT_TRUE(race);
        EXPECT_EQ(race->endedAt, 0);
        EXPECT_EQ(GetUserIdScore(*race, Ann), score);
        EXPECT_TRUE(Game.StepUntil([&] { return OnServer("score") == std::to_string(score); }, 600));
        EXPECT_EQ(OnServer("active"), "true");
    }
    // She reads so at home.
    void ExpectOutOfRace()
    {
        EXPECT_TRUE(Game.StepUntil([this] { return OnServer("active") == "false"; }, 600));
        EXPECT_FALSE(Game.Get<OnlineEventManager>().IsRunning(EventId::AgilityRace));
        CloseBoard();
    }
    std::string OnServer(const std::string& field)
    {
        return Server.Read(GameServer::World, "/events/hurdles/items/0/" + field);
    }
    // The same level again.
    void ExpectNoSecondDuel()
    {
        EXPECT_FALSE(Game.Get<DuelEventManager>().GetDuelData());
        OpenPlayPopup();
        EXPECT_FALSE(IsAnnounced(EventId::Duel));
        Play();
        EXPECT_FALSE(IsInDuel());
    }
};

TEST_F(Contests, AreBothWonWithOneLevel)
{
    BeginDuel();
    WinLevel();
    EXPECT_TRUE(Won().WonDuel);
    GoHome();
    EXPECT_EQ(WonDuels(), 1);
    ExpectInRace(1);
}

TEST_F(Contests, AreBothWonOnceByWhoClosesTheGameThen)
{
    BeginDuel();
    WinLevel();
    Game.Kill();
    ASSERT_TRUE(Game.StepUntilHome());
    EXPECT_EQ(WonDuels(), 1);
    ExpectInRace(1);
    Game.Kill();
    ASSERT_TRUE(Game.StepUntilHome());
    EXPECT_EQ(WonDuels(), 1);
    ExpectInRace(1);
}

// Who enjoys the end of a level must not be overtaken meanwhile.
TEST_F(Contests, EndTheRaceWithItsLastLevelBeforeThePlayerIsHome)
{
    auto& events = Game.Get<OnlineEventManager>();
    const Engine::Task<bool> hurdles = events.Progress(EventId::AgilityRace, 4);
    OpenPlayPopup();
    Play();
    WinLevel();
    EXPECT_TRUE(Game.StepUntil([&] { return events.Status(EventId::AgilityRace)->didWin; }, 600));
    GoHome();
    EXPECT_EQ(OnServer("score"), "5");
}

TEST_F(Contests, AreLostOneAfterTheOther)
{
    Own(Consumable::SocialBooster1, 0);
    Game.Get<ILevelProgressionManager>().SetLevelStreak(3);
    BeginDuel();
    LoseDuel();
    ExpectInRace(0);
    RunOutOfMoves();
    const auto& offer = InLevel<Game::OutOfMovesView>();
    Tap(*offer.EndButton);
    EXPECT_EQ(offer.showingText->Content, "You will lose your win streak and your place in the race.");
    EXPECT_TRUE(offer.raceActive->IsActive());
    GiveUp();
    ASSERT_TRUE(Game.StepUntilIn("World"));
    ExpectOutOfRace();
    EXPECT_EQ(WonDuels(), 0);
}

TEST_F(Contests, AreLostByWhoLeavesTheLevel)
{
    BeginDuel();
    EXPECT_TRUE(LeavingCostsTheRace());
    Tap(*InLevel<Game::GameScreenView>().bottomBarView->exitButton);
    ASSERT_TRUE(Game.StepUntilIn("World"));
    ExpectOutOfRace();
    EXPECT_EQ(WonDuels(), 0);
    ExpectNoSecondDuel();
    EXPECT_FALSE(LeavingCostsTheRace());
}

TEST_F(Contests, AreLostByWhoClosesTheGame)
{
    BeginDuel();
    Game.Step(10); // until all is saved
    Game.Kill();
    ASSERT_TRUE(Game.StepUntilIn("World"));
    ExpectOutOfRace();
    EXPECT_EQ(WonDuels(), 0);
    ExpectNoSecondDuel();
}

TEST_F(Contests, LeaveTheRaceToWhoBuysMovesAfterTheDuel)
{
    Own(Consumable::Coin, 5000);
    BeginDuel();
    LoseDuel();
    RunOutOfMoves();
    Tap(*InLevel<Game::OutOfMovesView>().buyButton);
    WaitForBoard();
    WinLevel();
    EXPECT_FALSE(Won().WonDuel);
    GoHome();
    EXPECT_EQ(WonDuels(), 0);
    ExpectInRace(1);
}

TEST_F(Contests, LeaveTheRaceToWhoSavesItWithABooster)
{
    BeginDuel();
    WinLevel();
    GoHome(); // nobody saves a race that has just begun
    Own(Consumable::SocialBooster1, 1);
    OpenPlayPopup();
    Play();
    if (IsInDuel())
        LoseDuel();
    RunOutOfMoves();
    GiveUp();
    ASSERT_TRUE(Game.StepUntil([this] { return View<PlayPopupView>().IsShown(); }));
    Game.Step(60); // until it has come in
    EXPECT_EQ(Owned(Consumable::SocialBooster1), 0);
    EXPECT_FALSE(IsAnnounced(EventId::Duel));
    EXPECT_TRUE(IsAnnounced(EventId::AgilityRace));
    Play();
    EXPECT_FALSE(IsInDuel());
    WinLevel();
    GoHome();
    EXPECT_EQ(WonDuels(), 1);
    ExpectInRace(2);
}

TEST_F(Contests, GoOnWithADuelThatTheServerProlongs)
{
    BeginDuel();
    WinLevel();
    GoHome();
    ASSERT_EQ(WonDuels(), 1);
    for (const bool isOnline : {false, true})
    {
        Game.Clock.Advance(49h);
        Server.SetTime(Game.Clock.UtcNow().UnixMilliseconds());
        if (!isOnline)
        {
            Server.Stop();
            ASSERT_TRUE(Game.ComeHome());
            Server.Start();
            ASSERT_TRUE(Game.StepUntil([this] { return Server.IsOnline(Ann); }));
        }
        Server.Write(GameServer::World, "/offers/duel/endTime",
                     std::to_string((Game.Clock.UtcNow() + 24h).UnixMilliseconds()));
        ASSERT_TRUE(Game.ComeHome());
        EXPECT_EQ(WonDuels(), 1);
    }
    Game.Clock.Advance(25h);
    Server.SetTime(Game.Clock.UtcNow().UnixMilliseconds());
    ASSERT_TRUE(Game.ComeHome());
    EXPECT_FALSE(Game.Get<WorldEventManager>().IsParticipating(EventId::Duel));
}

// Ann's opponent is Cleo, whom her game doesn't know yet.
class DuelWithCleo : public Contests
{
protected:
    DuelWithCleo()
    {
        const GameServer::PlayerId cleo = Server.PlayerOf("Cleo's phone");
        Server.Write(cleo, "/profile",
                     R"({"id":)" + std::to_string(cleo) +
                         R"(,"name":"Cleo","avatar":{"headId":5},"pet":{"name":"Rex","type":200}})");
        Game.Get<IMutableStorage<DuelEventManager::Duels>>().Data() = {
            {.userId = cleo, .numberOfMoves = 5, .level = DuelLevel}};
    }

    void PressPlay()
    {
        Tap(Game.Home().Play);
        Tap(Game.Home().Play); // in a hurry
        ASSERT_TRUE(Game.StepUntil([this] { return View<PlayPopupView>().IsShown(); }, 180));
        Game.Step(45); // until it has come in
    }
};

TEST_F(DuelWithCleo, IsAnnouncedAsSoonAsTheServerAnswers)
{
    Server.Freeze();
    PressPlay();
    EXPECT_FALSE(IsAnnounced(EventId::Duel));
    EXPECT_TRUE(IsAnnounced(EventId::AgilityRace));
    Server.Thaw();
    EXPECT_TRUE(Game.StepUntil([this] { return IsAnnounced(EventId::Duel); }, 300));
    EXPECT_FALSE(IsAnnounced(EventId::AgilityRace));
    Play();
    EXPECT_TRUE(IsInDuel());
    WinLevel();
    GoHome();
    EXPECT_EQ(WonDuels(), 1);
    ExpectInRace(1);
}

TEST_F(DuelWithCleo, IsForAnotherTimeWhenTheServerNeverAnswers)
{
    Server.Spoil("UserProfileService.LoadUserProfile", Fault::Lost());
    PressPlay();
    Game.Step(360); // longer than anybody waits for an answer
    EXPECT_FALSE(IsAnnounced(EventId::Duel));
    Tap(*View<PlayPopupView>().closeButton);
    OpenPlayPopup();
    EXPECT_TRUE(IsAnnounced(EventId::Duel));
}

TEST_F(DuelWithCleo, IsNotFoughtByWhoPlaysBeforeTheServerAnswers)
{
    Server.Spoil("UserProfileService.LoadUserProfile", Fault::Lost());
    PressPlay();
    Play();
    EXPECT_FALSE(IsInDuel());
    WinLevel();
    EXPECT_FALSE(Won().WonDuel);
    GoHome();
    EXPECT_EQ(WonDuels(), 0);
    ExpectInRace(1);
}

TEST_F(DuelWithCleo, WaitsForWhoHasClosedThePopup)
{
    Server.Freeze();
    PressPlay();
    Tap(*View<PlayPopupView>().closeButton);
    Server.Thaw();
    ASSERT_TRUE(
        Game.StepUntil([this] { return Game.Get<DuelEventManager>().GetDuelData().has_value(); }, 300));
    Game.Step(60);
    EXPECT_FALSE(View<PlayPopupView>().Owner().IsActive());
    OpenPlayPopup();
    EXPECT_TRUE(IsAnnounced(EventId::Duel));
    Play();
    EXPECT_TRUE(IsInDuel());
}

} // namespace Vorsk::World

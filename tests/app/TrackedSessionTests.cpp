/*
 * Plays levels against two local servers and checks which events arrive at the collecting one,
 * with what fields and in which order. The settings are derived from the running servers, so these
 * must exist before the game does. A test plays through the player's own taps, then moves the game
 * clock on in seconds until the events have been sent, and compares them as lines of text. Values
 * that differ from run to run are either read from the game while it still holds them or masked.
 */
#include "analytics/client/RawEvent.h"
#include "app/PlayerInLevel.h"
#include "app/ServerSettings.h"
#include "engine/base/Json.h"
#include "game/views/LoadedLevelContainer.h"
#include "scenes/loading/LoadingScreen.h"
#include "tests/backend/IngestionServer.h"

#include <gmock/gmock.h>

#include <chrono>
#include <set>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

struct WithServers
{
    RootSettings Settings()
    {
        RootSettings settings = SettingsFor(Backend);
        settings.Online.IngestionHost = Ingestion.Url().substr(std::string("https://").size());
        settings.Online.IngestionToken = "token";
        // Appended, not assigned, so that whatever SettingsFor put there for the backend stays.
        settings.Network.TrustedCertificates += Ingestion.Certificate();
        return settings;
    }

    Tests::GameServer Backend{Tests::GameServer::Security::Tls}; // knows who plays
    Tests::IngestionServer Ingestion{true};
};

// What the game tells of a level reaches the server that collects it.
class TrackedSession : WithServers, public PlayerInLevel
{
protected:
    // Bases are built in the order they are listed, so WithServers has to stay before
    // PlayerInLevel: Settings() reads both servers. In reverse order they also outlive the game.
    TrackedSession()
        : PlayerInLevel(Settings())
    {
    }

    // All fields in their order; "#" for what nobody can foretell.
    static std::string Describe(const Dorvik::Client::RawEvent& event)
    {
        static const std::set<std::string> measured{"loadTime", "p50", "p90", "p95", "p99", "p999", "p9999"};
        std::string text = std::to_string(event.id);
        // A measured value is masked only while it is zero or more. loadTime=-1 would stay in the
        // text and fail the comparison. A measured field that holds no int64 makes std::get throw.
        for (const auto& [name, value] : event.arg)
            text +=
                " " + name + "=" +
                (measured.contains(name) && std::get<std::int64_t>(value) >= 0 ? "#" : Engine::ToJson(value));
        return text;
    }

    // Of levels, lives and goods, once there are so many.
    std::vector<std::string> WaitForEvents(std::int64_t round, std::size_t count)
    {
        // Other ids are left out, so the exact list in the test doesn't depend on unrelated
        // events.
        const std::set<std::int64_t> told{11, 19, 27, 48, 52, 56};
        std::vector<std::string> events;
        // Each pass reads all events from the start again, hence the clear. After 2000 passes the
        // list comes back short, so the caller has to check its size; it may also be longer than
        // count.
        for (int wait = 0; wait < 2000 && events.size() < count; ++wait)
        {
            Game.Clock.Advance(std::chrono::seconds(1)); // a batch that isn't full waits for half a minute
            Game.Step();
            events.clear();
            bool hasBegun = false;
            for (const std::string& text : Ingestion.Events())
            {
                const auto event = Engine::FromJson<Dorvik::Client::RawEvent>(text);
                // Once set it stays set: a later event counts even if its own time is before the
                // round. This compares the round's id with creation times, so both must be on the
                // same scale.
                hasBegun |= event.created >= round;
                const bool isOwn = text.find("\"test\"") != std::string::npos; // what was given to the player
                if (hasBegun && !isOwn && told.contains(event.id))
                    events.push_back(Describe(event));
            }
        }
        return events;
    }
    bool WaitFor(const std::string& name)
    {
        // Searches the raw text of all events, whatever their id or round, so the name has to be
        // distinctive enough not to turn up elsewhere.
        return Game.StepUntil(
            [&]
            {
                Game.Clock.Advance(std::chrono::seconds(1)); // as above
                return std::ranges::any_of(Ingestion.Events(), [&](const std::string& event)
                                           { return event.find(name) != std::string::npos; });
            });
    }
};

TEST_F(TrackedSession, ReachesTheServerInOrder)
{
    constexpr int level = 25;
    ComeHomeAt(level);
    // These amounts determine the inventoryAfter values below: 1 - 1 = 0 pre-game boosters, 2 - 1
    // = 1 hammer, and 1000 - 900 = 100 coins once the extra moves are bought.
    Own(Consumable::PreGameBooster2, 1);
    Own(Consumable::InGameBooster1, 2);
    Own(Consumable::Coin, 1000);
    OpenPlayPopup();
    Tap(*View<PlayPopupView>().boosterPanel->BoosterViews()[1]);
    Tap(*View<PlayPopupView>().playButtonView);
    WaitForBoard();
    // Round and seed are noted during play, as the expected lines need them after the level has
    // been left.
    const std::string round = std::to_string(Game.Get<PlayPopupController>().Context().GameRoundId);
    const std::string seed = std::to_string(Board().Seed());

    Tap(*InLevel<Game::GameScreenView>().bottomBarView->boosters[0]->button);
    Game.Step(30);
    Game.TouchBoard({{3, 3}});
    WaitForBoard();
    // With a single move left, the next Move() uses it up and brings the offer of more moves,
    // whose purchase gives continues=1.
    Board().Simulation().Moves().SetAmount(1);
    Move();
    ASSERT_TRUE(WaitForView<Game::OutOfMovesView>());
    Tap(*InLevel<Game::OutOfMovesView>().buyButton);
    WaitForBoard();
    // Sets the count that the end of the level has to report as movesLeft=3, however many moves
    // were bought.
    Board().Simulation().Moves().SetAmount(3);
    ReachGoals();
    ASSERT_TRUE(WaitForView<Game::WinScreenView>());

    // Has to be read before the tap on playButton, since the container belongs to the level's
    // scene. The quotes are added because Describe writes strings as JSON.
    const std::string guid =
        "\"" + Scene()->Game().Services().Get<Game::LoadedLevelContainer>().LevelData().LevelGuid.value() +
        "\"";
    const std::string number = " progressContext=0 levelNumber=25";
    const auto goods =
        [](const std::string& item, const char* way, const std::string& placement, int amount, int after)
    {
        return "48 item=\"" + item + "\" itemType=\"\" transactionType=\"" + way +
               "\" levelId=25 progressContext=0 placement=\"" + placement +
               "\" amount=" + std::to_string(amount) + " duration=0 inventoryAfter=" + std::to_string(after);
    };
    Tap(*InLevel<Game::WinScreenView>().playButton);
    ASSERT_TRUE(Game.StepUntilIn("World"));
    std::vector<std::string> events = WaitForEvents(std::stoll(round), 10);
    ASSERT_GE(events.size(), 10u);
    // The last event must agree with what the player owns now. This ties the reported coins to the
    // real balance without fixing the size of the reward.
    EXPECT_THAT(events.back(),
                testing::EndsWith("inventoryAfter=" + std::to_string(Owned(Consumable::Coin))));
    events.resize(9); // then come the coins
    EXPECT_THAT(events, testing::ElementsAre("11 newAmount=4 amount=-1 reason=\"level_start\"",
                                             goods("Bomb", "sink", "consume_pregamebooster", 1, 0),
                                             "19 levelRoundId=" + round + " levelId=" + guid +
                                                 " levelVersion=1" + number + " levelType=0 levelSeed=" +
                                                 seed + " levelStreak=0 preGameBoosters=2 loadTime=#",
                                             "56 levelRoundId=" + round + number +
                                                 " multiplier=0 petsHome=1 goldenHartActive=0 isPetLured=0",
                                             goods("Magic Hammer", "sink", "consume_ingamebooster", 1, 1),
                                             goods("Coin", "sink", "buy_extramoves", 900, 100),
                                             "27 levelRoundId=" + round + " levelId=" + guid + number +
                                                 " levelEndReason=0 movesLeft=3 continues=1",
                                             "52 levelRoundId=" + round + " levelId=" + guid +
                                                 " levelVersion=1 p50=# p90=# p95=# p99=# p999=# p9999=#",
                                             "11 newAmount=5 amount=1 reason=\"level_cleared\""));
}

TEST_F(TrackedSession, TellsWhoHasUsedTheWandInItsLesson)
{
    OpenLevel(37);
    const Game::GameScreenView& hud = InLevel<Game::GameScreenView>();
    Tap(*hud.bottomBarView->boosters[3]->button);
    Game.Step(60);
    Tap(*hud.boosterActiveView->shuffle);
    EXPECT_TRUE(WaitFor("InGameBooster4TutorialBoosterUsed"));
}

// The player may take an hour to agree to the terms.
TEST(TrackedStart, EndsWhenTheFirstSceneIsSeen)
{
    // Declared before the game, so the servers are destroyed after it.
    WithServers servers;
    PlayedGame game(servers.Settings());
    ASSERT_TRUE(game.StepUntil([&] { return game.Consent() != nullptr; }));
    game.Clock.Advance(std::chrono::hours(1));
    ASSERT_TRUE(game.Agree());
    // Taken after the hour has passed and the terms are accepted, so the measured span holds
    // nothing but loading.
    const auto agreed = game.Clock.Monotonic();
    // The loading screen is looked up while it is still there; its owner turning inactive marks
    // the moment the first scene can be seen.
    const Engine::Object& cover = game.Get<LoadingScreen>().Owner();
    ASSERT_TRUE(game.StepUntilIn("Game") && game.StepUntil([&] { return !cover.IsActive(); }));
    const std::chrono::duration<double, std::milli> loading = game.Clock.Monotonic() - agreed;

    // Zero stands for "not yet reported", so an event with loadTime 0 would keep the test waiting.
    std::int64_t reported = 0;
    const auto isReported = [&]
    {
        game.Clock.Advance(std::chrono::seconds(1)); // as above
        for (const std::string& text : servers.Ingestion.Events())
            if (const auto event = Engine::FromJson<Dorvik::Client::RawEvent>(text); event.id == 36)
                reported = std::get<std::int64_t>(event.arg.at("loadTime"));
        return reported != 0;
    };
    ASSERT_TRUE(game.StepUntil(isReported));
    EXPECT_GE(static_cast<double>(reported), loading.count() - 20); // a frame may lie between
    // An hour in milliseconds: had the wait for consent been counted, the value would be at least
    // this.
    EXPECT_LT(reported, 3'600'000);
}

} // namespace Vorsk::Shared

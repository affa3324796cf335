/*
 * Calls the server through a client again and again while the server stops and comes back, and
 * checks that each call ends with its own answer or one of two known errors. CallAsync adds each
 * result to shared counters. The test's waits read them to limit how many calls are under way, and
 * the verdict rests on them.
 */
#include "LongRun.h"
#include "online/OnlineGame.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

namespace Vorsk::Shared::Online
{

namespace
{

using namespace std::chrono_literals;

struct Outcomes
{
    int Answered = 0;
    int Confused = 0; // answered with what belongs to another call
    std::map<std::string, int> Errors = {};
    int Ended = 0;
};

// Ended goes up before the result is looked at, so it counts failures too, and started - Ended is
// the number of calls under way. An answer without a profile also counts as confused. The task
// holds outcomes by reference, so they must outlive it.
Engine::Task<> CallAsync(IRPCHandler& rpc, std::int64_t player, Outcomes& outcomes)
{
    const Result<UserProfile> profile = co_await rpc.UserProfileService.LoadUserProfile({player});
    ++outcomes.Ended;
    if (profile.HasError())
        ++outcomes.Errors[profile.ErrorMessage];
    else if (profile.Value && profile.Value->id == player)
        ++outcomes.Answered;
    else
        ++outcomes.Confused;
}

// SWITCHER_LONG_TESTS=1 online_tests --gtest_filter='Endurance.*' runs all of it.
TEST(Endurance, EveryCallEndsWhileTheServerDiesAndComesBack)
{
    const int restarts = IsLongRun ? 100 : 5;
    constexpr int callsPerRestart = 100;

    Tests::GameServer server;
    OnlineGame game{server};
    game.Speed = 10;
    ASSERT_TRUE(game.PlayUntilConnected());
    std::vector<std::int64_t> players;
    for (int index = 0; index < callsPerRestart; ++index)
        players.push_back(server.PlayerOf("phone " + std::to_string(index)));

    std::mt19937 random(1);
    Outcomes outcomes;
    Engine::TaskScope calls;
    int started = 0;
    const auto call = [&]
    {
        calls.Start(
            CallAsync(game.Rpc(), players[static_cast<std::size_t>(started++) % players.size()], outcomes));
    };

    for (int restart = 0; restart < restarts; ++restart)
    {
        // The server dies with up to ten calls under way, when the connection has held for a while. One more
        // runs into the void, and another finds no connection.
        const auto connected = game.Clock.Monotonic();
        ASSERT_TRUE(game.PlayUntil([&] { return game.Clock.Monotonic() - connected >= 10s; }));
        // Two calls of each hundred are kept back for the outage: the first round stops here at
        // 98, and calls 99 and 100 follow after Stop.
        const int end = (restart + 1) * callsPerRestart - 2;
        while (started < end)
        {
            const unsigned underWay = random() % 10;
            ASSERT_TRUE(game.PlayUntil([&] { return started - outcomes.Ended <= int(underWay); }));
            call();
        }
        server.Stop();
        const auto stopped = game.Clock.Monotonic();
        call();

        // Every other time it is away for so long that the first new attempt fails.
        const bool isLongGone = restart % 2 == 1;
        const auto absence = isLongGone ? 4s : 0s;
        ASSERT_TRUE(game.PlayUntil([&] { return game.Clock.Monotonic() - stopped >= absence; }));
        server.Start();
        // The client must notice the loss first. Otherwise the next call could still use the dead
        // connection, and PlayUntilConnected could return at once because of it.
        ASSERT_TRUE(game.PlayUntil([&] { return !game.Get<IConnectionHandler>().IsConnected(); }));
        call();
        ASSERT_TRUE(game.PlayUntilConnected());
        const auto away = std::chrono::duration<double>(game.Clock.Monotonic() - stopped).count();
        EXPECT_GE(away, isLongGone ? 6 : 2);
        EXPECT_LT(away, isLongGone ? 14 : 6) << "the first attempt that can succeed does";
    }

    EXPECT_TRUE(game.PlayUntil([&] { return outcomes.Ended == restarts * callsPerRestart; }));
    EXPECT_EQ(outcomes.Confused, 0);
    // At most ten calls under way and the two kept back meet the outage, so 88 of 100 should be
    // answered. In the short run of 500 more than 400 must be.
    EXPECT_GT(outcomes.Answered, restarts * callsPerRestart * 8 / 10);
    for (const auto& [error, count] : outcomes.Errors)
    {
        EXPECT_TRUE(error == "Websocket Timeout" || error == "Websocket not connected") << error;
        std::printf("%d x %s\n", count, error.c_str());
    }
    std::printf("%d answered\n", outcomes.Answered);
}

} // namespace
} // namespace Vorsk::Shared::Online

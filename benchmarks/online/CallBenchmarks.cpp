/*
 * Measures calls to a game server over a websocket, and what an open connection costs when idle.
 * Client holds the server and everything on the player's side. Its PlayFrame does by hand what a
 * frame has to do: deliver results, dispatch messages and move the clock on. Answers reach the
 * waiting flows only while frames are played, so every wait here plays them.
 */
#include "engine/base/FrameClock.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Worker.h"
#include "engine/net/Network.h"
#include "engine/net/Websocket.h"
#include "online/IRPCHandler.h"
#include "online/WebsocketRequestHandler.h"
#include "tests/backend/GameServer.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdint>
#include <ctime>
#include <thread>

// For one core, the server's work included: taskset -c 0 online_benchmarks
namespace Vorsk::Shared::Online
{

namespace
{

using namespace std::chrono_literals;

struct Client
{
    Client()
    {
        // The headers go out with the request that opens the connection, so they are set before
        // Connect.
        Socket.SetHeaders({{"Authorization", "Bearer " + Server.TokenOf(Server.PlayerOf("phone"))}});
        Socket.Connect();
        // The constructor returns only once the socket is open, so a benchmark can call at once.
        Tests::PlayUntil([this] { PlayFrame(); },
                         [this] { return Socket.State() == Engine::WebsocketState::Open; });
    }

    void PlayFrame()
    {
        Results.Deliver();
        Socket.DispatchMessages();
        Clock.Step(1us); // about what a frame takes here, or calls would be late
    }

    // The order counts: members are built from top to bottom, and later ones take references to
    // earlier ones. They are destroyed the other way round.
    Tests::GameServer Server;
    Engine::Worker Results;
    Engine::Network Network{Results};
    Engine::Websocket Socket{Network, Server.StreamUrl()};
    Engine::FrameClock Clock;
    NotificationHandlerRegistry Notifications;
    WebsocketRequestHandler Requests{Socket, Notifications, Clock};
    IRPCHandler Rpc{Requests, Notifications};
    int Answered = 0;
};

Engine::Task<> CallAsync(Client& client)
{
    const Result<LevelProgression> result = co_await client.Rpc.LevelProgressionService.Load({});
    // Adds 1 for an answer with a value and 0 for one without. Calls goes on playing frames until
    // every call of the round has added its 1.
    client.Answered += result.Value.has_value();
}

void Calls(benchmark::State& state)
{
    Client client;
    // Declared after the client, so it is destroyed before the client that its flows refer to.
    Engine::TaskScope calls;
    const int underWay = static_cast<int>(state.range(0));
    for (auto _ : state)
    {
        client.Answered = 0;
        for (int call = 0; call < underWay; ++call)
            calls.Start(CallAsync(client));
        while (client.Answered < underWay)
        {
            client.PlayFrame();
            // Gives way to the threads that do the network's and the server's work, which matters
            // when all share one core.
            std::this_thread::yield();
        }
    }
    // Counts calls, not rounds: 10 rounds of 32 are 320.
    state.SetItemsProcessed(state.iterations() * underWay);
}
BENCHMARK(Calls)->Arg(1)->Arg(32)->Arg(256)->UseRealTime()->MeasureProcessCPUTime();

// The share of a core that a connection takes on which nothing happens, at 60 frames a second.
void IdleConnection(benchmark::State& state)
{
    Client client;
    for (auto _ : state)
    {
        // This clock counts the processor time of the whole process. Sixty sleeps of 16,667 µs
        // last about a second, so 0.02 s of work reads as 0.02 of a core. The last round's value
        // stays.
        const std::clock_t start = std::clock();
        for (int frame = 0; frame < 60; ++frame)
        {
            client.PlayFrame();
            std::this_thread::sleep_for(16667us);
        }
        state.counters["core"] = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    }
}
BENCHMARK(IdleConnection)->Iterations(3)->UseRealTime()->Unit(benchmark::kSecond);

} // namespace
} // namespace Vorsk::Shared::Online

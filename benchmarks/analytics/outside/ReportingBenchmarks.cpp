/*
 * Measures what one analytics event costs the thread that reports it. A batch is reported in one
 * go, then the tracking is ticked until a listener has heard of every event, and only the
 * reporting and the ticks are timed.
 */
#include "analytics/TrackedGame.h"
#include "analytics/events/PlayerLifecycle.h"
#include "analytics/events/Shared.h"
#include "analytics/outside/AppAnalyticsEventSender.h"
#include "analytics/outside/AttributionEventSender.h"
#include "analytics/outside/LoggedSdks.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

namespace Vorsk::Shared
{

namespace
{

// What an event costs the frames of the game: to report it, and to tell the senders once it is journaled.
// That must stay below 5 microseconds.
void ReportAnEvent(benchmark::State& state)
{
    using Clock = std::chrono::steady_clock;
    // One report is too short to time well alone, so the cost is the mean over a batch.
    constexpr int count = 100;

    Tests::TrackedGame game;
    game.SignIn.SignInAs(7);
    Dorvik::Events::Shared events(*game.Tracking);
    Dorvik::Events::PlayerLifecycle lifecycle(*game.Tracking);
    Tests::ScriptedBackend backend;
    LoggedAttributionSdk attribution;
    LoggedAppAnalyticsSdk appAnalytics;
    // Neither sender is called below: they are here so that the tracking has them to tell.
    const AttributionEventSender attributionSender(attribution, game.Settings, lifecycle, *game.Tracking,
                                                   game.SignIn, backend);
    const AppAnalyticsEventSender appAnalyticsSender(appAnalytics, *game.Tracking);
    int told = 0;
    const auto listening = game.Tracking->Add([&](const Dorvik::Client::RawEvent&) { ++told; });

    for (auto _ : state)
    {
        told = 0;
        Clock::time_point start = Clock::now();
        for (int i = 0; i < count; ++i)
            events.ItemTransaction3("PreGameBooster1", "Booster", "sink", 124, 0, "play_popup", 1, 0, 17);
        Clock::duration spent = Clock::now() - start;
        // The sleep, about a frame long, stays outside the measured time, and only the tick is
        // added.
        while (told < count)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
            start = Clock::now();
            game.Tracking->Tick();
            spent += Clock::now() - start;
        }
        // If a batch took 300 microseconds in all, this reports 3 for an event.
        state.SetIterationTime(std::chrono::duration<double>(spent).count() / count);
    }
}
// Manual time makes the library use the value set above; otherwise the sleeps would count too.
BENCHMARK(ReportAnEvent)->UseManualTime()->Iterations(50)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Vorsk::Shared

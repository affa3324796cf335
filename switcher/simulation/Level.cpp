/*
 * Runs a level in fixed steps. A tick raises the tick count, hands the inputs to the simulation
 * and only then moves the time on, so the simulation sees the time at which its tick begins.
 */
#include "switcher/simulation/Level.h"

#include "engine/base/FrameClock.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <chrono>
#include <utility>

namespace Vorsk::Switcher
{

// The seed is read from _data, since data has been moved from by then. A level's own seed, if not
// 0, wins over the one passed in.
Level::Level(SwitcherSimulation& simulation, LevelData data, const SwitcherSimulationValues& values,
             Engine::FrameClock& clock, int seed)
    : _data(std::move(data))
    , _settings(values)
    , _clock(clock)
    , _factory(_items)
    , Random(_data.Config->Seed != 0 ? _data.Config->Seed : seed)
    , Moves(_data.Config->Moves)
    , _simulation(simulation)
{
    _time.FixedDeltaTime = _settings.FixedDeltaTime;
}

Level::~Level() = default;

void Level::Tick(bool isReplay)
{
    Tick(Input, isReplay);
}

void Level::Tick(UserInput& input, bool isReplay)
{
    ++_time.TickCount;
    _simulation.Tick(input, _time, isReplay);
    _time.Time += _time.FixedDeltaTime;
}

void Level::PlayFrame(bool isReplay)
{
    Tick(isReplay);
    _clock.Step(std::chrono::duration_cast<Engine::FrameClock::Duration>(
        std::chrono::duration<float>(_time.FixedDeltaTime)));
}

void Level::TickUntilIdle()
{
    _simulation.TickUntilIdle(Input, _time);
}

void Level::TickForTicks(int ticks)
{
    UserInput none;
    // A count of 0 or less runs no tick.
    while (ticks-- > 0)
        Tick(none, false);
}

} // namespace Vorsk::Switcher

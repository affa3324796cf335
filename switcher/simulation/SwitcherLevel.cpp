#include "switcher/simulation/SwitcherLevel.h"

#include "switcher/board/RandomFill.h"
#include "switcher/items/BoardSetup.h"
#include "switcher/items/LevelBoard.h"

#include <chrono>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

std::vector<Goal> MakeGoals(const LevelConfigData& config)
{
    std::vector<Goal> goals;
    for (const GoalData& goal : config.Goals)
        goals.emplace_back(goal.Type, goal.Color, goal.Amount);
    return goals;
}

CellGrid MakeBoard(const LevelData& data, IItemFactory& items, Core::RandomSource& random)
{
    CellGrid grid = BuildBoard(*data.Grid, items);
    PreSimulationAction(grid);
    RandomizeGrid(grid, data.Config->ColorCount, random, items);
    return grid;
}

} // namespace

SwitcherLevel::SwitcherLevel(LevelData data, const SwitcherSimulationValues& values,
                             Engine::FrameClock& clock, LevelOptions options)
    : _data(std::move(data))
    , _settings(values)
    , _clock(clock)
    , _factory(_items)
    , Random(_data.Config->Seed != 0 ? _data.Config->Seed : options.Seed)
    , Grid(MakeBoard(_data, _factory, Random))
    , Moves(_data.Config->Moves)
    , Goals(MakeGoals(*_data.Config), Moves)
    , Simulation({Grid, *_data.SpawnerGrid, _factory, Random, _settings, Moves, Goals, _matcher, clock,
                  *_data.Config, *_data.TutorialConfig, nullptr, options.IsFullyHeadless, &*_data.Grid})
{
    _time.FixedDeltaTime = _settings.FixedDeltaTime;
}

void SwitcherLevel::Tick()
{
    ++_time.TickCount;
    Simulation.Tick(Input, _time);
    _time.Time += _time.FixedDeltaTime;
}

void SwitcherLevel::PlayFrame()
{
    Tick();
    _clock.Step(std::chrono::duration_cast<Engine::FrameClock::Duration>(
        std::chrono::duration<float>(_time.FixedDeltaTime)));
}

} // namespace Vorsk::Switcher

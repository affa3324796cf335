/*
 * Builds a match-3 level from its data: the goals and the randomly filled board come first, then
 * the simulation that plays on them.
 */
#include "switcher/simulation/SwitcherLevel.h"

#include "switcher/board/RandomFill.h"
#include "switcher/items/BoardSetup.h"
#include "switcher/items/LevelBoard.h"

#include <utility>

namespace Vorsk::Switcher
{

namespace
{

std::vector<Goal> MakeGoals(const LevelConfigData& config)
{
    std::vector<Goal> goals;
    for (const GoalData& goal : config.Goals)
        goals.emplace_back(goal.Type, goal.Color, goal.Amount, goal.Look);
    return goals;
}

CellGrid MakeBoard(const LevelData& data, IItemFactory& items, Core::RandomSource& random)
{
    // Items are made through the same factory that the simulation uses later. The random fill
    // comes last and draws from the level's random source before play does.
    CellGrid grid = BuildBoard(*data.Grid, items);
    PreSimulationAction(grid);
    RandomizeGrid(grid, data.Config->ColorCount, random, items);
    return grid;
}

} // namespace

// The base is built first and is handed Simulation before that exists, so it may keep the
// reference but not use it yet.
SwitcherLevel::SwitcherLevel(LevelData data, const SwitcherSimulationValues& values,
                             Engine::FrameClock& clock, LevelOptions options)
    : Level(Simulation, std::move(data), values, clock, options.Seed)
    , Grid(MakeBoard(_data, _factory, Random))
    , Goals(MakeGoals(*_data.Config), Moves)
    , Simulation({Grid, *_data.SpawnerGrid, _factory, Random, _settings, Moves, Goals, _matcher, clock,
                  *_data.Config, *_data.TutorialConfig, nullptr, options.IsFullyHeadless, &*_data.Grid})
{
}

} // namespace Vorsk::Switcher

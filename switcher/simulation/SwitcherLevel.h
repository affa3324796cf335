#pragma once

#include "core/Random.h"
#include "engine/base/FrameClock.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/DefaultMatcher.h"
#include "switcher/board/ItemStore.h"
#include "switcher/board/LevelData.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/GridItemFactory.h"
#include "switcher/simulation/SwitcherGoalsHandler.h"
#include "switcher/simulation/SwitcherMoves.h"
#include "switcher/simulation/SwitcherSimulation.h"

namespace Vorsk::Switcher
{

struct LevelOptions
{
    int Seed = 0; // in place of a level's seed of 0
    bool IsFullyHeadless = false;
};

// One playable match-3 level with everything that belongs to it, built from a level file. It runs without a
// window: give it inputs, tick it, and it ends the same way for the same seed and inputs.
class SwitcherLevel
{
public:
    SwitcherLevel(LevelData data, const SwitcherSimulationValues& values, Engine::FrameClock& clock,
                  LevelOptions options = {});

    // Hands the inputs to the next tick.
    void Tick();
    // A tick and a frame of the same length: for shuffles, boosters and curtains, which take their time in
    // frames, where no frame loop runs.
    void PlayFrame();
    void TickUntilIdle() { Simulation.TickUntilIdle(Input, _time); }
    int TickCount() const { return _time.TickCount; }

private:
    LevelData _data;
    SwitcherSimulationSettings _settings;
    DefaultMatcher _matcher;
    Engine::FrameClock& _clock;
    ItemStore _items;
    GridItemFactory _factory;

public:
    Core::MersenneTwisterRandom Random;
    CellGrid Grid;
    SwitcherMoves Moves;
    SwitcherGoalsHandler Goals;
    UserInput Input;
    SwitcherSimulation Simulation;

private:
    FixedTime _time;
};

} // namespace Vorsk::Switcher

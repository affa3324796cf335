/*
 * Holds the board, the goals and the simulation of one level together as one object.
 */
#pragma once

#include "switcher/board/CellGrid.h"
#include "switcher/simulation/Level.h"
#include "switcher/simulation/SwitcherGoalsHandler.h"
#include "switcher/simulation/SwitcherSimulation.h"

namespace Vorsk::Switcher
{

// A match-3 level that is won by collecting.
class SwitcherLevel final : public Level
{
public:
    SwitcherLevel(LevelData data, const SwitcherSimulationValues& values, Engine::FrameClock& clock,
                  LevelOptions options = {});

    // Declaration order is construction order: Simulation takes references to Grid and Goals, so
    // it stays last.
    CellGrid Grid;
    SwitcherGoalsHandler Goals;
    SwitcherSimulation Simulation;
};

} // namespace Vorsk::Switcher

#pragma once

#include "core/Random.h"
#include "engine/base/FrameClock.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/DefaultMatcher.h"
#include "switcher/board/ItemStore.h"
#include "switcher/board/LevelData.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/GridItemFactory.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemFactory.h"
#include "switcher/petboard/ZandorGoalsHandler.h"
#include "switcher/petboard/ZandorSimulation.h"
#include "switcher/petboard/ZandorSimulationSettings.h"
#include "switcher/simulation/SwitcherLevel.h"
#include "switcher/simulation/SwitcherMoves.h"
#include "switcher/simulation/SwitcherSimulation.h"

namespace Vorsk::Switcher
{

struct ZandorLevelOptions : LevelOptions
{
    // A rescue level of the end-of-content show is played mirrored, as a lure level.
    bool IsEndOfContent = false;
};

// One playable rescue or lure level: the match-3 board, turned upside down, and the pet board above it.
class ZandorLevel
{
public:
    ZandorLevel(LevelData data, const SwitcherSimulationValues& values,
                const ZandorSimulationValues& petValues, Engine::FrameClock& clock,
                ZandorLevelOptions options = {});

    // Hands the inputs to the next tick.
    void Tick();
    // A tick and a frame of the same length, where no frame loop runs.
    void PlayFrame();
    int TickCount() const { return _time.TickCount; }

private:
    bool _isMirrored;
    LevelData _data;
    SwitcherSimulationSettings _settings;
    ZandorSimulationSettings _petSettings;
    DefaultMatcher _matcher;
    Engine::FrameClock& _clock;
    ItemStore _items;
    GridItemFactory _factory;
    PetItemFactory _petItems;

public:
    Core::MersenneTwisterRandom Random;
    Switcher::PetGrid PetGrid;
    ZandorSimulation PetBoard;
    CellGrid Grid;
    SwitcherMoves Moves;
    ZandorGoalsHandler Goals;
    UserInput Input;
    SwitcherSimulation Simulation;

private:
    FixedTime _time;
};

} // namespace Vorsk::Switcher

#pragma once

#include "switcher/board/CellGrid.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemFactory.h"
#include "switcher/petboard/ZandorGoalsHandler.h"
#include "switcher/petboard/ZandorSimulation.h"
#include "switcher/petboard/ZandorSimulationSettings.h"
#include "switcher/simulation/Level.h"
#include "switcher/simulation/SwitcherSimulation.h"

namespace Vorsk::Switcher
{

struct ZandorLevelOptions : LevelOptions
{
    // A rescue level of the end-of-content show is played mirrored, as a lure level.
    bool IsEndOfContent = false;
};

// A rescue or lure level: the match-3 board, turned upside down, and the pet board above it.
class ZandorLevel final : public Level
{
public:
    ZandorLevel(LevelData data, const SwitcherSimulationValues& values,
                const ZandorSimulationValues& petValues, Engine::FrameClock& clock,
                ZandorLevelOptions options = {});

    void PostStart() override { PetBoard.Start(PetBoard.PostStartInvoke()); }
    // The pet takes its turn although nothing flies to it.
    void TestMakeMove() override;
    // Plays frames until the pet board has come to rest, or for 10,000 ticks.
    void TickUntilZandorIdle();

private:
    ZandorLevel(bool isMirrored, LevelData& data, const SwitcherSimulationValues& values,
                const ZandorSimulationValues& petValues, Engine::FrameClock& clock,
                ZandorLevelOptions options);

    ZandorSimulationSettings _petSettings;
    PetItemFactory _petItems;

public:
    Switcher::PetGrid PetGrid;
    ZandorSimulation PetBoard;
    CellGrid Grid;
    ZandorGoalsHandler Goals;
    SwitcherSimulation Simulation;
};

} // namespace Vorsk::Switcher

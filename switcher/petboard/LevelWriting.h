#pragma once

#include "switcher/board/LevelData.h"

namespace Vorsk::Switcher
{

class CellGrid;
class PetGrid;

// The level file of a board as it stands. Without a pet board there is none in the file.
// Nothing in the game uses this.
LevelData FromCellGridAndConfig(const CellGrid& grid, const LevelConfigData& config,
                                const SpawnerGrid& spawnerGrid, const PetGrid* petGrid = nullptr,
                                const TutorialConfig& tutorialConfig = {});

} // namespace Vorsk::Switcher

/*
 * Builds level data from a board in play, converting its cells and pets and copying the rest.
 */
#include "switcher/petboard/LevelWriting.h"

#include "switcher/items/LevelBoard.h"
#include "switcher/petboard/PetGrid.h"

namespace Vorsk::Switcher
{

LevelData FromCellGridAndConfig(const CellGrid& grid, const LevelConfigData& config,
                                const SpawnerGrid& spawnerGrid, const PetGrid* petGrid,
                                const TutorialConfig& tutorialConfig)
{
    LevelData level;
    level.Grid = FromCellGrid(grid);
    level.Config = config;
    level.SpawnerGrid = spawnerGrid;
    level.TutorialConfig = tutorialConfig;
    // The meta settings are stored with the pet grid as well as in Config. A null petGrid leaves
    // the optional empty.
    if (petGrid)
        level.PetGrid.emplace(FromPetGrid(*petGrid)).MetaSettings = config.MetaSettings;
    return level;
}

} // namespace Vorsk::Switcher

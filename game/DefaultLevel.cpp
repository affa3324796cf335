/*
 * Builds a level in code, without reading a file: a grid of default cells, a spawner grid of the
 * same size and a single goal of 20 red pieces.
 */
#include "game/DefaultLevel.h"

#include "game/views/SwitcherGameSettings.h"

namespace Vorsk::Game
{

Switcher::LevelData DefaultLevelData(const DefaultLevelSettings& settings)
{
    const int width = settings.GridWidth;
    const int height = settings.GridHeight;
    Switcher::LevelData level;
    // The cell list must hold width times height entries, so 8 by 9 needs 72.
    level.Grid =
        Switcher::CellGridData{width, height, height, std::vector<Switcher::GridCellData>(width * height)};
    level.SpawnerGrid.emplace(width, height);
    Switcher::LevelConfigData& config = level.Config.emplace();
    config.Seed = settings.Seed;
    config.ColorCount = settings.ColorCount;
    config.Moves = 88;
    config.Goals = {{Switcher::GridItemType::Piece, Switcher::GridColor::Red, 20}};
    return level;
}

} // namespace Vorsk::Game

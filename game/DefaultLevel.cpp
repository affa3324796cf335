#include "game/DefaultLevel.h"

#include "switcher/board/LevelData.h"

namespace Vorsk::Game
{

Switcher::LevelData DefaultLevelData()
{
    constexpr int width = 9;
    constexpr int height = 6;
    Switcher::LevelData level;
    level.Grid =
        Switcher::CellGridData{width, height, height, std::vector<Switcher::GridCellData>(width * height)};
    level.SpawnerGrid.emplace(width, height);
    Switcher::LevelConfigData& config = level.Config.emplace();
    config.Seed = 25;
    config.ColorCount = 4;
    config.Moves = 88;
    config.Goals = {{Switcher::GridItemType::Piece, Switcher::GridColor::Red, 20}};
    return level;
}

} // namespace Vorsk::Game

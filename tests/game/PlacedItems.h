#pragma once

#include "switcher/BoardPicture.h"

#include <initializer_list>

namespace Vorsk::Game::Testing
{

// An obstacle on a board where nothing matches by itself.
struct Placed
{
    Switcher::GridCoordinate Cell;
    Switcher::GridItemType Type;
    Switcher::GridItemConfig Config = Switcher::GridItemConfig::Default;
    Switcher::GridColor Color = Switcher::GridColor::None;
};

inline constexpr char quietBoard[] = R"(
    O B G Y R B
    G Y R B G Y
    R B G Y R B
    G Y R B G Y
    R B G Y R B
    G Y R B G Y)";

inline Switcher::LevelData LevelWith(std::initializer_list<Placed> items)
{
    Switcher::LevelData level = Switcher::Testing::LevelFromPicture(quietBoard);
    for (const Placed& item : items)
    {
        Switcher::GridCellData& cell = level.Grid->Cells[item.Cell.GetIndex(level.Grid->Width)];
        const Switcher::GridItemData data{item.Type, item.Color, item.Config};
        (Switcher::HasItemAttribute(item.Type, Switcher::GridItemType::Overlay) ? cell.Overlay
         : Switcher::HasItemAttribute(item.Type, Switcher::GridItemType::Base)  ? cell.Base
                                                                                : cell.Item) = data;
    }
    return level;
}

} // namespace Vorsk::Game::Testing

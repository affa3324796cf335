/*
 * Builds levels for tests out of text pictures. LevelWith puts single items on a small quiet
 * board, WithPets adds an empty pet board to such a level, and PetLevel draws the pet board itself
 * above a board nine pieces wide. They return plain level data, which a test may still change
 * before it opens it.
 */
#pragma once

#include "switcher/BoardPicture.h"
#include "switcher/petboard/PetPicture.h"

#include <initializer_list>
#include <optional>
#include <string_view>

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
        // The cells lie in one flat list, so the index depends on the width of the grid.
        Switcher::GridCellData& cell = level.Grid->Cells[item.Cell.GetIndex(level.Grid->Width)];
        // The layer follows from the attributes of the type, and Overlay is asked first. An item
        // with neither attribute replaces the piece of the picture, while the other two leave that
        // piece in place.
        const Switcher::GridItemData data{item.Type, item.Color, item.Config};
        (Switcher::HasItemAttribute(item.Type, Switcher::GridItemType::Overlay) ? cell.Overlay
         : Switcher::HasItemAttribute(item.Type, Switcher::GridItemType::Base)  ? cell.Base
                                                                                : cell.Item) = data;
    }
    return level;
}

// Played below an empty pet board, where the board stands upside down but looks the same to the player.
inline Switcher::LevelData WithPets(Switcher::LevelData level)
{
    level.Config->ZandorMode = true;
    level.PetGrid = Switcher::Testing::PetGridFromPicture(". . . . . . . . .\n. . . . . . . . .");
    // One entry without an item for each column, so six on the quiet board.
    level.SpawnerGrid->_spawnerItems.assign(level.Grid->Width, std::nullopt);
    return level;
}

inline constexpr char piecesBelow[] = R"(
    B G Y R B G Y R B
    G Y R B G Y R B G
    R B G Y R B G Y R
    Y R B G Y R B G Y
    B G Y R B G Y R B
    G Y R B G Y R B G)";

// Nothing matches by itself, and the pet board looks like the picture.
inline Switcher::LevelData PetLevel(std::string_view pets,
                                    Switcher::ZandorModeType mode = Switcher::ZandorModeType::Save)
{
    Switcher::LevelData level = Switcher::Testing::LevelFromPicture(piecesBelow);
    level.Config->ZandorMode = true;
    level.Config->PetModeType = mode;
    level.Config->Moves = 50;
    level.Config->MetaSettings.Set(Switcher::ShieldSettings{});
    level.PetGrid = Switcher::Testing::PetGridFromPicture(pets);
    return level;
}

} // namespace Vorsk::Game::Testing

/*
 * Translates between text and pet boards, with one table of signs serving both directions. Reading
 * goes from the picture to rows, cells and items, each step cutting what it has understood off the
 * front of the text. Drawing goes the other way and builds each cell from the live items. The two
 * are not inverses: reading takes variants, while drawing shows health and what is down, so a
 * drawn board is meant for comparing and for messages, not for reading back. The @ is skipped when
 * reading, so the board data says nothing of the pet's place.
 */
#pragma once

#include "switcher/BoardPicture.h"
#include "switcher/petboard/BasicShieldPetItem.h"
#include "switcher/petboard/BigBoxPetItem.h"
#include "switcher/petboard/BigMushroomPetItem.h"
#include "switcher/petboard/BoxPetItem.h"
#include "switcher/petboard/ClawObstaclePetItem.h"
#include "switcher/petboard/ClawPetPetItem.h"
#include "switcher/petboard/LarvaActorPetItem.h"
#include "switcher/petboard/MoleHolePetItem.h"
#include "switcher/petboard/MolePetItem.h"
#include "switcher/petboard/MushroomPetItem.h"
#include "switcher/petboard/ParkActorPetItem.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/RetractableObstaclePetItem.h"
#include "switcher/petboard/RollingPetItem.h"
#include "switcher/petboard/SnakeBasketPetItem.h"
#include "switcher/petboard/StickyTrapPetItem.h"
#include "switcher/petboard/TotemPetItem.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Pet boards as text, the top row first, cells apart by blanks.
//
//     .      an empty cell            @      the player's pet
//     xk     a lock on a crate        s^x    a shield over a crate       x_h    a crate on a mole hole
//     xR     a red crate              x=5    a crate of variant 5
//
// What is drawn has its health behind it, and a - when it is down or closed: xR17, T20-. A lamp has 1 while
// it is lit.
namespace Vorsk::Switcher::Testing
{

// Reading searches by Sign and drawing by Type, and both take the first match, so neither may
// occur twice in the table.
struct PetSymbol
{
    char Sign;
    PetItemType Type;
    // Stays null for items without a number to show, which are then drawn by their sign alone.
    int (*Health)(const ZandorItem&) = nullptr;
};

// The cast is unchecked. It holds only because the table pairs every item type with its own class.
template <class T>
int HealthOf(const ZandorItem& item)
{
    return static_cast<const T&>(item).Health;
}

// For items that fill several cells. Each part shows the health of its root, so all parts of one
// item carry the same number.
template <class T>
int HealthOfWhole(const ZandorItem& item)
{
    return HealthOf<T>(static_cast<const T&>(item).Root());
}

// The wall offers its health as a method, not as a field, so HealthOf does not fit it.
inline int HealthOfWall(const ZandorItem& item)
{
    return static_cast<const RetractableObstaclePetItem&>(item).Health();
}

// A lit lamp is recognised by letting the pet through, which gives 1. A dark one blocks and gives
// 0.
inline int IsLit(const ZandorItem& lamp)
{
    return !lamp.BlocksMovement();
}

// No sign may be one of the colour letters below, since a letter such as R right after a sign is
// taken as its colour. Both claws are read through PetClaw.
inline constexpr PetSymbol petSymbols[] = {{'x', PetItemType::WoodenBox, HealthOf<BoxPetItem>},
                                           {'X', PetItemType::BigWoodenBox, HealthOfWhole<BigBoxPetItem>},
                                           {'k', PetItemType::LockObstacle},
                                           {'s', PetItemType::BasicShield, HealthOf<BasicShieldPetItem>},
                                           {'S', PetItemType::SnakeBasket, HealthOf<SnakeBasketPetItem>},
                                           {'T', PetItemType::Totem, HealthOf<TotemPetItem>},
                                           {'t', PetItemType::StickyTrap, HealthOf<StickyTrapPetItem>},
                                           {'m', PetItemType::Mushroom, HealthOf<MushroomPetItem>},
                                           {'M', PetItemType::BigMushroom, HealthOfWhole<BigMushroomPetItem>},
                                           {'h', PetItemType::MoleHole, HealthOf<MoleHolePetItem>},
                                           {'o', PetItemType::Mole, HealthOf<MolePetItem>},
                                           {'b', PetItemType::SmokeBarrel, HealthOf<SmokeBarrelPetItem>},
                                           {'w', PetItemType::Snowball, HealthOf<SnowballPetItem>},
                                           {'V', PetItemType::BarrelSpawner},
                                           {'v', PetItemType::SnowballSpawner},
                                           {'L', PetItemType::Larva, HealthOfWhole<LarvaActorPetItem>},
                                           {'p', PetItemType::ParkActor, HealthOf<ParkActorPetItem>},
                                           {'l', PetItemType::Lamp, IsLit},
                                           {'W', PetItemType::RetractableObstacle, HealthOfWall},
                                           {'c', PetItemType::ClawObstacle, HealthOf<PetClaw>},
                                           {'C', PetItemType::ClawPet, HealthOf<PetClaw>}};

// The position of a letter is the value of its GridColor: R is 0 and Y is 3. The order has to
// follow the enumeration.
inline constexpr std::string_view petColorSigns = "RBGY";

// One item at the start of the text, which is cut off.
inline PetItemData ReadPetItem(std::string_view& text)
{
    // Needs at least one character, as the first one is read unchecked.
    const auto* symbol = std::ranges::find(petSymbols, text[0], &PetSymbol::Sign);
    if (symbol == std::end(petSymbols))
        throw std::invalid_argument("No item of the pet board is drawn as " + std::string(text));
    text.remove_prefix(1);
    PetItemData item{symbol->Type, GridColor::None};
    // The colour has to come before the variant: xR=5 is a red crate of variant 5, whereas in x=5R
    // the R would be taken for the next item and refused.
    if (const auto color = text.empty() ? std::string_view::npos : petColorSigns.find(text[0]);
        color != std::string_view::npos)
    {
        item.Color = static_cast<GridColor>(color);
        text.remove_prefix(1);
    }
    if (text.starts_with('='))
    {
        // A variant is a single digit, so '5' - '0' gives 5. A text that ends with the = throws
        // here.
        item.Config = static_cast<PetItemConfig>(text.at(1) - '0');
        text.remove_prefix(2);
    }
    return item;
}

// The parts have to stand in the order above, path, below. For example, c^xx_h gives a claw above,
// two crates on the path and a hole below.
inline PetCellData ReadPetCell(std::string_view text)
{
    PetCellData cell;
    if (text == "." || text == "@")
        return cell;
    if (text.find('^') != std::string_view::npos)
    {
        cell.Above = ReadPetItem(text);
        // Skips the ^, which has to follow the first item directly.
        text.remove_prefix(1);
    }
    // Set even if nothing stands on the path, as in _h, while an empty cell returns earlier and
    // leaves it unset.
    cell.PathItems.emplace();
    while (!text.empty() && text[0] != '_')
        cell.PathItems->push_back(ReadPetItem(text));
    if (!text.empty())
    {
        text.remove_prefix(1);
        cell.Below = ReadPetItem(text);
    }
    return cell;
}

inline PetGridData PetGridFromPicture(std::string_view picture)
{
    const auto rows = ReadRows(picture);
    PetGridData grid;
    // The width comes from the first row and the cells form one flat list, top row first, so all
    // rows need the same number of cells. A picture without rows throws here.
    grid.Width = static_cast<int>(rows.at(0).size());
    grid.Height = static_cast<int>(rows.size());
    for (const auto& row : rows)
        for (const std::string& cell : row)
            grid.Cells.push_back(ReadPetCell(cell));
    return grid;
}

inline std::string DrawPetItem(const ZandorItem& item)
{
    const auto* symbol = std::ranges::find(petSymbols, item.Type, &PetSymbol::Type);
    // Drawing serves failure messages too, so an unknown item becomes a question mark instead of
    // an exception.
    if (symbol == std::end(petSymbols))
        return "?";
    std::string text(1, symbol->Sign);
    // The colours below Pink are those that have a letter. The others, among them that of an
    // uncoloured crate, would index past the end of the letters.
    if (item.Color < GridColor::Pink)
        text += petColorSigns[static_cast<std::size_t>(item.Color)];
    if (symbol->Health)
        text += std::to_string(symbol->Health(item));
    return item.IsHidden() ? text + '-' : text;
}

inline std::string DrawPetCell(const PetCell& cell)
{
    std::string text;
    if (cell.Above)
        text += DrawPetItem(*cell.Above) + '^';
    if (cell.Pet)
        text += '@';
    // Places on the path can be empty, so gaps are passed over and do not show in the picture.
    for (const ZandorItem* item : cell.PathItems)
        if (item)
            text += DrawPetItem(*item);
    if (cell.Below)
        text += '_' + DrawPetItem(*cell.Below);
    return text.empty() ? "." : text;
}

// Columns stand below each other.
inline std::string Draw(const PetGrid& grid)
{
    // The widths need a pass of their own, because a cell can be padded only once the widest one
    // of its column is known.
    std::vector<std::size_t> widths(grid.Width(), 0);
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
            widths[x] = std::max(widths[x], DrawPetCell(*grid.Get(x, y)).size());
    std::string picture;
    // Row 0 is the bottom of the board, so the rows are written from the highest down.
    for (int y = grid.Height() - 1; y >= 0; --y)
    {
        std::string line;
        for (int x = 0; x < grid.Width(); ++x)
        {
            const std::string cell = DrawPetCell(*grid.Get(x, y));
            line += "  " + cell + std::string(widths[x] - cell.size(), ' ');
        }
        // The padding after the last cell is cut off, so that expected pictures in tests need no
        // blanks at the end of a line.
        picture += line.substr(0, line.find_last_not_of(' ') + 1) + '\n';
    }
    return picture;
}

} // namespace Vorsk::Switcher::Testing

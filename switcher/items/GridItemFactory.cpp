/*
 * Turns an item type, colour and config into a live board item through a table that pairs each
 * supported type with a function. Create searches the table, and the function it finds picks a
 * constructor that the item class has and lets the ItemStore make the item. A type without an
 * entry, or a piece without a usable colour, ends in an exception that names both values.
 */
#include "switcher/items/GridItemFactory.h"

#include "engine/base/Errors.h"
#include "engine/base/Record.h"
#include "switcher/items/AppleGridItem.h"
#include "switcher/items/BombGridItem.h"
#include "switcher/items/BottleSpawnerGridItem.h"
#include "switcher/items/BoxGridItem.h"
#include "switcher/items/ButterflyGridItem.h"
#include "switcher/items/ChainGridItem.h"
#include "switcher/items/CloudGridItem.h"
#include "switcher/items/ColorBombGridItem.h"
#include "switcher/items/CuckooGridItem.h"
#include "switcher/items/CurtainGridItem.h"
#include "switcher/items/FireworkGridItem.h"
#include "switcher/items/GrassSpawnerGridItem.h"
#include "switcher/items/IceGridItem.h"
#include "switcher/items/LadybugGridItem.h"
#include "switcher/items/LineBlastGridItem.h"
#include "switcher/items/LockObstacleKeyGridItem.h"
#include "switcher/items/MissileGridItem.h"
#include "switcher/items/MoleSwitcherGridItem.h"
#include "switcher/items/MusicBoxGridItem.h"
#include "switcher/items/PetBoxGridItem.h"
#include "switcher/items/PieceGridItem.h"
#include "switcher/items/SafeSpaceGridItem.h"
#include "switcher/items/SandGridItem.h"
#include "switcher/items/SnakeGridItem.h"
#include "switcher/items/SodaGridItem.h"
#include "switcher/items/StoneGridItem.h"
#include "switcher/items/WalnutGridItem.h"

#include <concepts>
#include <string>

namespace Vorsk::Switcher
{

namespace
{

using Maker = GridItem& (*)(ItemStore&, GridItemType, GridColor, GridItemConfig);

// Gives classes with different constructors the one signature of Maker, so that they fit in one
// table. Arguments that the chosen constructor does not take are dropped: a colour given for ice
// has no effect.
template <class T>
GridItem& Make(ItemStore& store, GridItemType type, GridColor color, GridItemConfig config)
{
    // The order of the tests decides for a class with several of these constructors: a colour wins
    // over a type. A line blast is made from its type, and ice falls through to the config alone.
    // A class that fits none of the three does not compile.
    if constexpr (std::constructible_from<T, GridColor, GridItemConfig>)
        return store.Make<T>(color, config);
    else if constexpr (std::constructible_from<T, GridItemType, GridItemConfig>)
        return store.Make<T>(type, config);
    else
        return store.Make<T>(config);
}

struct Kind
{
    GridItemType Type;
    Maker MakeItem;
};

// The first entry with a matching type wins, so a second one for the same type would never be
// reached. Both line blast types share a class, which reads its direction from the type it is
// given. A new kind needs an entry here, or Create throws for it.
constexpr Kind kinds[] = {{GridItemType::Piece, Make<PieceGridItem>},
                          {GridItemType::Colorbomb, Make<ColorBombGridItem>},
                          {GridItemType::Bomb, Make<BombGridItem>},
                          {GridItemType::Missile, Make<MissileGridItem>},
                          {GridItemType::LineblastHorizontal, Make<LineBlastGridItem>},
                          {GridItemType::LineblastVertical, Make<LineBlastGridItem>},
                          {GridItemType::Apple, Make<AppleGridItem>},
                          {GridItemType::Cuckoo, Make<CuckooGridItem>},
                          {GridItemType::Walnut, Make<WalnutGridItem>},
                          {GridItemType::Mole, Make<MoleSwitcherGridItem>},
                          {GridItemType::LockObstacleKey, Make<LockObstacleKeyGridItem>},
                          {GridItemType::Box, Make<BoxGridItem>},
                          {GridItemType::Stone, Make<StoneGridItem>},
                          {GridItemType::MusicBox, Make<MusicBoxGridItem>},
                          {GridItemType::SafeSpace, Make<SafeSpaceGridItem>},
                          {GridItemType::BottleSpawner, Make<BottleSpawnerGridItem>},
                          {GridItemType::Snake, Make<SnakeGridItem>},
                          {GridItemType::Sand, Make<SandGridItem>},
                          {GridItemType::Chain, Make<ChainGridItem>},
                          {GridItemType::Curtain, Make<CurtainGridItem>},
                          {GridItemType::Ice, Make<IceGridItem>},
                          {GridItemType::Soda, Make<SodaGridItem>},
                          {GridItemType::Firework, Make<FireworkGridItem>},
                          {GridItemType::PetBox, Make<PetBoxGridItem>},
                          {GridItemType::GrassSpawner, Make<GrassSpawnerGridItem>},
                          {GridItemType::Cloud, Make<CloudGridItem>},
                          {GridItemType::Butterfly, Make<ButterflyGridItem>},
                          {GridItemType::LadyBug, Make<LadybugGridItem>}};

// A value without a name is written as its number, so an unnamed 57 reads as '57' in the error and
// not as a blank.
template <class E>
std::string NameOrNumber(E value)
{
    const std::string_view name = Engine::EnumName(value);
    return name.empty() ? std::to_string(static_cast<int>(value)) : std::string(name);
}

} // namespace

GridItem& GridItemFactory::Create(GridItemType type, GridColor color, GridItemConfig config)
{
    // Relies on the order of GridColor: for a piece, a value above Yellow counts as no colour.
    // Other types are made whatever the colour.
    const bool isMissingColor = type == GridItemType::Piece && color > GridColor::Yellow;
    for (const Kind& kind : kinds)
        if (kind.Type == type && !isMissingColor)
            return kind.MakeItem(_store, type, color, config);
    throw Engine::NotImplementedError("Cannot create item with type '" + NameOrNumber(type) +
                                      "' and color '" + NameOrNumber(color) + "'.");
}

} // namespace Vorsk::Switcher

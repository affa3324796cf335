#pragma once

#include "switcher/board/GridCoordinate.h"

#include <cstdint>
#include <variant>

namespace Vorsk::Switcher
{

class GridItem;
class ZandorItem;
enum class PetItemType : std::int32_t;

// What an item is asked to react to.
enum class GridItemOp : std::int32_t
{
    Activation = 0,          // a power-up is set off
    Damage = 1,              // a direct hit
    AdjacentDamage = 2,      // a match or removal next to the item
    PieceMatchRemoval = 3,   // the piece leaves as part of a match
    ColorBombActivation = 4, // reached by a colour bomb's ray
    ReachedFloor = 5,        // arrived on the lowest cell of its column
    CollectionCompleted = 6, // the collection that it belongs to is complete
    FullOverlayDamage = 7,   // the overlay is destroyed outright
    SpawnedFromPet = 8,      // thrown in from the pet board
    OverlayRemoved = 9,      // the overlay above the item has gone
    RebuildTile = 10         // joined tiles look for their neighbours again
};

// Goes with ColorBombActivation.
struct ColorBombTriggerActivationData
{
    int Delay = 0; // ticks
    int bombBombIndex = -1;
    bool petMissile = false;
};

// Goes with SpawnedFromPet.
struct GridItemSpawnFromPetData
{
    ZandorItem* CreatorItem = nullptr;
    PetItemType CreatorType{};
    int Tick = 0;              // flight time
    GridCoordinate Coordinate; // the pet-board cell that it comes from
};

using OperationData =
    std::variant<std::monostate, int, ColorBombTriggerActivationData, GridItemSpawnFromPetData>;

struct ItemOperation
{
    GridItemOp Op{};
    GridCoordinate InteractingCoordinate = GridCoordinate::Null; // where it comes from
    GridItem* InteractingItem = nullptr;                         // who causes it
    GridCoordinate TargetCoordinate = GridCoordinate::Null;      // the cell that is acted on
    int GroupIndex = -1;                                         // one number for all hits of one action
    OperationData Data;
};

} // namespace Vorsk::Switcher

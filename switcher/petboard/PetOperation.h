#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"

#include <cstdint>
#include <variant>

namespace Vorsk::Switcher
{

class ZandorItem;

// What an item of the pet board is asked to react to.
enum class PetItemOp : std::int32_t
{
    Activation = 0,     // its turn has come
    Damage = 1,         // a hit; goes with the damage
    Stuck = 2,          // something holds it
    PetInteract = 3,    // the player's pet meets it
    Spawn = 4,          // it has just been made by a spawner
    PieceCollected = 5, // a piece left the match-3 board
    Interact = 6,       // one item to another: a trap lets go, a key opens its lock, a crate falls on the pet
    RelocatePet = 7     // a claw carries the pet away
};

// What holds the pet.
enum class StuckTriggerType : std::int32_t
{
    None = 0,
    Hypnotized = 1,    // snake basket
    MushroomStuck = 2, // mushrooms
    MoleStuck = 3,     // mole hole
    Smoked = 4,        // smoke barrel
    Frozen = 5,        // snowball
    ClawGrip = 6,      // pet claw
    Stunned = 7        // park actor
};

// Goes with Stuck, and with the Interact that lets the pet go again.
struct StuckTrigger
{
    StuckTriggerType Type = StuckTriggerType::None;
    ZandorItem* Item = nullptr; // the item that holds the pet
};

// Goes with PieceCollected.
struct CollectedPiece
{
    GridCoordinate Coordinate; // on the match-3 board
    GridColor Color = GridColor::None;
};

using PetOperationData = std::variant<std::monostate, int, CollectedPiece, StuckTrigger>;

struct PetOperation
{
    PetItemOp Op{};
    GridCoordinate InteractingCoordinate = GridCoordinate::Null; // where it comes from
    ZandorItem* InteractingItem = nullptr;                       // who acts
    GridCoordinate TargetCoordinate = GridCoordinate::Null;      // the cell that is acted on
    PetOperationData Data{};
};

} // namespace Vorsk::Switcher

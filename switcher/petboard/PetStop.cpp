/*
 * Works out the next thing that holds or blocks the pet and what it takes to clear it. FindPetStop
 * looks first at the item that holds the pet, then at a trap under a stuck pet, then along the
 * pet's direction for the first obstacle. For an obstacle it also searches the column from row 0
 * upwards, since something else may be hit before it. Colour, hits and the flags are then read
 * from that target, not from the obstacle.
 */
#include "switcher/petboard/PetStop.h"

#include "switcher/petboard/BasicShieldPetItem.h"
#include "switcher/petboard/BigBoxPetItem.h"
#include "switcher/petboard/BigMushroomPetItem.h"
#include "switcher/petboard/BreakablePetItem.h"
#include "switcher/petboard/LampPetItem.h"
#include "switcher/petboard/LarvaActorPetItem.h"
#include "switcher/petboard/MoleHolePetItem.h"
#include "switcher/petboard/MushroomPetItem.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetShape.h"
#include "switcher/petboard/RetractableObstaclePetItem.h"
#include "switcher/petboard/SnakeBasketPetItem.h"
#include "switcher/petboard/StickyTrapPetItem.h"
#include "switcher/petboard/ZandorSimulation.h"

#include <algorithm>

namespace Vorsk::Switcher
{

namespace
{

// The casts are unchecked, so the caller must have matched T to the item's Type. The root part is
// asked because any part of the item may be the one that was found.
template <class T>
const T& Whole(const ZandorItem& item)
{
    return static_cast<const T&>(static_cast<const MultiZandorItem&>(item).Root());
}

// A wall only has to draw back from the pet's row.
int CountHitsOnWall(const RetractableObstaclePetItem& wall, int row)
{
    // If SegmentHealth were 2, a wall with health 6 whose coordinate lies two rows above the pet's
    // row would need 6 - 2 * 2 = 2 hits. The result can fall below zero; FindPetStop raises it to
    // 0.
    return wall.Health() - RetractableObstaclePetItem::SegmentHealth * (wall.GetCoordinate().Y - row);
}

int CountHits(const ZandorItem& item, int row)
{
    switch (item.Type)
    {
    case PetItemType::BasicShield:
        return static_cast<const BasicShieldPetItem&>(item).Health;
    case PetItemType::Lamp:
        return static_cast<const LampPetItem&>(item).MissingHits();
    case PetItemType::BigWoodenBox:
        return Whole<BigBoxPetItem>(item).Health;
    case PetItemType::Larva:
        return Whole<LarvaActorPetItem>(item).Health;
    case PetItemType::BigMushroom:
        return Whole<BigMushroomPetItem>(item).Health;
    case PetItemType::Mushroom:
        return static_cast<const MushroomPetItem&>(item).Health;
    case PetItemType::RetractableObstacle:
        return CountHitsOnWall(Whole<RetractableObstaclePetItem>(item), row);
    case PetItemType::StickyTrap:
        return static_cast<const StickyTrapPetItem&>(item).Health;
    case PetItemType::MoleHole:
        return static_cast<const MoleHolePetItem&>(item).Health;
    default:
        // Types without a case of their own are asked by class. What is not breakable counts as 0
        // hits, which here means that no number is known, not that the way is free.
        if (const auto* breakable = dynamic_cast<const BreakablePetItem*>(&item))
            return breakable->Health;
        return 0;
    }
}

// A snake basket has a colour only for those who have woken the snake.
bool HasColor(const ZandorItem& item)
{
    // For other types FindPetStop leaves the colour at None, so pieces of all colours count.
    return item.Type == PetItemType::WoodenBox || item.Type == PetItemType::BasicShield ||
           (item.Type == PetItemType::SnakeBasket && static_cast<const SnakeBasketPetItem&>(item).Active);
}

// What a piece from below meets in a column, up to a row.
const ZandorItem* FindTarget(const PetGrid& grid, GridCoordinate stop)
{
    // The order is that of a piece on its way up: lower rows come first, and within a cell a
    // shield above wins over the path items, and those over a trap below. stop must lie on the
    // grid.
    for (int row = 0; row <= stop.Y; ++row)
    {
        const PetCell& cell = *grid.Get(stop.X, row);
        if (cell.Above && cell.Above->Type == PetItemType::BasicShield)
            return cell.Above;
        if (const ZandorItem* item = cell.GetLowestTarget())
            return item;
        if (cell.Below && cell.Below->CanBeHit())
            return cell.Below;
    }
    // With nothing to hit in the column, the item above the stop is the target. It may be null,
    // and then FindPetStop answers nothing.
    return grid.Get(stop)->Above;
}

// An item above wins over the path. When the path blocks but offers no target this gives null, and
// the search in FindPetStop goes on to the next cell.
const ZandorItem* FindObstacle(const PetCell& cell)
{
    if (cell.DoesAboveItemsBlockMovement())
        return cell.Above;
    return cell.DoesPathItemsBlockMovement() ? cell.GetLowestTarget() : nullptr;
}

int CountColumns(const ZandorItem& item)
{
    const PetShape* shape = GetShape(item.Type);
    return shape && shape->IsRigid ? 2 : 1;
}

} // namespace

std::optional<PetStop> FindPetStop(ZandorSimulation& simulation)
{
    const PetGrid& grid = simulation.GetPetGrid();
    const PlayerPetManager& manager = simulation.GetPlayerPetManager();
    const PlayerPetItem& pet = manager.PlayerPet();
    PetStop stop{.Cell = pet.GetCoordinate()};
    if (manager.PetInGoal)
        return {};
    // Claws and stuns let go by themselves: what comes next can be hit meanwhile.
    if (const StuckTrigger* hold = manager.GetStuckTrigger();
        hold && hold->Type != StuckTriggerType::ClawGrip && hold->Type != StuckTriggerType::Stunned)
    {
        // The holder is its own target, and the column is not searched. A hold without an item
        // leaves both null, and the check after the branches answers nothing.
        stop.Item = stop.Target = hold->Item;
        if (stop.Item) // a snake holds it from the next cell
            stop.Cell = stop.Item->GetCoordinate();
    }
    else if (const ZandorItem* trap = grid.Get(stop.Cell)->Below;
             trap && trap->CanBeHit() && pet.GetCurrentState() == PetStateType::Stuck)
        stop.Item = stop.Target = trap;
    else
    {
        // The search starts one cell past the pet and needs a direction other than zero to come to
        // an end. Leaving the grid means that the way is free.
        while (!stop.Item)
        {
            stop.Cell = stop.Cell + pet.GetDirection();
            const PetCell* cell = grid.Get(stop.Cell);
            if (!cell)
                return {};
            stop.Item = FindObstacle(*cell);
        }
        stop.Target = FindTarget(grid, stop.Cell);
    }
    if (!stop.Item || !stop.Target)
        return {};

    // A rigid item may be met at its right part. If its root is in column 4 and the pet meets it
    // in column 5, Cell.X becomes 4 and the two columns are 4 and 5. This comes after the target
    // search, which has to use the column that was met. Rigid shapes must belong to a
    // MultiZandorItem, as the cast is unchecked.
    stop.Columns = CountColumns(*stop.Item);
    if (stop.Columns > 1)
        stop.Cell.X = static_cast<const MultiZandorItem&>(*stop.Item).Root().GetCoordinate().X;
    // A coloured box behind a shield thus gets the colour and the hits of the shield, which has to
    // go first.
    stop.NeedsTime = stop.Target->Type == PetItemType::Totem && stop.Target->IsHidden();
    stop.NeedsKey = stop.Target->Type == PetItemType::LockObstacle;
    stop.TakesAllColumns = stop.Target->Type == PetItemType::BasicShield;
    stop.Color = HasColor(*stop.Target) ? stop.Target->Color : GridColor::None;
    // What goes down may have got more than it needed.
    stop.Hits = stop.NeedsKey ? 0 : std::max(CountHits(*stop.Target, stop.Cell.Y), 0);
    return stop;
}

} // namespace Vorsk::Switcher

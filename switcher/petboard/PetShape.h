#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/board/PetItemType.h"

#include <span>

namespace Vorsk::Switcher
{

class PetGrid;

// A place on the path: a cell and the slot in its stack.
struct PetSlot
{
    GridCoordinate Cell;
    int Slot = 0;

    constexpr PetSlot operator+(PetSlot other) const { return {Cell + other.Cell, Slot + other.Slot}; }
    constexpr PetSlot operator-(PetSlot other) const { return {Cell - other.Cell, Slot - other.Slot}; }
    constexpr bool operator==(const PetSlot&) const = default;
};

// The shape of an item that covers several cells: where its parts stand, seen from the parent.
struct PetShape
{
    std::span<const PetSlot> Parts;
    // All parts are there from the start and move together; a wall loses and regrows its lower ones.
    bool IsRigid = true;
};

// Null for a kind that covers one cell.
const PetShape* GetShape(PetItemType type);

// Joins the parts of all items that cover several cells.
void LinkMultiCellItems(PetGrid& grid);

} // namespace Vorsk::Switcher

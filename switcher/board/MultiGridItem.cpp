/*
 * Links the four items of a 2 x 2 block and sends each operation to the one that heads it.
 * Children hand operations to their parent, which may drop repeated hits of one group before it
 * reacts. The free functions work from the item types on the grid alone, so they need no links to
 * be set.
 */
#include "switcher/board/MultiGridItem.h"

#include "switcher/board/CellGrid.h"

#include <algorithm>

namespace Vorsk::Switcher
{

namespace
{

bool HoldsType(const CellGrid& grid, GridCoordinate coordinate, GridItemType type)
{
    const GridItem* item = grid.GetItem(coordinate);
    return item && item->Type == type;
}

} // namespace

void MultiGridItem::AddChild(MultiGridItem& child, GridCoordinate coordinate)
{
    Children.push_back(coordinate);
    child.Parent = this;
}

void MultiGridItem::FlipChildCoords(int width, int height)
{
    // Both axes are reversed: on a 9 x 9 board (2, 3) becomes (6, 5).
    for (GridCoordinate& child : Children)
        child = {width - 1 - child.X, height - 1 - child.Y};
}

void MultiGridItem::InverseParent(CellGrid& grid)
{
    // With this item at (4, 2) the corner is (5, 2), and the new block is looked for at (5, 2),
    // (4, 2), (5, 1) and (4, 1).
    const GridCoordinate corner = ToGridCoord(Position).Right();
    auto* parent = dynamic_cast<MultiGridItem*>(grid.GetItem(corner));
    if (!parent)
        return;
    Parent = parent;
    Children.clear();

    // The new parent heads its block without a parent of its own; it stands at the upper right.
    parent->Parent = nullptr;
    parent->Children.clear();
    for (const GridCoordinate delta : Block)
        if (HoldsType(grid, corner - delta, parent->Type))
            parent->Children.push_back(corner - delta);
}

Engine::Task<> MultiGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    // A parent may have itself as Parent; without the second test it would call itself forever.
    if (Parent && Parent != this)
    {
        operation.Data = {};
        return Parent->InteractAsync(operation, context);
    }
    // Operations with index -1 belong to no group, so each of them gets a reaction.
    if (OneInteractionPerIndex && operation.GroupIndex != -1)
    {
        if (std::ranges::find(_interactedGroups, operation.GroupIndex) != _interactedGroups.end())
            return GridItem::InteractAsync(operation, context);
        // Noted before the reaction starts, so that a further hit of the group is recognised even
        // while the first is still being handled.
        _interactedGroups.push_back(operation.GroupIndex);
    }
    return MultiInteractAsync(operation, context);
}

Engine::Task<> MultiGridItem::MultiInteractAsync(ItemOperation, IInteractionContext&)
{
    co_return;
}

MultiGridItem* FindBlockParent(const CellGrid& grid, GridCoordinate coordinate)
{
    const GridItem* item = grid.GetItem(coordinate);
    if (!item)
        return nullptr;
    for (const GridCoordinate delta : MultiGridItem::Block)
    {
        // The cell may be any of the four parts, so each possible lower left corner is tried: for
        // (4, 3) these are (4, 3), (3, 3), (4, 2) and (3, 2). The first complete square wins.
        const GridCoordinate corner = coordinate - delta;
        const bool isComplete = std::ranges::all_of(MultiGridItem::Block, [&](GridCoordinate part)
                                                    { return HoldsType(grid, corner + part, item->Type); });
        if (isComplete)
            return dynamic_cast<MultiGridItem*>(grid.GetItem(corner));
    }
    return nullptr;
}

std::vector<GridCoordinate> FindBlockCells(const CellGrid& grid, GridCoordinate coordinate)
{
    std::vector<GridCoordinate> cells;
    // Without an item here the result is empty; otherwise it holds at least this cell.
    const GridItem* item = grid.GetItem(coordinate);
    for (const GridCoordinate delta : MultiGridItem::Block)
        if (item && HoldsType(grid, coordinate + delta, item->Type))
            cells.push_back(coordinate + delta);
    return cells;
}

} // namespace Vorsk::Switcher

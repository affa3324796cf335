#pragma once

#include "switcher/board/GridItem.h"

#include <array>
#include <vector>

namespace Vorsk::Switcher
{

class CellGrid;

// An item that covers a block of 2 x 2 cells. Each cell holds an item of its own; one of them, the parent,
// has the health and the behaviour, and the others hand every operation on to it.
class MultiGridItem : public GridItem
{
public:
    static constexpr std::array<GridCoordinate, 4> Block{GridCoordinate{0, 0}, {1, 0}, {0, 1}, {1, 1}};

    using GridItem::GridItem;

    // All four items of a block have the parent as Parent, itself included.
    MultiGridItem* Parent = nullptr;
    // The parent's block, its own cell first; empty on the others.
    std::vector<GridCoordinate> Children;

    bool IsChild() const { return Parent != nullptr; }
    bool HasChildren() const { return !Children.empty(); }

    void AddChild(MultiGridItem& child, GridCoordinate coordinate);

    // After the board was turned upside down.
    void FlipChildCoords(int width, int height);
    // After the board was mirrored: the item to the right takes over as parent.
    void InverseParent(CellGrid& grid);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) final;

protected:
    // The parent's reaction to an operation on any cell of its block.
    virtual Engine::Task<> MultiInteractAsync(ItemOperation operation, IInteractionContext& context);

    // React once to all hits of one action, however many of the four cells it reaches.
    bool OneInteractionPerIndex = false;

private:
    std::vector<int> _interactedGroups;
};

// The item that heads the complete block to which the item at a cell belongs, or null.
MultiGridItem* FindBlockParent(const CellGrid& grid, GridCoordinate coordinate);
// The cells of the block to the upper right of a cell that hold items of its type.
std::vector<GridCoordinate> FindBlockCells(const CellGrid& grid, GridCoordinate coordinate);

} // namespace Vorsk::Switcher

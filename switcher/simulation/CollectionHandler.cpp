/*
 * Turns collected pieces into progress on the covers and opens a cover's curtains when its count
 * runs out. The position of a cover in the list is its identity: a curtain's Index refers to it,
 * both when PostViewInit links the counting curtains and when Open searches the grid. CollectItem
 * charges each piece to one cover at most, then starts the curtains' own asynchronous interaction
 * through the context.
 */
#include "switcher/simulation/CollectionHandler.h"

#include "switcher/board/CellGrid.h"
#include "switcher/items/CurtainGridItem.h"
#include "switcher/items/IInteractionContext.h"

#include <algorithm>

namespace Vorsk::Switcher
{

CollectionHandler::CollectionHandler(CellGrid& grid, std::vector<LevelCovers> covers,
                                     IInteractionContext& context)
    : _grid(grid)
    , _context(context)
{
    // The order is kept, because a curtain finds its cover by this position.
    for (const LevelCovers& cover : covers)
        _covers.push_back({cover, false, nullptr});
}

void CollectionHandler::PostViewInit()
{
    for (int index = 0; index < _grid.CellCount(); ++index)
    {
        // A cell with a different overlay, or with none, gives null here and is skipped below.
        auto* curtain = dynamic_cast<CurtainGridItem*>(_grid.GetAtIndex(index).Overlay);
        // A level may hold more groups of curtains than covers; those stay closed and count nothing.
        if (!curtain || !curtain->CounterItem || curtain->Index >= static_cast<int>(_covers.size()))
            continue;
        Cover& cover = _covers[curtain->Index];
        cover.Counter = curtain;
        curtain->SetCounter(cover.Covers.Amount);
    }
}

void CollectionHandler::CollectItem(GridItemType type, GridColor color, GridCoordinate coordinate)
{
    if (type != GridItemType::Piece)
        return;
    // Of the unfinished covers in this colour the lowest Prio wins, and a tie goes to the earlier
    // one. With Prio 2 and 1 the second cover gets the piece, and the first waits until that one
    // is completed.
    Cover* chosen = nullptr;
    for (Cover& cover : _covers)
        if (!cover.IsCompleted && cover.Covers.Color == color &&
            (!chosen || cover.Covers.Prio < chosen->Covers.Prio))
            chosen = &cover;
    if (!chosen)
        return;
    // Lowered before the counter is told, so the curtain receives the number still wanted.
    --chosen->Covers.Amount;
    if (chosen->Counter)
        chosen->Counter->ItemCollected(color, coordinate, chosen->Covers.Amount, _context);
    if (chosen->Covers.Amount <= 0)
    {
        chosen->IsCompleted = true;
        Open(static_cast<std::size_t>(chosen - _covers.data()));
    }
}

bool CollectionHandler::CanBeCollected(GridColor color) const
{
    return std::ranges::any_of(_covers, [color](const Cover& cover)
                               { return !cover.IsCompleted && cover.Covers.Color == color; });
}

GridColor CollectionHandler::GetCollectableColor() const
{
    // Goes by list order, not by Prio as CollectItem does.
    const auto open =
        std::ranges::find_if(_covers, [](const Cover& cover) { return cover.Covers.Amount >= 1; });
    return open == _covers.end() ? GridColor::None : open->Covers.Color;
}

void CollectionHandler::Open(std::size_t index)
{
    for (int cell = 0; cell < _grid.CellCount(); ++cell)
    {
        auto* curtain = dynamic_cast<CurtainGridItem*>(_grid.GetAtIndex(cell).Overlay);
        // Both index and colour must match, so a curtain that shares the index but has another
        // colour stays shut.
        if (!curtain || curtain->Index != static_cast<int>(index) ||
            curtain->Color != _covers[index].Covers.Color)
            continue;
        const GridCoordinate place = GridCoordinate::GetCoord(cell, _grid.Width());
        ItemOperation open{GridItemOp::CollectionCompleted, place, nullptr, place, -1, {}};
        _context.Start(curtain->InteractAsync(open, _context));
    }
}

} // namespace Vorsk::Switcher

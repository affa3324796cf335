#include "switcher/board/ColorSnapshot.h"

namespace Vorsk::Switcher
{

namespace
{

GridColor GetMatchableColor(const GridCell& cell)
{
    constexpr GridItemState busy = GridItemState::Swapping | GridItemState::SwappingBack |
                                   GridItemState::MarkedForRemoval | GridItemState::Active |
                                   GridItemState::Falling | GridItemState::TargetedByColorBomb |
                                   GridItemState::PrebookedByItem;
    const GridItem* item = cell.Item;
    const bool matches =
        item && item->IsPiece() && !cell.IsVoid() && !cell.Overlay && !HasAny(item->State, busy);
    return matches ? item->Color : GridColor::None;
}

} // namespace

ColorSnapshot::ColorSnapshot(const CellGrid& grid)
    : _width(grid.Width())
    , _height(grid.Height())
{
    for (int index = 0; index < grid.CellCount(); ++index)
        _colors[index] = GetMatchableColor(grid.GetAtIndex(index));
}

} // namespace Vorsk::Switcher

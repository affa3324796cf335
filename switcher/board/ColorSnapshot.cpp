#include "switcher/board/ColorSnapshot.h"

#include <algorithm>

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
    std::fill_n(_colors.begin(), GetIndex(0, _height + Rim), GridColor::None);
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x)
            _colors[GetIndex(x, y)] = GetMatchableColor(*grid.Get(x, y));
}

} // namespace Vorsk::Switcher

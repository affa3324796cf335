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
        std::transform(grid.Get(0, y), grid.Get(0, y) + _width, &_colors[GetIndex(0, y)], GetMatchableColor);
}

// Without a branch, so that the compiler takes many cells in one step.
bool ColorSnapshot::HoldsMatch() const
{
    bool holds = false;
    for (int index = GetIndex(0, 0); index < GetIndex(0, _height); ++index)
    {
        const GridColor* cell = &_colors[index];
        const GridColor* above = cell + RowLength;
        const bool right = cell[1] == *cell;
        const bool up = *above == *cell;
        const bool inRow = right & (cell[2] == *cell);
        const bool inColumn = up & (above[RowLength] == *cell);
        const bool inSquare = right & up & (above[1] == *cell);
        holds |= (*cell != GridColor::None) & (inRow | inColumn | inSquare);
    }
    return holds;
}

bool ColorSnapshot::IsInMatch(GridCoordinate cell) const
{
    const GridColor* place = &_colors[GetIndex(cell.X, cell.Y)];
    const GridColor color = *place;
    if (color == GridColor::None)
        return false;
    const auto isSame = [&](int right, int up) { return place[right + up * RowLength] == color; };
    const bool left = isSame(-1, 0);
    const bool right = isSame(1, 0);
    const bool up = isSame(0, 1);
    const bool down = isSame(0, -1);
    return (left && (right || isSame(-2, 0))) || (right && isSame(2, 0)) || (down && (up || isSame(0, -2))) ||
           (up && isSame(0, 2)) || (up && ((left && isSame(-1, 1)) || (right && isSame(1, 1)))) ||
           (down && ((left && isSame(-1, -1)) || (right && isSame(1, -1))));
}

} // namespace Vorsk::Switcher

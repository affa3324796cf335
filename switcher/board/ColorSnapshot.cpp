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
    if (!cell.Item)
        return GridColor::None;
    // Without a branch, which no processor could guess while pieces fall.
    const GridColor color = cell.Item->Color;
    const bool isPiece = cell.Item->IsPiece();
    const bool isBusy = HasAny(cell.Item->State, busy);
    const bool isOpen = cell.IsSwappable();
    return (isPiece & isOpen & !isBusy) ? color : GridColor::None;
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

// Without a branch, too.
ColorSnapshot::MatchingSwaps::MatchingSwaps(const ColorSnapshot& colors)
{
    const bool holdsMatch = colors.HoldsMatch();
    // What arrives leaves another colour behind it, so it matches only ahead and to its sides.
    const auto matchesOnArrival = [](const GridColor* place, GridColor color, int ahead, int side)
    {
        const auto isSame = [&](int offset) { return place[offset] == color; };
        const bool front = isSame(ahead);
        const bool left = isSame(-side);
        const bool right = isSame(side);
        const bool second = isSame(2 * ahead);
        const bool secondLeft = isSame(-2 * side);
        const bool secondRight = isSame(2 * side);
        const bool frontLeft = isSame(ahead - side);
        const bool frontRight = isSame(ahead + side);
        const bool inLine = (front & second) | (left & right) | (left & secondLeft) | (right & secondRight);
        const bool inSquare = front & ((left & frontLeft) | (right & frontRight));
        return (color != GridColor::None) & (inLine | inSquare);
    };
    const auto mark = [&](std::array<bool, Size>& swaps, int rows, int ahead, int side)
    {
        for (int index = GetIndex(0, 0); index < GetIndex(0, rows); ++index)
        {
            const GridColor* cell = &colors._colors[index];
            const GridColor* neighbour = cell + ahead;
            const bool there = matchesOnArrival(neighbour, *cell, ahead, side);
            const bool here = matchesOnArrival(cell, *neighbour, -ahead, side);
            const bool already = holdsMatch & (*cell == *neighbour);
            swaps[index] = there | here | already;
        }
    };
    mark(_toTheRight, colors._height, 1, RowLength);
    mark(_upwards, colors._height - 1, RowLength, 1);
}

} // namespace Vorsk::Switcher

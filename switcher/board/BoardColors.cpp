#include "switcher/board/BoardColors.h"

#include <algorithm>

namespace Vorsk::Switcher
{

BoardColors::BoardColors(int width, int height)
    : _width(width)
    , _height(height)
{
    _colors.fill(GridColor::None);
}

// Without a branch, so that the compiler takes many cells in one step.
BoardColors::Beginnings::Beginnings(const BoardColors& colors)
{
    bool hasAny = false;
    for (int index = GetIndex(0, 0); index < GetIndex(0, colors._height); ++index)
    {
        const GridColor* cell = &colors._colors[index];
        const GridColor* above = cell + RowLength;
        const bool isPiece = *cell != GridColor::None;
        const bool right = cell[1] == *cell;
        const bool up = *above == *cell;
        const bool toTheRight = isPiece & right & (cell[2] == *cell);
        const bool upwards = isPiece & up & (above[RowLength] == *cell);
        const bool square = isPiece & right & up & (above[1] == *cell);
        _toTheRight[index] = toTheRight;
        _upwards[index] = upwards;
        _squares[index] = square;
        hasAny |= toTheRight | upwards | square;
    }
    _hasAny = hasAny;
}

// Without a branch, too.
BoardColors::MatchingSwaps::MatchingSwaps(const BoardColors& colors)
{
    const bool holdsMatch = Beginnings(colors).HasAny();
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

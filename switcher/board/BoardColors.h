#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"

#include <algorithm>
#include <array>
#include <utility>

namespace Vorsk::Switcher
{

// The colours of the pieces that may match now, and None for everything else. The board keeps them ready, and
// searches work on them or on a copy, so that trying a swap touches no cell and no item. They may look two
// cells beyond the board, where there is None.
class BoardColors
{
public:
    static constexpr int MaxWidth = 9;
    static constexpr int MaxHeight = 127;

    class Beginnings;
    class MatchingSwaps;

    BoardColors(int width, int height);

    int Width() const { return _width; }
    int Height() const { return _height; }

    GridColor At(int x, int y) const { return _colors[GetIndex(x, y)]; }
    GridColor At(GridCoordinate coordinate) const { return At(coordinate.X, coordinate.Y); }
    void Set(int x, int y, GridColor color) { _colors[GetIndex(x, y)] = color; }

    void Swap(GridCoordinate a, GridCoordinate b) { std::swap(_colors[GetIndex(a)], _colors[GetIndex(b)]); }

private:
    static constexpr int Rim = 2;
    static constexpr int RowLength = MaxWidth + Rim; // right of a row is left of the next
    static constexpr int Size = RowLength * (MaxHeight + 2 * Rim) + Rim;

    static int GetIndex(int x, int y) { return Rim + x + (Rim + y) * RowLength; }
    static int GetIndex(GridCoordinate coordinate) { return GetIndex(coordinate.X, coordinate.Y); }

    int _width;
    int _height;
    std::array<GridColor, Size> _colors;
};

// The left or lower ends of all lines of three, and the lower left corners of all squares, found at once.
class BoardColors::Beginnings
{
public:
    explicit Beginnings(const BoardColors& colors);

    bool HasAny() const { return _hasAny; }
    bool HasLineToTheRight(int x, int y) const { return _toTheRight[GetIndex(x, y)]; }
    bool HasLineUpwards(int x, int y) const { return _upwards[GetIndex(x, y)]; }
    bool HasSquare(int x, int y) const { return _squares[GetIndex(x, y)]; }

private:
    std::array<bool, Size> _toTheRight;
    std::array<bool, Size> _upwards;
    std::array<bool, Size> _squares;
    bool _hasAny;
};

// The swaps of two neighbours that put one of them into a match, found all at once. On a board that holds a
// match already, those of two equal pieces count too.
class BoardColors::MatchingSwaps
{
public:
    explicit MatchingSwaps(const BoardColors& colors);

    bool Contains(GridCoordinate cell, GridCoordinate neighbour) const
    {
        const int first = std::min(GetIndex(cell), GetIndex(neighbour));
        return (cell.Y == neighbour.Y ? _toTheRight : _upwards)[first];
    }

private:
    // By the left or lower one of the two cells.
    std::array<bool, Size> _toTheRight;
    std::array<bool, Size> _upwards;
};

} // namespace Vorsk::Switcher

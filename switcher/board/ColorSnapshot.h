#pragma once

#include "switcher/board/CellGrid.h"

#include <algorithm>
#include <array>
#include <utility>

namespace Vorsk::Switcher
{

// The colours of the pieces that may match now, and None for everything else. Searches work on this small
// copy, so that trying a swap touches no cell and no item. They may look two cells beyond the board, where
// there is None.
class ColorSnapshot
{
public:
    class MatchingSwaps;

    explicit ColorSnapshot(const CellGrid& grid);

    int Width() const { return _width; }
    int Height() const { return _height; }

    GridColor At(int x, int y) const { return _colors[GetIndex(x, y)]; }
    GridColor At(GridCoordinate coordinate) const { return At(coordinate.X, coordinate.Y); }

    // Whether three of a colour lie in a line, or four in a square. Most boards hold no match, and this tells
    // it sooner than a search does.
    bool HoldsMatch() const;

    void Swap(GridCoordinate a, GridCoordinate b)
    {
        std::swap(_colors[GetIndex(a.X, a.Y)], _colors[GetIndex(b.X, b.Y)]);
    }

private:
    static constexpr int Rim = 2;
    static constexpr int RowLength = CellGrid::MaxWidth + Rim; // right of a row is left of the next
    static constexpr int Size = RowLength * (CellGrid::MaxHeight + 2 * Rim) + Rim;

    static int GetIndex(int x, int y) { return Rim + x + (Rim + y) * RowLength; }
    static int GetIndex(GridCoordinate coordinate) { return GetIndex(coordinate.X, coordinate.Y); }

    int _width;
    int _height;
    std::array<GridColor, Size> _colors;
};

// The swaps of two neighbours that put one of them into a match, found all at once. On a board that holds a
// match already, those of two equal pieces count too.
class ColorSnapshot::MatchingSwaps
{
public:
    explicit MatchingSwaps(const ColorSnapshot& colors);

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

#pragma once

#include "switcher/board/CellGrid.h"

#include <array>

namespace Vorsk::Switcher
{

// The colours of the pieces that may match now, and None for everything else. Searches work on this small
// copy, so that trying a swap touches no cell and no item. They may look two cells beyond the board, where
// there is None.
class ColorSnapshot
{
public:
    explicit ColorSnapshot(const CellGrid& grid);

    int Width() const { return _width; }
    int Height() const { return _height; }

    GridColor At(int x, int y) const { return _colors[GetIndex(x, y)]; }
    GridColor At(GridCoordinate coordinate) const { return At(coordinate.X, coordinate.Y); }

    // Whether three of a colour lie in a line, or four in a square. Most boards hold no match, and this tells
    // it sooner than a search does.
    bool HoldsMatch() const;
    // The same for one cell.
    bool IsInMatch(GridCoordinate cell) const;

    void Swap(GridCoordinate a, GridCoordinate b)
    {
        std::swap(_colors[GetIndex(a.X, a.Y)], _colors[GetIndex(b.X, b.Y)]);
    }

private:
    static constexpr int Rim = 2;
    static constexpr int RowLength = CellGrid::MaxWidth + Rim; // right of a row is left of the next

    static int GetIndex(int x, int y) { return Rim + x + (Rim + y) * RowLength; }

    int _width;
    int _height;
    std::array<GridColor, RowLength*(CellGrid::MaxHeight + 2 * Rim) + Rim> _colors;
};

} // namespace Vorsk::Switcher

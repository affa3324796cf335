#pragma once

#include "switcher/board/CellGrid.h"

#include <array>

namespace Vorsk::Switcher
{

// The colours of the pieces that may match now, and None for everything else. Searches work on this small
// copy, so that trying a swap touches no cell and no item.
class ColorSnapshot
{
public:
    explicit ColorSnapshot(const CellGrid& grid);

    int Width() const { return _width; }
    int Height() const { return _height; }

    // None outside the board.
    GridColor At(int x, int y) const
    {
        return x >= 0 && x < _width && y >= 0 && y < _height ? _colors[x + y * _width] : GridColor::None;
    }
    GridColor At(GridCoordinate coordinate) const { return At(coordinate.X, coordinate.Y); }

    void Swap(GridCoordinate a, GridCoordinate b)
    {
        std::swap(_colors[a.GetIndex(_width)], _colors[b.GetIndex(_width)]);
    }

private:
    int _width;
    int _height;
    std::array<GridColor, CellGrid::MaxWidth * CellGrid::MaxHeight> _colors;
};

} // namespace Vorsk::Switcher

#pragma once

#include "switcher/petboard/PetCell.h"

#include <vector>

namespace Vorsk::Switcher
{

class PetItemFactory;
struct PetGridData;

// The pet board: at most 9 columns and 4 rows, row 0 next to the match-3 board. The pet walks along one row.
class PetGrid
{
public:
    static constexpr int MaxWidth = 9;
    static constexpr int MaxHeight = 4;

    PetGrid(int width, int height);

    int Width() const { return _width; }
    int Height() const { return _height; }

    // Null outside.
    PetCell* Get(GridCoordinate coordinate) { return Get(coordinate.X, coordinate.Y); }
    const PetCell* Get(GridCoordinate coordinate) const { return Get(coordinate.X, coordinate.Y); }
    PetCell* Get(int x, int y) { return IsInsideGrid(x, y) ? &_cells[x + _width * y] : nullptr; }
    const PetCell* Get(int x, int y) const { return IsInsideGrid(x, y) ? &_cells[x + _width * y] : nullptr; }

    bool IsInside(int x) const { return x >= 0 && x < _width; }
    bool IsInsideGrid(int x, int y) const { return IsInside(x) && y >= 0 && y < _height; }

    // Mirrored for the end-of-content show, before the level starts.
    void InverseForEoC();

private:
    int _width;
    int _height;
    std::vector<PetCell> _cells; // row by row from the bottom
};

// The pet board of a level file with the parts of large items joined. An item that nobody can make is an
// error.
PetGrid BuildPetGrid(const PetGridData& data, PetItemFactory& items);

// The way back. The level's settings are the caller's.
PetGridData FromPetGrid(const PetGrid& grid);

} // namespace Vorsk::Switcher

#pragma once

#include "engine/base/Rounding.h"
#include "switcher/board/BoardColors.h"
#include "switcher/board/GridCell.h"
#include "switcher/board/GridCoordinate.h"

#include <bitset>
#include <string>
#include <utility>
#include <vector>

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Switcher
{

// The board of one level: 1 to 9 columns of visible rows, and extra rows above them in which entering items
// exist before they drop into view. `Get` sees the visible rows, `GetFullGrid` all of them; both answer null
// outside.
class CellGrid
{
public:
    static constexpr int MaxWidth = BoardColors::MaxWidth;
    static constexpr int MaxHeight = BoardColors::MaxHeight;

    // All cells are void at first.
    CellGrid(int width, int height, int extraHeight);

    int Width() const { return _width; }
    int Height() const { return _height; }
    int FullHeight() const { return _fullHeight; }
    int CellCount() const { return _width * _height; }

    const GridCell* Get(GridCoordinate coordinate) const { return Get(coordinate.X, coordinate.Y); }
    const GridCell* Get(int x, int y) const { return IsInsideGrid(x, y) ? &_cells[x + _width * y] : nullptr; }
    const GridCell* GetFullGrid(GridCoordinate coordinate) const
    {
        return GetFullGrid(coordinate.X, coordinate.Y);
    }
    const GridCell* GetFullGrid(int x, int y) const
    {
        return IsInsideFullGrid(x, y) ? &_cells[x + _width * y] : nullptr;
    }

    bool IsInsideGrid(GridCoordinate coordinate) const { return IsInsideGrid(coordinate.X, coordinate.Y); }
    bool IsInsideGrid(int x, int y) const { return IsBelow(x, _width) && IsBelow(y, _height); }
    bool IsInsideFullGrid(GridCoordinate coordinate) const
    {
        return IsInsideFullGrid(coordinate.X, coordinate.Y);
    }
    bool IsInsideFullGrid(int x, int y) const { return IsBelow(x, _width) && IsBelow(y, _fullHeight); }

    // The item layer of a visible cell.
    GridItem* GetItem(GridCoordinate coordinate) const
    {
        const GridCell* cell = Get(coordinate);
        return cell ? cell->Item : nullptr;
    }

    // Row by row from the bottom, over all rows. An index outside is an error.
    const GridCell& GetAtIndex(int index) const;

    // Whoever changes a cell asks for it here, each time anew: so what rests knows when to look again. Null
    // outside all rows.
    GridCell* Edit(GridCoordinate coordinate)
    {
        if (!IsInsideFullGrid(coordinate))
            return nullptr;
        NoteChange(coordinate.X);
        return &_cells[coordinate.GetIndex(_width)];
    }
    // One of this board.
    GridCell& Edit(const GridCell& cell)
    {
        const auto index = &cell - _cells.data();
        NoteChange(static_cast<int>(index % _width));
        return _cells[index];
    }

    // Columns in which a cell has changed, or an item moved or waits for something.
    using Columns = std::bitset<MaxWidth>;
    const Columns& ChangedColumns() const { return _changedColumns; }
    void NoteChange(int column)
    {
        _changedColumns[column] = true;
        _recoloredColumns[column] = true;
    }
    // Whoever takes them deals with the changes.
    Columns TakeChangedColumns() { return std::exchange(_changedColumns, {}); }

    // What the searches for matches read. It is good until the next change.
    const BoardColors& GetColors() const;
    // A busy piece matches with nothing, so the board must hear of it.
    void SetStateOnItem(GridItem& item, GridItemState state)
    {
        item._state |= state;
        NoteColor(item);
    }
    void ClearStateOnItem(GridItem& item, GridItemState state)
    {
        item._state &= ~state;
        NoteColor(item);
    }

    void SetStateOnCell(GridCoordinate coordinate, GridCellState state, const GridItem* item)
    {
        if (GridCell* cell = Edit(coordinate))
            cell->SetState(state, item);
    }
    void ClearStateOnCell(GridCoordinate coordinate, GridCellState state)
    {
        if (GridCell* cell = Edit(coordinate))
            cell->ClearState(state);
    }

    struct FoundCell
    {
        const GridCell* Cell = nullptr;
        GridCoordinate Coordinate = GridCoordinate::Null; // where the item's position says it is
    };
    // The cell that holds the item in any layer. An item whose position lies outside the visible rows is not
    // found.
    FoundCell FindItemCell(const GridItem* item) const;

    // For level tools, which write the board and build it anew: what it has keeps its place, new cells are
    // empty, and there are as many rows above it as on it.
    void Resize(int newWidth, int newHeight);
    // The same for a narrower board, without its first column.
    void ResizeFromLeft(int newWidth, int newHeight);

    // A level with a pet board is played upside down.
    void FlipGrid();
    // ...and in the end-of-content show also mirrored.
    void InverseForEoC();

    // The row in which a column receives items from the pet board.
    int GetPetValidSpawnPosition(int x) const;

    // One line a row, from the top; see the .cpp for the letters.
    std::string ToString() const;

private:
    // And not negative: such numbers are the largest without a sign.
    static bool IsBelow(int value, int limit)
    {
        return static_cast<unsigned>(value) < static_cast<unsigned>(limit);
    }

    void NoteColor(const GridItem& item)
    {
        if (const int column = Engine::RoundHalfToEven(item.Position.x); IsBelow(column, _width))
            _recoloredColumns[column] = true;
    }
    void Rebuild(int newWidth, int newHeight, int firstColumn, int keptRows);

    int _width;
    int _height;
    int _fullHeight;
    std::vector<GridCell> _cells;
    Columns _changedColumns = Columns().set();
    mutable BoardColors _colors;
    mutable Columns _recoloredColumns = Columns().set(); // since the colours were read last
};

} // namespace Vorsk::Switcher

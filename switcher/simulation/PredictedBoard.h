#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"

#include <optional>
#include <vector>

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Switcher
{

class CellGrid;
class SpawnerGrid;
class SpawnerItem;

// How the board will look once everything has fallen and the columns have dropped what they hold ready.
class PredictedBoard
{
public:
    // Takes empty entries off the spawners' queues on the way.
    PredictedBoard(const CellGrid& grid, SpawnerGrid& spawners);

    // A colour for the lowest cell of a column that stays empty, one that completes no line where there is
    // one. Nothing for a full column.
    std::optional<GridColor> ChooseColorFor(int column, const SpawnerItem& spawner,
                                            Core::RandomSource& random) const;

private:
    struct Cell
    {
        GridColor Color = GridColor::None;
        bool IsBlocked = false;

        bool IsFree() const { return !IsBlocked && Color == GridColor::None; }
    };

    Cell& At(int x, int y) { return _cells[x + _width * y]; }
    const Cell& At(int x, int y) const { return _cells[x + _width * y]; }
    bool HasColor(GridCoordinate coordinate, GridColor color) const;
    bool CompletesLine(GridCoordinate coordinate, GridColor color) const;
    void LetFall();
    void DropPrePlaced(int column, SpawnerItem& spawner);

    int _width;
    int _height;
    std::vector<Cell> _cells;
};

} // namespace Vorsk::Switcher

#pragma once

#include "switcher/board/CellGrid.h"
#include "switcher/board/GridCoordinate.h"

#include <functional>
#include <optional>
#include <unordered_set>
#include <utility>
#include <vector>

namespace Vorsk::Core
{
class RandomSource;
}

// Questions about a board. They look at the visible rows, from the bottom row up and in each row from the
// left; lists come out in that order, and random picks index them with one draw, or none when there is
// nothing to pick. So the order is part of a level's course.
namespace Vorsk::Switcher
{

using CoordinateSet = std::unordered_set<GridCoordinate>;

// What effects, thrown items and boosters may aim at: not being removed, not falling, under no overlay.
bool IsValidItem(const GridCell& cell);
bool IsValidPiece(const GridCell& cell);
bool HasAnyValidPiece(const CellGrid& grid);
bool CheckPositionForValidItem(const CellGrid& grid, GridCoordinate coordinate);

std::vector<GridItem*> GetItemsWhere(const CellGrid& grid,
                                     const std::function<bool(const GridItem&)>& condition);
std::vector<std::pair<GridItem*, GridCoordinate>>
GetItemsAndCoordsWhere(const CellGrid& grid, const std::function<bool(const GridItem&)>& condition);
// Each row from the right, and without what lies under an overlay.
std::vector<GridItem*> GetItemsWhereInvertedX(const CellGrid& grid,
                                              const std::function<bool(const GridItem&)>& condition);
std::vector<GridCoordinate> GetCoordinatesWhere(const CellGrid& grid,
                                                const std::function<bool(const GridItem&)>& condition);

bool AnyActiveColorBombs(const CellGrid& grid);
// Whether a tap or a swap sets off what lies there. Nobody sees what waits above the board.
bool CanFire(const CellGrid& grid, GridCoordinate coordinate);

GridItem* GetAnyPiece(const CellGrid& grid, Core::RandomSource& random);
GridCoordinate GetAnyPieceOfColor(const CellGrid& grid, Core::RandomSource& random, GridColor color);
GridCoordinate GetAnyValidItem(const CellGrid& grid, Core::RandomSource& random,
                               const CoordinateSet& ignored);
GridCoordinate GetAnyValidStoneThrowItem(const CellGrid& grid, Core::RandomSource& random,
                                         const CoordinateSet& ignored);
// A blocker; without one a base, and without that an overlay.
GridCoordinate GetBlockerTarget(const CellGrid& grid, Core::RandomSource& random,
                                const CoordinateSet& ignored);
// Any place of the board, with two draws or more. One must be left.
GridCoordinate GetRandomCoordinate(const CellGrid& grid, Core::RandomSource& random,
                                   const CoordinateSet& ignored);

// The straight neighbours on the board: right, up, left, down.
std::vector<GridCoordinate> GetAdjacentCoordinates(const CellGrid& grid, GridCoordinate from);
// The start, whatever it holds, and all that can be reached from it over cells that fit.
std::vector<GridCoordinate> FloodFill(const CellGrid& grid, GridCoordinate start,
                                      const std::function<bool(const GridCell&)>& fits);

// The colour of a piece that nothing else has claimed, or None. A falling piece counts.
GridColor GetFreePieceColor(const CellGrid& grid, GridCoordinate coordinate);
// The colour that free pieces share, None when there are no cells, and nothing when one differs, is no free
// piece or falls.
std::optional<GridColor> IsSameColorAndType(const CellGrid& grid,
                                            const std::vector<GridCoordinate>& coordinates);

// Nothing falls, swaps, goes off or leaves, and no cell waits for an item.
bool IsAtRest(const CellGrid& grid);

inline bool IsAtFloor(const CellGrid& grid, GridCoordinate coordinate)
{
    const GridCell* cell = grid.Get(coordinate);
    return cell && cell->IsFloor;
}
bool IsItemAboutToFall(const CellGrid& grid, GridCoordinate coordinate);

// Where the pet board may put a base or an overlay over the most suitable cells around a column, or Null. The
// offsets are pairs from the first to the second.
GridCoordinate GetSafeAreaForSpawn(const CellGrid& grid, GridCoordinate coordinate, GridItemType type,
                                   Engine::Vec2f width, Engine::Vec2f height, Core::RandomSource& random);
// The cells of a column that can take ice, the highest first.
std::vector<GridCoordinate> GetSafeIceAreaForSpawn(const CellGrid& grid, GridCoordinate coordinate);

// Marks that a board gets before a level starts.
void FillUpperGridWithCells(CellGrid& grid);
void UpdateFloorCells(CellGrid& grid);
void UpdateNonInteractableCells(CellGrid& grid);

} // namespace Vorsk::Switcher

#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"

#include <boost/container/small_vector.hpp>

#include <unordered_map>
#include <vector>

// What power-ups ask of the board before they act.
namespace Vorsk::Switcher
{

class CellGrid;
class GridItem;
class IInteractionContext;
struct Goal;

// How many missiles fly at an item. A block is booked under the item that has its health.
using MissileBookings = std::unordered_map<const GridItem*, int>;

// What a power-up of a type would hit from a cell, in the order of its cells. Any type without an area, also
// None, hits the cell alone.
using AffectedItems = boost::container::small_vector<GridItem*, 3>; // a cell's layers need no allocation
AffectedItems FetchItemsAffectedByPowerUp(const CellGrid& grid, GridCoordinate coordinate,
                                          GridItemType powerUp);

const GridItem& GetBookedItem(const GridItem& item);
int FetchBookedItems(const GridItem& item, const MissileBookings& missiles);
// Whether the missiles on their way destroy the item without any more.
bool IsItemOverbooked(const GridItem& item, const MissileBookings& missiles);

struct MissileTarget
{
    GridItem* Item = nullptr;
    std::vector<GridItem*> Items; // everything that the hit will reach
    GridCoordinate Coordinate{0, 0};
};
// The cell where a missile, alone or with another power-up, does most for the goals: one of the best, or any
// piece when no cell is worth a hit. Collected items that still fly to the goal display count for their
// goals.
MissileTarget GetCombinedMissileTarget(IInteractionContext& context, GridItemType carried,
                                       const std::vector<Goal>& goals, const MissileBookings& missiles,
                                       const std::vector<GridItemType>& flying);

// The colour of most free pieces, without those that other colour bombs have picked.
GridColor GetMostCommonColor(const CellGrid& grid);
std::vector<GridCoordinate> GetCoordinateOfPiecesWithColor(const CellGrid& grid, GridColor color);

} // namespace Vorsk::Switcher

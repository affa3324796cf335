#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/PetItemType.h"

#include <functional>
#include <optional>

// Items that arrive through the air: thrown in from the pet board, or from one cell to another. On their way
// they hold the cell where they will land, so that no two aim at the same.
namespace Vorsk::Switcher
{

class CellGrid;
class GridItem;
class IInteractionContext;
struct ItemOperation;

enum class FreeSpaceFindingMode
{
    StoneThrow, // lands in the place of an ordinary piece
    AnyItem     // settles over any item of a single cell
};

// Told where the item flies and for how many ticks; told again when it turns to another cell.
using OnFlight = std::function<void(GridCoordinate, int)>;

// Flies to a random cell, turns to another one when its own is taken, and is put there. `onAbsoluteKill`:
// there was no cell in the end.
void NormalMoveToCellPosition(IInteractionContext& context, FreeSpaceFindingMode mode, int ticks,
                              GridItem& item, OnFlight onSpawn, std::function<void()> onAbsoluteKill = {});

// A flight from the pet board: from, to, ticks, thrower.
using PetFlight = Engine::Event<GridCoordinate, GridCoordinate, int, PetItemType>;

// The same for an item that the pet board has thrown onto a piece.
void LandFromPetBoard(IInteractionContext& context, GridItem& item, const ItemOperation& thrown,
                      PetFlight& onSpawn, std::function<void()> onAbsoluteKill = {});

// What one item sends to a cell of the board.
struct SpawnFlight
{
    const GridItem& Spawner;
    int Ticks = 0;
    // Proposes a cell, any or one of a column (FindTargetInParentColumn). Asked until something has landed.
    std::function<GridCoordinate()> ValidCoord;
    OnFlight OnSpawn;
    // Puts it there. False when it couldn't land after all.
    std::function<Engine::Task<bool>(GridCoordinate)> Land;
    std::function<void()> OnHit = {}; // there was no cell in the end
    bool Snap = false; // keeps its cell from others on the way, and turns when it is lost all the same
};
Engine::Task<> SpawnAndMoveToCellPosition(IInteractionContext& context, SpawnFlight flight);

// Settles in the cell's overlay layer, or takes the place of the cell's item.
void InsertItemIntoGrid(IInteractionContext& context, GridItem& item, GridCoordinate target);

// Whether a flying item can land here in the place of a piece.
bool HoldsFreePiece(const CellGrid& grid, GridCoordinate target);

// The match-3 column that faces a column of the pet board.
int GetStartParentColumn(const CellGrid& grid, float petColumn);

struct ColumnSearch
{
    int Reach = 0;             // how many columns to either side may take the item instead
    bool MoveToBottom = false; // the highest free cell, from where the item falls; a random one otherwise
    bool ForceAllUntouchable =
        false; // in the item's own column, cells that others hold or cover are good enough
    int MinimumY = 0;
};
// Null when no column within reach has a place.
GridCoordinate FindTargetInParentColumn(IInteractionContext& context, int column, const ColumnSearch& search);

} // namespace Vorsk::Switcher

/*
 * Moves a claw by at most one column per Activation, lets its crate fall at the target column and
 * then leaves. InitialiseClaw has to come first, as it sets the direction and the target.
 * TakeTurnAsync replaces a target that has filled up, takes the step and reserves the landing cell
 * once it is the next column; at the target DropAsync takes over and starts CreateCrateAsync
 * beside itself. The flows share _landingCell, the cell held for the crate, and _preparingDrop,
 * which stops further turns and leaves the release of that cell to DropAsync.
 */
#include "switcher/petboard/ClawObstaclePetItem.h"

#include "core/Random.h"
#include "engine/base/Errors.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemFactory.h"
#include "switcher/petboard/PetItemManager.h"
#include "switcher/petboard/PlayerPetItem.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

// In seconds.
constexpr float moveDuration = 0.8333333f;
constexpr float dropToFleeDuration = 0.2835f;
// The crate appears 0.3835 s after the drop, while the claw stays for 0.2835 + 0.4 = 0.6835 s. So
// the cell is still reserved when the crate arrives.
constexpr float dropToCrateDuration = 0.3835f;
constexpr float fleeToExitDuration = 0.4f;

struct Crate
{
    ClawSpawnOptions Option;
    PetItemConfig Config; // of a claw that carries it from the start
    GridColor Color;
};

// Read in both directions: by Config when a claw is built, by Option when its crate is made.
constexpr Crate crates[] = {{ClawSpawnOptions::Box, PetItemConfig::Default, GridColor::None},
                            {ClawSpawnOptions::RedBox, PetItemConfig::Value0, GridColor::Red},
                            {ClawSpawnOptions::BlueBox, PetItemConfig::Value1, GridColor::Blue},
                            {ClawSpawnOptions::GreenBox, PetItemConfig::Value2, GridColor::Green},
                            {ClawSpawnOptions::YellowBox, PetItemConfig::Value3, GridColor::Yellow}};

template <class Value>
const Crate& FindCrate(Value Crate::*member, Value value, const char* parameter)
{
    const auto* crate = std::ranges::find(crates, value, member);
    // A value without a row throws, so a new config or option needs a row here before a claw can
    // use it.
    if (crate == std::end(crates))
        throw Engine::ArgumentOutOfRangeError(parameter, "No claw carries such a crate.");
    return *crate;
}

} // namespace

ClawObstaclePetItem::ClawObstaclePetItem(PetItemConfig config, GridColor color)
    : PetClaw(PetItemType::ClawObstacle, config, color)
    , ObstacleToSpawn(FindCrate(&Crate::Config, config, "config").Option)
{
}

void ClawObstaclePetItem::InitialiseClaw(IPetItemContext& context, ZandorItem& spawner,
                                         const ClawSpawnData* spawned, std::vector<int> legalColumns,
                                         GridCoordinate direction)
{
    _spawner = &spawner;
    Direction = direction;
    _legalPositions = std::move(legalColumns);
    _itemRemoved = context.GetPetItemManager().ItemRemovedFromGrid.Connect(
        [this]
        {
            // Something below the crate may have gone, so the view gets the new top item. The flag
            // is set only while a cell is reserved, which keeps _landingCell from being null here.
            if (_listenToDropUpdate && !IsStateSet(PetItemState::Removed))
                OnRePrepareDrop.Raise(_landingCell->GetTopPathItem());
        });
    if (spawned)
    {
        ObstacleToSpawn = spawned->ClawConfig;
        // Random is settled now rather than at the drop, because OnSpawn already tells the view
        // which crate hangs on the claw.
        if (ObstacleToSpawn == ClawSpawnOptions::Random)
            ObstacleToSpawn =
                crates[PickIndex(context.GetRandom(), static_cast<int>(std::size(crates)))].Option;
    }
    else
        DropColumnsBehind();
    ChooseTarget(GetCoordinate(), context);
}

void ClawObstaclePetItem::SwitchClawDirection(IPetItemContext& context, GridCoordinate direction,
                                              std::vector<int> legalColumns)
{
    // Returning here keeps the present target; going on would draw a new one at random.
    if (direction == Direction)
        return;
    Direction = direction;
    _legalPositions = std::move(legalColumns);
    DropColumnsBehind();
    ChooseTarget(GetCoordinate(), context);
    OnSwitchClawDirection.Raise();
}

// --- Where to

void ClawObstaclePetItem::DropColumnsBehind()
{
    // The product is positive only for columns ahead. At column 3 and moving left, column 5 gives
    // 2 * -1 = -2 and goes, while column 1 gives 2 and stays. The claw's own column gives 0 and
    // goes too.
    std::erase_if(_legalPositions,
                  [this](int column) { return (column - GetCoordinate().X) * Direction.X <= 0; });
}

void ClawObstaclePetItem::ChooseTarget(GridCoordinate from, IPetItemContext& context)
{
    // A random legal column is preferred. Once the list is empty, the nearest column ahead with
    // room is taken, which may be -1.
    TargetColumn =
        _legalPositions.empty()
            ? FindNextEmptySpot(context.GetPetGrid(), from)
            : _legalPositions[PickIndex(context.GetRandom(), static_cast<int>(_legalPositions.size()))];
}

// -1 when there is none.
int ClawObstaclePetItem::FindNextEmptySpot(const PetGrid& grid, GridCoordinate from) const
{
    // The search begins one step beyond the given place, so that place itself is never the answer.
    for (GridCoordinate place = from + Direction; grid.Get(place); place = place + Direction)
        if (!grid.Get(place)->IsPathFull())
            return place.X;
    return -1;
}

void ClawObstaclePetItem::PrepareDrop(PetCell& cell)
{
    Reserve(&cell);
    _listenToDropUpdate = true;
    OnPrepareDrop.Raise(cell.GetTopPathItem());
}

// A fleeing pet stays away from the reserved cell.
void ClawObstaclePetItem::Reserve(PetCell* cell)
{
    // The old cell is released before the new one is marked, so reserving the same cell twice
    // leaves it marked.
    if (_landingCell)
        _landingCell->ClearState(PetCellState::ToBeOccupied);
    _landingCell = cell;
    if (cell)
        cell->SetState(PetCellState::ToBeOccupied);
    else
        _listenToDropUpdate = false;
}

// --- What it does

Engine::Task<bool> ClawObstaclePetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    switch (operation.Op)
    {
    case PetItemOp::Spawn:
        co_await EnterAsync(operation.InteractingCoordinate, context);
        co_return false;
    case PetItemOp::Activation:
        co_await TakeTurnAsync(context);
        co_return false;
    case PetItemOp::Damage:
        // Before the drop a destroyed claw has to free its cell here. Once the drop has begun the
        // crate still falls, so the cell stays reserved until DropAsync ends.
        if (TakeHit(operation, context) && !_preparingDrop)
            Reserve(nullptr);
        co_return true;
    default:
        co_return false;
    }
}

Engine::Task<> ClawObstaclePetItem::EnterAsync(GridCoordinate cell, IPetItemContext& context)
{
    OnSpawn.Raise(ObstacleToSpawn, cell);
    context.AddItemToGrid(cell, *this);
    co_await context.WaitFor(moveDuration);
}

Engine::Task<> ClawObstaclePetItem::TakeTurnAsync(IPetItemContext& context)
{
    // The drop spans several waits, and a further Activation in that time must not move the claw
    // or start a second drop.
    if (Health < 1 || _preparingDrop)
        co_return;
    PetGrid& grid = context.GetPetGrid();
    const GridCoordinate place = GetCoordinate();
    const GridCoordinate target(TargetColumn, place.Y);
    // A claw that is already over its target stays in place and goes straight to the drop.
    const GridCoordinate next = place.X == TargetColumn ? target : place + Direction;

    if (const PetCell* cell = grid.Get(target); !cell || cell->IsPathFull())
    {
        OnAbortDrop.Raise();
        DropColumnsBehind();
        // A replacement target may be neither an outer column nor a full one. FindNextEmptySpot
        // does not leave out the outer columns, so they can still be reached through it.
        std::erase_if(_legalPositions,
                      [&](int column) {
                          return column == 0 || column == PetGrid::MaxWidth - 1 ||
                                 grid.Get(column, place.Y)->IsPathFull();
                      });
        Reserve(nullptr);
        // A full target is where the search goes on, so the columns before it are passed over. If
        // the target is not on the grid, the search starts from the claw.
        ChooseTarget(cell ? target : place, context);
        if (TargetColumn == -1)
        {
            Leave(context);
            co_return;
        }
        // The step below may already bring the claw next to its new target: with next at 3 and
        // moving right, target 4 is prepared now.
        if (next.X + Direction.X == TargetColumn)
            PrepareDrop(*grid.Get(TargetColumn, next.Y));
    }

    PetCell& cell = *grid.Get(next);
    // Another item above the next cell blocks the step, and the turn ends. The claw itself is
    // allowed there, for the case that it does not move.
    if (cell.Above && cell.Above != this)
        co_return;
    PlaceAt(next);
    OnMove.Raise(next);
    context.RemoveAndMoveToPositionInGrid(next, *this);
    if (next.X == TargetColumn)
    {
        // Set before the first wait, so that a hit or an Activation during it finds the drop under
        // way.
        _preparingDrop = true;
        co_await DropAsync(next, context);
    }
    else if (const int landingColumn = next.X + Direction.X; landingColumn == TargetColumn)
    {
        co_await context.WaitFor(moveDuration);
        // The claw may have been destroyed or turned round during the wait, and then this cell
        // must not be reserved.
        if (!IsStateSet(PetItemState::Removed) && landingColumn == TargetColumn)
            PrepareDrop(*grid.Get(landingColumn, next.Y));
    }
}

// A claw that is destroyed meanwhile loses its crate all the same.
Engine::Task<> ClawObstaclePetItem::DropAsync(GridCoordinate place, IPetItemContext& context)
{
    co_await context.WaitFor(moveDuration);
    PetCell& cell = *context.GetPetGrid().Get(place);
    OnDrop.Raise(cell.GetTopPathItem());
    Reserve(&cell);
    // Started as a flow of its own, since its wait overlaps with the ones below.
    context.Start(CreateCrateAsync(place, context));
    co_await context.WaitFor(dropToFleeDuration);
    if (cell.Pet)
        context.Send(*cell.Pet, {PetItemOp::Interact, place, this, place, {}});
    co_await context.WaitFor(fleeToExitDuration);
    // A destroyed claw is already off the board, so only the reservation is left to undo.
    if (IsStateSet(PetItemState::Removed))
        Reserve(nullptr);
    else
        Leave(context);
}

Engine::Task<> ClawObstaclePetItem::CreateCrateAsync(GridCoordinate place, IPetItemContext& context)
{
    co_await context.WaitFor(dropToCrateDuration);
    // The cell may have filled up during the wait, and the crate is then lost.
    if (context.GetPetGrid().Get(place)->IsPathFull())
        co_return;
    const GridColor color = ObstacleToSpawn == ClawSpawnOptions::Random
                                ? static_cast<GridColor>(PickIndex(context.GetRandom(), 4))
                                : FindCrate(&Crate::Option, ObstacleToSpawn, "spawnOption").Color;
    ZandorItem& crate = context.GetItemFactory().Create(PetItemType::WoodenBox, color);
    context.CreateItemInGrid(place, crate);
    context.Send(crate, {PetItemOp::Spawn, place, this, place, {}});
}

void ClawObstaclePetItem::Leave(IPetItemContext& context)
{
    LeaveBoard(context);
    LeaveSpawner(context);
    Reserve(nullptr);
    OnExit.Raise();
}

} // namespace Vorsk::Switcher

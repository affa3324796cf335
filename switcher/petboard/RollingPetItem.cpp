/*
 * Moves barrels and snowballs down the pet board one cell a turn until they catch the pet, merge
 * with their own kind or fall off the lower edge. InteractAsync is the entry for all of it:
 * Activation rolls the item, Spawn handles a fresh drop, PetInteract a pet that walks in, and
 * Damage may free the pet again. An item that holds the pet or is held itself does not roll. The
 * base class decides when something is caught or falls, and the subclasses supply what is shown
 * and what lands on the match-3 board.
 */
#include "switcher/petboard/RollingPetItem.h"

#include "core/Random.h"
#include "switcher/items/PetSpace.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace Vorsk::Switcher
{

namespace
{

constexpr int health = 10;
constexpr float spawnDuration = 0.3f;
constexpr int highestLandingRow = 10; // when no cell is safe
constexpr int fallTicksPerRow = 5;
constexpr Engine::Vec2f cloudReach{-1, 1};

constexpr std::size_t bounces = 5;
constexpr int bounceTicksPerRow = 3;
constexpr int iceFlightTicks = 8;

} // namespace

RollingPetItem::RollingPetItem(PetItemType type, StuckTriggerType hold, GridColor color, PetItemConfig config)
    : BreakablePetItem(type, config, color, health)
    , _hold(hold)
{
}

Engine::Task<> RollingPetItem::OnPlayerInputInvocation(IPetItemContext& context)
{
    // Sent without a wait, while a spawner lets five ticks pass before its own turn.
    context.Send(*this, {.Op = PetItemOp::Activation});
    co_return;
}

Engine::Task<bool> RollingPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    switch (operation.Op)
    {
    case PetItemOp::PetInteract:
        co_return co_await CatchVisitorAsync(operation, context);
    case PetItemOp::Damage:
        // The pet is let go when TakeHit returns true; after other hits the hold remains.
        if (TakeHit(operation, context) && _trappedItem)
            LetGo(*_trappedItem, _hold, context);
        co_return true;
    case PetItemOp::Spawn:
        co_await DropAsync(context);
        co_return false;
    case PetItemOp::Activation:
        // The tests come first, so TryMoveAsync does not even start for an item that is held or
        // holds the pet.
        co_return !_trapped && !_trappedItem && co_await TryMoveAsync(context);
    case PetItemOp::Stuck:
        OnTrap.Raise(operation.InteractingCoordinate);
        // This item is now held itself and stays where it is until an Interact comes from
        // something that is not of its type.
        _trapped = true;
        co_return false;
    case PetItemOp::Interact:
        // One of the same kind has merged into this one. The exchange yields the old health, so
        // the event carries the gain: from 4 to a maximum of 10 it is 6.
        if (operation.InteractingItem && operation.InteractingItem->Type == Type)
            OnHeal.Raise(MaxHealth - std::exchange(Health, MaxHealth));
        else
            _trapped = false;
        co_return false;
    default:
        co_return false;
    }
}

Engine::Task<bool> RollingPetItem::CatchVisitorAsync(PetOperation operation, IPetItemContext& context)
{
    const GridCoordinate cell = GetCoordinate();
    // A pet that turns to another cell is not caught, nor is a second one while the first is held.
    if (operation.InteractingCoordinate != cell || _trappedItem)
        co_return false;
    ZandorItem& pet = *operation.InteractingItem;
    // Damage from before the catch does not count; the hold has to be broken from full health.
    Health = MaxHealth;
    co_await Hold(pet, _hold, cell, cell, context);
    _trappedItem = &pet;
    ShowCatch(pet, cell, false);
    co_return true;
}

// What drops right onto the pet breaks there, and holds the pet all the same.
Engine::Task<> RollingPetItem::DropAsync(IPetItemContext& context)
{
    OnSpawn.Raise(spawnDuration);
    co_await context.WaitFor(spawnDuration);
    if (IsStateSet(PetItemState::Removed) || _trappedItem) // turns in a hurry may have rolled it onto the pet
        co_return;
    const GridCoordinate cell = GetCoordinate();
    // Looked up after the wait, since the pet may have come or gone during the fall.
    ZandorItem* pet = context.GetPetGrid().Get(cell)->Pet;
    if (!pet)
        co_return;
    // Started and not awaited, so the item leaves the board at once while the hold takes its
    // course.
    context.Start(Hold(*pet, _hold, cell, cell, context));
    _trappedItem = pet;
    LeaveBoard(context);
    ShowCatch(*pet, cell, false);
}

// True is returned just for a plain step into the next cell. Merging, catching the pet, falling
// off and staying put all give false.
Engine::Task<bool> RollingPetItem::TryMoveAsync(IPetItemContext& context)
{
    PetGrid& grid = context.GetPetGrid();
    const GridCoordinate start = GetCoordinate();
    const PetCell& here = *grid.Get(start);
    // A shield above the item keeps it in place, and so does another item in the first path slot:
    // the lowest one has to go first.
    if ((here.Above && here.Above->Type == PetItemType::BasicShield) || here.PathItems[0] != this)
        co_return false;

    const GridCoordinate target = start.Down();
    const PetCell* next = grid.Get(target);
    // There is no cell below the last row, so the item drops out of the pet board. Its place was
    // stored beforehand, because it leaves the grid before the fall begins.
    if (!next)
    {
        LeaveBoard(context);
        co_await FallAsync(ConvertToSwitcherSpaceAbsolute(start), context);
        co_return false;
    }

    // Two of a kind become one when the other holds the pet.
    const auto other = std::ranges::find_if(next->PathItems, [this](const ZandorItem* item)
                                            { return item && item->Type == Type; });
    // Without a pet in the next cell, an item of the same kind is an obstacle like others.
    const bool canMerge = next->Pet && other != next->PathItems.end();
    const ZandorItem* lowest = next->PathItems[0];
    // The item to merge with may block the way, as this one will not need the space. canMerge has
    // to be tested before other is read, since other may be the end of the list.
    if (next->DoesAboveItemsBlockMovement() ||
        (lowest && lowest->BlocksMovement() && !(canMerge && lowest == *other)))
        co_return false;
    // Comes before the check for a full cell, because merging takes no slot. The other item is
    // restored to full health and this one disappears.
    if (canMerge)
    {
        context.Send(**other, {PetItemOp::Interact, target, this, target, StuckTrigger{_hold, this}});
        OnKill.Raise();
        LeaveBoard(context);
        co_return false;
    }
    if (next->IsPathFull())
        co_return false;
    if (next->Pet)
    {
        // A pet in its goal is left alone, and the item waits in the cell above.
        if (target != ZandorSimulationSettings::GetGoalPosition(context.PetModeType()))
            RollOntoPet(*next->Pet, target, context);
        co_return false;
    }
    PlaceAt(target);
    context.RemoveAndMoveToPositionInGrid(target, *this);
    OnMove.Raise(target);
    co_return true;
}

// The item takes its place in the pet's cell before the hold starts, and the last argument tells
// the view that it came to the pet and not the pet to it.
void RollingPetItem::RollOntoPet(ZandorItem& pet, GridCoordinate target, IPetItemContext& context)
{
    context.RemoveAndMoveToPositionInGrid(target, *this);
    PlaceAt(target);
    context.Start(Hold(pet, _hold, target, target, context));
    _trappedItem = &pet;
    ShowCatch(pet, target, true);
}

// --- Smoke barrel

SmokeBarrelPetItem::SmokeBarrelPetItem(PetItemConfig config, GridColor color)
    : RollingPetItem(PetItemType::SmokeBarrel, StuckTriggerType::Smoked, color, config)
{
}

void SmokeBarrelPetItem::ShowCatch(ZandorItem& pet, GridCoordinate cell, bool hasRolled)
{
    OnSmokePet.Raise(pet, cell, hasRolled);
}

Engine::Task<> SmokeBarrelPetItem::FallAsync(GridCoordinate start, IPetItemContext& context)
{
    GridCoordinate target =
        context.OnGetSafeAreaForSpawnInSwitcher(start, GridItemType::Overlay, cloudReach, cloudReach);
    // With no safe area it lands in its own column at the fixed row.
    if (!target.HasValue())
        target = {start.X, highestLandingRow};
    // A fall of four rows takes 5 * 4 = 20 ticks.
    const int ticks = fallTicksPerRow * (target.Y - start.Y);
    OnFallIntoSwitcher.Raise(target, ticks);
    co_await context.WaitForTicks(ticks);
    // The clouds appear after the fall, not when it begins.
    context.OnSpawnSwitcherItems(GridItemType::Cloud, target, cloudReach);
}

// --- Snowball

SnowballPetItem::SnowballPetItem(PetItemConfig config, GridColor color)
    : RollingPetItem(PetItemType::Snowball, StuckTriggerType::Frozen, color, config)
{
}

void SnowballPetItem::ShowCatch(ZandorItem& pet, GridCoordinate cell, bool hasRolled)
{
    // A pet that walked in has already restored the health in CatchVisitorAsync, so rolling onto
    // it needs this here. A barrel has no such step and keeps its damage when it rolls onto the
    // pet.
    if (hasRolled)
        Health = MaxHealth;
    OnIcePet.Raise(pet, cell, hasRolled);
}

Engine::Task<> SnowballPetItem::FallAsync(GridCoordinate start, IPetItemContext& context)
{
    std::vector<GridCoordinate> cells = context.OnGetSafeAreaForIceInSwitcher(start); // the top row first
    // Cells are struck out at random until five are left. Erasing keeps the rest in order, which
    // the hops below rely on.
    while (cells.size() > bounces)
        cells.erase(cells.begin() + PickIndex(context.GetRandom(), static_cast<int>(cells.size())));
    // With nowhere to put ice, the snowball still falls to the fixed row but leaves nothing there.
    if (cells.empty())
    {
        const int ticks = fallTicksPerRow * (highestLandingRow - start.Y);
        OnFallIntoSwitcher.Raise({start.X, highestLandingRow}, ticks);
        co_await context.WaitForTicks(ticks);
    }
    int row = start.Y;
    for (auto cell = cells.rbegin(); cell != cells.rend(); ++cell)
    {
        // The exchange returns the row of the previous stop and stores the new one, so a hop is
        // timed from where the last ended: from row 4 to row 6 it takes 3 * 2 = 6 ticks.
        const int ticks = bounceTicksPerRow * (cell->Y - std::exchange(row, cell->Y));
        OnFallIntoSwitcher.Raise(*cell, ticks);
        co_await context.WaitForTicks(ticks);
        // Placed after the wait, so the ice follows the snowball's arrival in the cell.
        context.OnSpawnSwitcherItem(GridItemType::Ice, *cell, 0,
                                    GridItemSpawnFromPetData{nullptr, Type, iceFlightTicks, {0, 0}});
    }
    // Raised after the last hop, although the snowball left the pet board before the fall.
    OnKill.Raise();
}

} // namespace Vorsk::Switcher

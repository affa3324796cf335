/*
 * Runs a lock that hits can't open. When it stands lowest in its cell, at the start or after
 * shuffling down, it throws a key once onto the match-3 board, handing itself along in the spawn
 * data. An Interact of its own color then opens it and removes it.
 */
#include "switcher/petboard/LockObstaclePetItem.h"

#include "engine/base/FrameClock.h"
#include "switcher/petboard/BoxPetItem.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"

#include <chrono>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr std::chrono::milliseconds keyDelay(200);
constexpr int keyFlightTicks = 20;
constexpr int keyShowTicks = 25;
constexpr int openingTicks = 24;

} // namespace

LockObstaclePetItem::LockObstaclePetItem(PetItemConfig config, GridColor color)
    : ZandorItem(PetItemType::LockObstacle, config, color)
    , MaxHealth(BoxPetItem::HealthOf(config))
{
}

Engine::Task<bool> LockObstaclePetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (operation.Op == PetItemOp::Damage)
    {
        // The hit is accepted and shown, but Health stays as it is.
        OnHit.Raise();
        co_return true;
    }
    if (operation.Op != PetItemOp::Interact)
        co_return false;
    if (IsOtherColor(operation, *this))
        co_return true;

    OnKill.Raise();
    // The lock stays in its cell while it opens and leaves only after these ticks.
    co_await context.WaitForTicks(openingTicks);
    LeaveBoard(context);
    co_return false;
}

void LockObstaclePetItem::OnShuffleDown(IPetItemContext& context)
{
    // Both the start of the level and a later shuffle can lead here; the exchange lets only the
    // first call throw a key.
    if (!std::exchange(_keyHasSpawned, true))
        context.Start(ThrowKeyAsync(context));
}

Engine::Task<> LockObstaclePetItem::PostStartInvoke(IPetItemContext& context)
{
    // A lock stacked higher throws nothing yet; OnShuffleDown does it later.
    if (context.GetPetGrid().Get(GetCoordinate())->PathItems[0] != this)
        co_return;
    OnShuffleDown(context);
    co_await context.WaitForTicks(keyShowTicks);
}

Engine::Task<> LockObstaclePetItem::ThrowKeyAsync(IPetItemContext& context)
{
    co_await context.GetFrameClock().DelayAsync(keyDelay);
    OnFloorHit.Raise();
    context.OnSpawnSwitcherItem(GridItemType::LockObstacleKey, GetCoordinate(), 0,
                                GridItemSpawnFromPetData{this, Type, keyFlightTicks, {0, 0}});
}

} // namespace Vorsk::Switcher

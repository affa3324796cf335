/*
 * Counts turns and drops a rolling item into the spawner's own cell when one is due. Initialise
 * reads the rhythm for the spawner's column, so the spawner must have its place on the board
 * before that. Player input then leads after five ticks to an Activation, IsDropDue moves the
 * counters on, and Drop creates the item and sends it Spawn. The subclasses choose what is dropped
 * and which variants are allowed.
 */
#include "switcher/petboard/RollingItemSpawner.h"

#include "engine/base/Errors.h"
#include "switcher/board/MetaSettings.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemFactory.h"

#include <algorithm>
#include <string>

namespace Vorsk::Switcher
{

namespace
{

constexpr int ticksBeforeTurn = 5;

void Check(bool isAllowed, PetItemConfig config)
{
    if (!isAllowed)
        throw Engine::ArgumentOutOfRangeError("config", "A spawner has no variant " +
                                                            std::to_string(static_cast<int>(config)));
}

} // namespace

RollingItemSpawner::RollingItemSpawner(PetItemType type, PetItemType dropped, PetItemConfig config,
                                       GridColor color)
    : ZandorItem(type, config, color)
    , _dropped(dropped)
{
}

BarrelSpawner::BarrelSpawner(PetItemConfig config, GridColor color)
    : RollingItemSpawner(PetItemType::BarrelSpawner, PetItemType::SmokeBarrel, config, color)
{
    Check(config == PetItemConfig::Default ||
              (config >= PetItemConfig::Value0 && config <= PetItemConfig::Value4),
          config);
}

SnowballSpawner::SnowballSpawner(PetItemConfig config, GridColor color)
    : RollingItemSpawner(PetItemType::SnowballSpawner, PetItemType::Snowball, config, color)
{
    Check(config == PetItemConfig::Default, config);
}

void RollingItemSpawner::Initialise(IPetItemContext& context)
{
    const auto settings = context.GetMetaSettings().Get<BarrelSettings>();
    const auto column = std::ranges::find(settings.colums, GetCoordinate().X, &BarrelColumSettings::index);
    // A column without an entry is an error, as there is no default rhythm to fall back on.
    if (column == settings.colums.end())
        throw Engine::InvalidOperationError("Needs spawner settings. Legacy spawner");
    _interval = column->interval;
    _firstOffset = column->firstOffset;
    _dropsLeft = column->maxSpawn;
}

Engine::Task<> RollingItemSpawner::OnPlayerInputInvocation(IPetItemContext& context)
{
    co_await context.WaitForTicks(ticksBeforeTurn);
    context.Send(*this, {.Op = PetItemOp::Activation});
}

Engine::Task<bool> RollingItemSpawner::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    if (operation.Op != PetItemOp::Activation)
        co_return false;
    // The turn counts as taken whether or not something drops.
    if (IsDropDue())
        Drop(operation.InteractingCoordinate, context);
    co_return true;
}

// The first drop has a date of its own, and comes even when the level allows none.
bool RollingItemSpawner::IsDropDue()
{
    // An offset of 3 lets two turns pass and drops on the third. With an offset of 0 this step is
    // skipped, and the first drop follows the interval like the later ones.
    if (_firstOffset > 0)
        return --_firstOffset == 0;
    // The first drop is counted as well, so this can be -1 when the level allows none.
    if (_dropsLeft <= 0)
        return false;
    // With an interval of 4, three turns raise the count to 3 and the fourth one drops. An
    // interval of 1 drops on each turn.
    if (_turnsIdle >= _interval - 1)
        return true;
    ++_turnsIdle;
    return false;
}

void RollingItemSpawner::Drop(GridCoordinate from, IPetItemContext& context)
{
    const GridCoordinate place = GetCoordinate();
    // A full cell leaves both counters as they are. A drop due by the interval is thus tried again
    // next turn, while a blocked first drop is followed by a whole interval.
    if (context.GetPetGrid().Get(place)->IsPathFull())
        return;
    --_dropsLeft;
    _turnsIdle = 0;
    ZandorItem& item = context.GetItemFactory().Create(_dropped);
    context.CreateItemInGrid(place, item);
    // Sent after the item is in the grid, because on Spawn it looks for a pet in its own cell.
    context.Send(item, {PetItemOp::Spawn, from, this, from, {}});
}

} // namespace Vorsk::Switcher

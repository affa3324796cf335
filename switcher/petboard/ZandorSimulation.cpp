/*
 * Runs the pet board tick by tick and joins its managers to one another and to the match-3 board.
 * Removed pieces come in through PieceRemoved, which tells the items and asks for a projectile.
 * Items act back through the context methods further down, which change the grid, wait for ticks
 * or raise events for the other board. Tick drives the managers, then the waits, and announces
 * when everything has come to rest.
 */
#include "switcher/petboard/ZandorSimulation.h"

#include "engine/base/Record.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemFactory.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Vorsk::Switcher
{

std::string PetItemTypeColor::ToString() const
{
    return std::string(Engine::EnumName(Type)) + "-" + std::string(Engine::EnumName(Color));
}

ZandorSimulation::ZandorSimulation(const ZandorSimulationParts& parts)
    : _parts(parts)
    , _items(parts.Grid, *this)
    , _pet(parts.PetModeType, *this)
    , _specialItems(*this, _pet)
    , _projectiles(*this)
    , _input(*this, _projectiles, _specialItems, _pet)
{
    _connections.push_back(_specialItems.OnPowerupCreated.Connect([this](const GridItem& powerUp)
                                                                  { _input.RegisterIntentItem(powerUp); }));
    _connections.push_back(_projectiles.ProjectileCreated.Connect(
        [this](Engine::Vec2f position, ZandorItem& projectile, bool intent)
        {
            ProjectileCreated.Raise(position, projectile);
            if (intent)
                _input.RegisterIntentItem(projectile);
        }));
    _connections.push_back(_projectiles.ProjectileRemoved.Connect(
        [this](ZandorItem& projectile) { RemovePetProjectile.Raise(projectile); }));
    // Each of the three raises CameToRest by itself, even while the others are still busy. OnIdle,
    // raised in Tick, speaks for the whole board.
    for (Engine::Event<>* ending : {&_pet.OnPetIdle, &_projectiles.OnIdle, &_input.OnIntentResolved})
        _connections.push_back(ending->Connect([this] { CameToRest.Raise(); }));
    _connections.push_back(_pet.OnGoalReached.Connect([this] { _projectiles.DisableProjectileSpawn(); }));
}

void ZandorSimulation::Tick(FixedTime time)
{
    // Set before the managers tick, so that waits begun during this tick count from it.
    _tickCount = time.TickCount;
    _projectiles.Tick();
    _pet.Tick();
    _input.Tick();
    // Once the pet is in its goal, waits are no longer resolved. One that is still open then keeps
    // IsIdle false, so code that runs after a win must not wait for IsIdle.
    if (!_pet.PetInGoal)
        _waits.Resolve(_tickCount);
    // OnIdle marks the change from busy to idle and is not repeated in later idle ticks.
    const bool wasIdle = std::exchange(_isIdle, IsIdle());
    if (_isIdle && !wasIdle)
        OnIdle.Raise();
}

void ZandorSimulation::PieceRemoved(GridCoordinate coordinate, GridColor color, bool intent)
{
    _items.PieceRemoved({coordinate, color}, _pet.PlayerPet());
    _projectiles.SpawnProjectile(coordinate, color, intent);
}

Engine::Task<> ZandorSimulation::PostStartInvoke()
{
    constexpr int orderPerRow = 20;
    constexpr int orderBelowRows = 40;
    std::vector<Engine::Task<>> started;
    for (ZandorItem* item : _items.ItemCache().GetItems())
    {
        started.push_back(item->PostStartInvoke(*this));
        // A board 9 rows high gives 9 * 20 - 40 = 140.
        if (item == &_pet.PlayerPet())
            SetPetSortOrder(_parts.Grid.Height() * orderPerRow - orderBelowRows);
    }
    return Engine::WhenAll(std::move(started));
}

bool ZandorSimulation::IsIdle() const
{
    // With no projectile in flight and a pet that cannot move, an item's open wait still keeps the
    // board busy here, though not in IsIdleIgnorePending.
    return IsIdleIgnorePending() && !_input.HasIntent() && _waits.IsEmpty() && _tasks.IsEmpty();
}

bool ZandorSimulation::IsIdleIgnorePending() const
{
    return !_pet.CanPetMove() && _projectiles.Projectiles().empty();
}

// Lists each pair of type and colour once, in the order it is first met: two red totems and a blue
// one give two entries. Empty layers of a cell are null and are skipped.
std::vector<PetItemTypeColor> ZandorSimulation::GetUniqueItemsUsed() const
{
    std::vector<PetItemTypeColor> used;
    const auto add = [&used](const ZandorItem* item)
    {
        if (item && std::ranges::find(used, PetItemTypeColor{item->Type, item->Color}) == used.end())
            used.push_back({item->Type, item->Color});
    };
    for (int y = 0; y < _parts.Grid.Height(); ++y)
        for (int x = 0; x < _parts.Grid.Width(); ++x)
        {
            const PetCell& cell = *_parts.Grid.Get(x, y);
            std::ranges::for_each(cell.PathItems, add);
            add(cell.Above);
            add(cell.Below);
        }
    return used;
}

// --- What its items may do

void ZandorSimulation::CreateItemInGrid(GridCoordinate coordinate, ZandorItem& item)
{
    // Placed and entered in the grid before the event, so listeners find the item on its cell.
    item.PlaceAt(coordinate);
    _items.SetItemInGrid(coordinate, item);
    PetItemCreated.Raise(coordinate, item);
}

// The item gets a position and is announced, but is not entered in a cell, so GetUniqueItemsUsed
// does not find it.
void ZandorSimulation::CreateItemOutsideGrid(GridCoordinate coordinate, ZandorItem& item)
{
    item.PlaceAt(coordinate);
    PetItemCreated.Raise(coordinate, item);
}

void ZandorSimulation::AddItemToGrid(GridCoordinate coordinate, ZandorItem& item)
{
    _items.SetItemInGrid(coordinate, item);
}

void ZandorSimulation::RemoveAndMoveToPositionInGrid(GridCoordinate coordinate, ZandorItem& item)
{
    _items.RemoveAndMoveToPositionInGrid(coordinate, item);
}

TickWaits::Wait ZandorSimulation::WaitForTicks(int ticks)
{
    // At tick 100, a wait of 45 is due at tick 145.
    return _waits.UntilTick(_tickCount + ticks);
}

TickWaits::Wait ZandorSimulation::WaitFor(float seconds)
{
    // Rounds up to whole ticks: at 0.02 seconds a tick, 0.05 seconds make 2.5 ticks and become 3.
    return WaitForTicks(static_cast<int>(std::ceil(seconds / _parts.Settings.FixedDeltaTime)));
}

Engine::Task<> ZandorSimulation::WaitUntil(std::function<bool()> condition)
{
    // A condition that already holds lets the caller go on without waiting for a tick.
    if (!condition())
        co_await _waits.Until(std::move(condition));
}

void ZandorSimulation::OnSpawnSwitcherItem(GridItemType type, GridCoordinate from, int ticks,
                                           OperationData data)
{
    SpawnSwitcherItem.Raise(type, from, ticks, data);
}

void ZandorSimulation::OnSpawnSwitcherItems(GridItemType type, GridCoordinate center, Engine::Vec2f shape)
{
    SpawnSwitcherItems.Raise(type, center, shape);
}

GridCoordinate ZandorSimulation::OnGetSafeAreaForSpawnInSwitcher(GridCoordinate start, GridItemType layer,
                                                                 Engine::Vec2f width, Engine::Vec2f height)
{
    // Null stands for no answer, so a caller has to check for it before using the cell.
    return GetSafeAreaForSpawnInSwitcher.Ask(start, layer, width, height).value_or(GridCoordinate::Null);
}

std::vector<GridCoordinate> ZandorSimulation::OnGetSafeAreaForIceInSwitcher(GridCoordinate start)
{
    return GetSafeAreaForIceInSwitcher.Ask(start).value_or(std::vector<GridCoordinate>());
}

} // namespace Vorsk::Switcher

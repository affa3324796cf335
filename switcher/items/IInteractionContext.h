#pragma once

#include "engine/base/Task.h"
#include "switcher/board/GridItem.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/ItemOperation.h"
#include "switcher/items/TickWaits.h"

#include <functional>
#include <utility>
#include <vector>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Switcher
{

class CellGrid;
class IGoalsHandler;
class IItemFactory;
class IPetInteractionContext;
class MetaSettings;
struct SpecialItemRegisters;
struct SwitcherSimulationSettings;

struct RemovalOptions
{
    bool ReserveCell = false;        // keep the cell for an item that is about to be placed there
    bool KeepView = false;           // the item's view stays until the item says so
    int Ticks = -1;                  // until the removal; the settings' duration when negative
    bool TriggerRemovedEvent = true; // tell of the removal, when it begins and when it is done
};

// How long a hit waits for something to hit, and with which other hits it belongs together.
struct HitOptions
{
    int KeepRequestOverTicks = 0;
    bool KeepLastIndex = false; // belongs to the latest action; a new action otherwise
    int IndexOverride = -1;     // belongs to this action
    int TicksToActivation = 0;  // before it is delivered
};

// The only way in which a board item acts on the simulation. Removals, creations and hits are carried out
// when their stage of the tick runs next; the forms without a task act within the call.
class IInteractionContext
{
public:
    virtual ~IInteractionContext() = default;

    // A refused removal is a finished task.
    virtual Engine::Task<> RemoveItemAsync(GridItem& item, RemovalOptions options = {}) = 0;
    virtual Engine::Task<> RemoveItemAsync(GridCoordinate coordinate, RemovalOptions options = {}) = 0;
    // Ends when all of them have gone.
    Engine::Task<> RemoveItemsAsync(const std::vector<GridCoordinate>& coordinates)
    {
        std::vector<Engine::Task<>> removals;
        for (const GridCoordinate coordinate : coordinates)
            removals.push_back(RemoveItemAsync(coordinate));
        return Engine::WhenAll(std::move(removals));
    }
    // It stands in no cell that it could leave.
    static Engine::Task<> RemoveItemOutSideGridAsync(GridItem&) { co_return; }
    virtual Engine::Task<> RemoveBaseItemAsync(GridCoordinate coordinate) = 0;
    virtual Engine::Task<> RemoveOverlayItemAsync(GridCoordinate coordinate) = 0;
    virtual void RemoveItemInstant(GridItem& item) = 0;
    virtual void RemoveItemInstant(GridCoordinate coordinate, bool keepView = false) = 0;
    virtual void RemoveOverlayItemInstant(GridItem& item) = 0;
    virtual void RemoveOverlayItemInstant(GridCoordinate coordinate) = 0;
    // The power-up is placed in the cell once the item has gone.
    virtual Engine::Task<> RemoveItemSpawnPowerUpAsync(GridCoordinate coordinate, GridItemType powerUp) = 0;

    virtual Engine::Task<GridItem*> CreateItemAsync(GridCoordinate coordinate, GridItemType type,
                                                    GridColor color = GridColor::None) = 0;
    virtual Engine::Task<GridItem*> CreateBaseAsync(GridCoordinate coordinate, GridItemType type) = 0;
    virtual GridItem& CreateBaseInstant(GridCoordinate coordinate, GridItemType type,
                                        GridItemConfig config) = 0;
    virtual GridItem& CreateAndFetchItem(GridCoordinate coordinate, GridItemType type) = 0;
    // Belongs to no cell; whoever makes it moves it.
    virtual GridItem& CreateItemOutsideGrid(GridCoordinate startLocation, GridItemType type) = 0;
    virtual GridItem& ReplaceItem(GridCoordinate target, GridItemType type, GridItemConfig config,
                                  GridItemState state) = 0;
    // The item of `from` takes the place of the item at `to`.
    virtual void RemoveAndSwapItems(GridCoordinate from, GridCoordinate to) = 0;

    // Ends when the power-up stage has taken the activation up.
    virtual Engine::Task<> ActivateItemAsync(GridCoordinate coordinate) = 0;

    // Lets a cell, or an item wherever it is by then, react to an operation in this tick's or the next tick's
    // processing.
    virtual void AddProcessRequest(GridCoordinate source, GridItem* sourceItem, GridCoordinate target,
                                   GridItemOp op, HitOptions options = {}) = 0;
    virtual void AddProcessRequest(GridCoordinate source, GridItem* sourceItem, GridItem& target,
                                   GridItemOp op, HitOptions options = {}) = 0;
    // The same within the call.
    virtual void AddProcessRequestInstant(GridCoordinate source, GridItem* sourceItem, GridCoordinate target,
                                          GridItemOp op, HitOptions options = {}) = 0;
    virtual void AddProcessRequestInstant(GridCoordinate source, GridItem* sourceItem, GridItem& target,
                                          GridItemOp op, HitOptions options = {}) = 0;
    virtual void BumpCurrentProcessIndex() = 0;
    virtual int GetCurrentProcessIndex() const = 0;

    // Ticks are counted from the current one; each wait ends at the end of a tick, the newest first.
    virtual TickWaits::Wait WaitForTicks(int ticks) = 0;
    virtual TickWaits::Wait WaitFor(float seconds) = 0;
    virtual Engine::Task<> WaitUntil(std::function<bool()> condition) = 0;
    // Lets a reaction run on by itself, for as long as the level lives.
    virtual void Start(Engine::Task<> task) = 0;

    // Keeps the board from counting as settled, for this tick or for some seconds.
    virtual void PreventIdleState(float seconds) = 0;

    // A collected piece counts toward the level's covers.
    virtual void CollectItem(GridItemType type, GridColor color, GridCoordinate coordinate) = 0;
    virtual bool CanBeCollected(GridColor color) const = 0;
    // The colour of the first cover that still wants pieces, or None.
    virtual GridColor GetCollectableColor() const = 0;

    // A power-up's effect begins; a line blast says it again when it ends.
    virtual void TriggerSpecialItemTriggered(GridItem& item) = 0;
    virtual SpecialItemRegisters& GetSpecialItemRegisters() = 0;
    virtual bool IsEndSequenceRunning() const = 0;

    virtual CellGrid& GetCellGrid() = 0;
    virtual IItemFactory& GetItemFactory() = 0;
    virtual const SwitcherSimulationSettings& GetSettings() const = 0;
    virtual const MetaSettings& GetMetaSettings() const = 0;
    virtual int GetTick() const = 0;
    virtual Core::RandomSource& GetRandom() = 0;
    virtual IGoalsHandler& GetGoalsHandler() = 0;
    virtual Engine::FrameClock& GetFrameClock() = 0;
    // Null on levels without a pet board.
    virtual IPetInteractionContext* GetPetInteractionContext() = 0;
};

} // namespace Vorsk::Switcher

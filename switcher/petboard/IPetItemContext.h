#pragma once

#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/base/Vector.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/ItemOperation.h"
#include "switcher/items/TickWaits.h"
#include "switcher/petboard/ZandorItem.h"

#include <cstdint>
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

class MetaSettings;
class PetGrid;
class PetItemFactory;
class PetItemManager;
struct ZandorSimulationSettings;
enum class ZandorModeType : std::int32_t;

// The only way in which an item of the pet board acts on the simulation.
class IPetItemContext
{
public:
    virtual ~IPetItemContext() = default;

    // --- Items come, go and move

    virtual void RemoveItemFromGrid(ZandorItem& item) = 0;
    // A new item gets its position, its place in the cell and its view...
    virtual void CreateItemInGrid(GridCoordinate coordinate, ZandorItem& item) = 0;
    // ...or stands in no cell yet...
    virtual void CreateItemOutsideGrid(GridCoordinate coordinate, ZandorItem& item) = 0;
    // ...and gets its place later.
    virtual void AddItemToGrid(GridCoordinate coordinate, ZandorItem& item) = 0;
    // The item's position is left to the caller.
    virtual void RemoveAndMoveToPositionInGrid(GridCoordinate coordinate, ZandorItem& item) = 0;

    // --- Waits, in ticks of the simulation. None ends once the pet is in its goal.

    virtual TickWaits::Wait WaitForTicks(int ticks) = 0;
    virtual TickWaits::Wait WaitFor(float seconds) = 0;
    // Ends at once when the condition holds now.
    virtual Engine::Task<> WaitUntil(std::function<bool()> condition) = 0;

    // Lets a reaction run on by itself, for as long as the level lives.
    template <class T>
    void Start(Engine::Task<T> task)
    {
        GetTasks().Start(std::move(task));
    }
    // Asks an item to react without waiting for it. One that was destroyed reacts to nothing more.
    void Send(ZandorItem& item, PetOperation operation)
    {
        if (!item.IsStateSet(PetItemState::Removed))
            Start(item.InteractAsync(operation, *this));
    }

    // --- The match-3 board

    // Throws an item over after some ticks.
    virtual void OnSpawnSwitcherItem(GridItemType type, GridCoordinate from, int ticks,
                                     OperationData data) = 0;
    // Covers a square with items; `shape` is the range around the centre, in both directions.
    virtual void OnSpawnSwitcherItems(GridItemType type, GridCoordinate center, Engine::Vec2f shape) = 0;
    // A landing cell in the column of a cell, or Null.
    virtual GridCoordinate OnGetSafeAreaForSpawnInSwitcher(GridCoordinate start, GridItemType layer,
                                                           Engine::Vec2f width, Engine::Vec2f height) = 0;
    virtual std::vector<GridCoordinate> OnGetSafeAreaForIceInSwitcher(GridCoordinate start) = 0;

    // An item has finished its turn, that is, cleared its MarkedForActivation.
    virtual void MarkedForActivationChange() = 0;

    virtual ZandorModeType PetModeType() const = 0;
    virtual bool IsEndOfContent() const = 0;
    virtual PetGrid& GetPetGrid() = 0;
    virtual PetItemManager& GetPetItemManager() = 0;
    virtual PetItemFactory& GetItemFactory() = 0;
    virtual const ZandorSimulationSettings& GetSettings() const = 0;
    virtual const MetaSettings& GetMetaSettings() const = 0;
    virtual Core::RandomSource& GetRandom() = 0;
    virtual Engine::FrameClock& GetFrameClock() = 0;

private:
    virtual Engine::TaskScope& GetTasks() = 0;
};

} // namespace Vorsk::Switcher

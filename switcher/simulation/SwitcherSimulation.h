#pragma once

#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "switcher/board/LevelData.h"
#include "switcher/items/IInteractionContext.h"
#include "switcher/simulation/CellProcessor.h"
#include "switcher/simulation/CellUpdater.h"
#include "switcher/simulation/CollectionHandler.h"
#include "switcher/simulation/FixedTime.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/InputHandler.h"
#include "switcher/simulation/ItemCreator.h"
#include "switcher/simulation/ItemGenerator.h"
#include "switcher/simulation/ItemMatcher.h"
#include "switcher/simulation/ItemRemover.h"
#include "switcher/simulation/ItemSwapper.h"
#include "switcher/simulation/SpecialItemsHandler.h"
#include "switcher/simulation/SwitcherMoves.h"
#include "switcher/simulation/SwitcherStatCollector.h"
#include "switcher/simulation/TickWaits.h"

#include <vector>

namespace Vorsk::Switcher
{

class IPetBoard;

// What a simulation is built on. Whoever builds it keeps these alive and may go on using them.
struct SimulationParts
{
    CellGrid& Grid;
    SpawnerGrid& Spawners;
    IItemFactory& Items;
    Core::RandomSource& Random; // the level's only source of chance
    const SwitcherSimulationSettings& Settings;
    SwitcherMoves& Moves;
    IGoalsHandler& Goals;
    const IMatcher& Matcher;
    Engine::FrameClock& FrameClock;
    const LevelConfigData& Config;
    const TutorialConfig& Tutorial;
    IPetBoard* PetBoard = nullptr;
    bool IsFullyHeadless = false; // no views that would collect items for the goals
};

// The match-3 simulation of one level: its stages, the fixed order in which each tick runs them, the waits of
// its items, and everything that the rest of the game may hear of it.
//
// A tick: input, swaps, removals, creations, matches, gravity, refill, hits, power-ups, idle check, pet
// board, waits.
class SwitcherSimulation final : public IInteractionContext
{
public:
    explicit SwitcherSimulation(const SimulationParts& parts);

    void Tick(UserInput& input, FixedTime time, bool isReplay = false);

    // Ticks until the board has settled. The time runs on from call to call.
    void TickUntilIdle(UserInput& input, FixedTime& time);

    // Once the views exist, or in their place.
    void PostViewInit() { _collectionHandler.PostViewInit(); }

    // Everything that the level can show: what lies on the board, what its columns drop first and what these
    // leave behind.
    std::vector<GridItemTypeColor> GetUniqueItemsUsed() const;

    const CellGrid& Grid() const { return _parts.Grid; }
    GridIdleStateHandler& IdleState() { return _idleState; }
    SwitcherMoves& Moves() { return _parts.Moves; }
    SpecialItemsHandler& SpecialItems() { return _specialItems; }
    SwitcherStatCollector& Statistics() { return _statistics; }
    InputHandler& Input() { return _inputHandler; }

    // --- What the simulation tells

    Engine::Event<const Match&> MatchProcessed;
    Engine::Event<GridItem&, GridItem*> ItemSwapStarted;
    Engine::Event<GridItem&, bool> ItemRemoveStarted; // with whether the item's view stays
    Engine::Event<GridItem&, bool> ItemRemoved;
    Engine::Event<GridCell&, GridItem&> BaseRemoveStarted;
    Engine::Event<GridCell&, GridItem&> OverlayRemoveStarted;
    Engine::Event<GridCoordinate, GridItem&> ItemGenerated; // enters from above, or stands outside the board
    Engine::Event<GridCoordinate, GridItem&> ItemCreated;
    Engine::Event<GridItem&, Engine::Vec2f> ItemLanded;
    Engine::Event<GridItem&, GridItem*> SpecialItemActivated; // with the power-up that merged into it
    Engine::Event<GridItem&> SpecialItemTriggered;
    Engine::Event<int, bool> MoveCountChanged; // the moves left, and whether they were added
    Engine::Event<> AllGoalsCompleted;
    Engine::Event<> LevelCompletedPost;
    Engine::Event<> LevelFailed;
    Engine::Event<> InvalidSwapWasMade;
    Engine::Event<> SwitcherItemCreatedFromZandor;

    // --- What board items may do

    Engine::Task<> RemoveItemAsync(GridItem& item, RemovalOptions options) override;
    Engine::Task<> RemoveItemAsync(GridCoordinate coordinate, RemovalOptions options) override;
    Engine::Task<> RemoveBaseItemAsync(GridCoordinate coordinate) override;
    Engine::Task<> RemoveOverlayItemAsync(GridCoordinate coordinate) override;
    void RemoveItemInstant(GridItem& item) override;
    void RemoveItemInstant(GridCoordinate coordinate, bool keepView) override;
    void RemoveOverlayItemInstant(GridItem& item) override;
    void RemoveOverlayItemInstant(GridCoordinate coordinate) override;
    Engine::Task<> RemoveItemSpawnPowerUpAsync(GridCoordinate coordinate, GridItemType powerUp) override;
    Engine::Task<GridItem*> CreateItemAsync(GridCoordinate coordinate, GridItemType type,
                                            GridColor color) override;
    Engine::Task<GridItem*> CreateBaseAsync(GridCoordinate coordinate, GridItemType type) override;
    GridItem& CreateBaseInstant(GridCoordinate coordinate, GridItemType type, GridItemConfig config) override;
    GridItem& CreateAndFetchItem(GridCoordinate coordinate, GridItemType type) override;
    GridItem& CreateItemOutsideGrid(GridCoordinate startLocation, GridItemType type) override;
    GridItem& ReplaceItem(GridCoordinate target, GridItemType type, GridItemConfig config,
                          GridItemState state) override;
    void RemoveAndSwapItems(GridCoordinate from, GridCoordinate to) override;
    Engine::Task<> ActivateItemAsync(GridCoordinate coordinate) override;
    void AddProcessRequest(GridCoordinate source, GridItem* sourceItem, GridCoordinate target, GridItemOp op,
                           HitOptions options) override;
    void AddProcessRequest(GridCoordinate source, GridItem* sourceItem, GridItem& target, GridItemOp op,
                           HitOptions options) override;
    void AddProcessRequestInstant(GridCoordinate source, GridItem* sourceItem, GridCoordinate target,
                                  GridItemOp op, HitOptions options) override;
    void AddProcessRequestInstant(GridCoordinate source, GridItem* sourceItem, GridItem& target,
                                  GridItemOp op, HitOptions options) override;
    void BumpCurrentProcessIndex() override { ++_cellProcessor.IndexCounter; }
    int GetCurrentProcessIndex() const override { return _cellProcessor.IndexCounter; }
    Engine::Task<> WaitForTicks(int ticks) override;
    Engine::Task<> WaitFor(float seconds) override;
    Engine::Task<> WaitUntil(std::function<bool()> condition) override;
    void Start(Engine::Task<> task) override { _tasks.Start(std::move(task)); }
    void PreventIdleState(float seconds) override;
    void CollectItem(GridItemType type, GridColor color, GridCoordinate coordinate) override;
    bool CanBeCollected(GridColor color) const override { return _collectionHandler.CanBeCollected(color); }
    GridColor GetCollectableColor() const override { return _collectionHandler.GetCollectableColor(); }
    void TriggerSpecialItemTriggered(GridItem& item) override
    {
        _specialItems.TriggerSpecialItemTriggered(item);
    }
    SpecialItemRegisters& GetSpecialItemRegisters() override { return _specialItems.Registers; }
    bool IsEndSequenceRunning() const override { return false; }
    CellGrid& GetCellGrid() override { return _parts.Grid; }
    IItemFactory& GetItemFactory() override { return _parts.Items; }
    const SwitcherSimulationSettings& GetSettings() const override { return _parts.Settings; }
    const MetaSettings& GetMetaSettings() const override { return _parts.Config.MetaSettings; }
    int GetTick() const override { return _tickCount; }
    Core::RandomSource& GetRandom() override { return _parts.Random; }
    IGoalsHandler& GetGoalsHandler() override { return _parts.Goals; }
    Engine::FrameClock& GetFrameClock() override { return _parts.FrameClock; }
    IPetInteractionContext* GetPetInteractionContext() override;

private:
    template <class... Args, class Handler>
    void Listen(Engine::Event<Args...>& event, Handler handler);
    template <class... Args>
    void Relay(Engine::Event<Args...>& from, const Engine::Event<Args...>& to);

    void ConnectStages();
    void ConnectPetBoard(IPetBoard& petBoard);
    void OnSwiped(GridCoordinate first, GridCoordinate second);
    void OnTapped(GridCoordinate coordinate);
    void OnMoveCountChanged(int amount, bool increased);
    bool AcceptsMoves() const;

    SimulationParts _parts;
    int _tickCount = 0;
    TickWaits _waits;

    SwitcherStatCollector _statistics;
    GridIdleStateHandler _idleState;
    CellProcessor _cellProcessor;
    InputHandler _inputHandler;
    ItemGenerator _itemGenerator;
    ItemCreator _itemCreator;
    ItemRemover _itemRemover;
    SpecialItemsHandler _specialItems;
    ItemSwapper _itemSwapper;
    ItemMatcher _itemMatcher;
    CellUpdater _cellUpdater;
    CollectionHandler _collectionHandler;

    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Switcher

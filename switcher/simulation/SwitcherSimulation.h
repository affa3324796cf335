#pragma once

#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "switcher/board/LevelData.h"
#include "switcher/items/IInteractionContext.h"
#include "switcher/simulation/CellProcessor.h"
#include "switcher/simulation/CellUpdater.h"
#include "switcher/simulation/CollectionHandler.h"
#include "switcher/simulation/EndSequenceHandler.h"
#include "switcher/simulation/FixedTime.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/HintHandler.h"
#include "switcher/simulation/InGameBoosterHandle.h"
#include "switcher/simulation/InputHandler.h"
#include "switcher/simulation/ItemCreator.h"
#include "switcher/simulation/ItemGenerator.h"
#include "switcher/simulation/ItemMatcher.h"
#include "switcher/simulation/ItemRemover.h"
#include "switcher/simulation/ItemSwapper.h"
#include "switcher/simulation/PreGameSpawnerHandler.h"
#include "switcher/simulation/PredictiveMatchFinder.h"
#include "switcher/simulation/ShuffleHandler.h"
#include "switcher/simulation/SpecialItemsHandler.h"
#include "switcher/simulation/SwitcherMoves.h"
#include "switcher/simulation/SwitcherStatCollector.h"
#include "switcher/simulation/TutorialHandler.h"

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
    ISwitcherMoves& Moves;
    IGoalsHandler& Goals;
    const IMatcher& Matcher;
    Engine::FrameClock& FrameClock;
    const LevelConfigData& Config;
    const TutorialConfig& Tutorial;
    IPetBoard* PetBoard = nullptr;
    bool IsFullyHeadless = false;            // no views that would collect items for the goals
    const CellGridData* LevelGrid = nullptr; // the board as the level file has it
};

// The match-3 simulation of one level: its stages, the fixed order in which each tick runs them, the waits of
// its items, and everything that the rest of the game may hear of it.
//
// A tick: input, swaps, removals, creations, matches, gravity, refill, hits, power-ups, hints, idle check,
// pet board, waits.
class SwitcherSimulation final : public IInteractionContext
{
public:
    explicit SwitcherSimulation(const SimulationParts& parts);
    ~SwitcherSimulation() override;

    void Tick(UserInput& input, FixedTime time, bool isReplay = false);

    // Ticks until the board has settled. The time runs on from call to call.
    void TickUntilIdle(UserInput& input, FixedTime& time);

    // Once the views exist, or in their place.
    void PostViewInit();

    // Looks for moves now, and shuffles the board if there are none.
    void TriggerShuffle();
    // Puts an item in the place of another. False outside the board.
    Engine::Task<bool> SpawnItemSequence(GridItemType type, GridCoordinate coordinate, GridColor color);

    // Everything that the level can show: what lies on the board, what its columns drop first and what these
    // leave behind.
    std::vector<GridItemTypeColor> GetUniqueItemsUsed() const;

    const CellGrid& Grid() const { return _parts.Grid; }
    // Those of the board as it settled last.
    const std::vector<MatchFound>& PossibleSwaps() const { return _predictiveMatchFinder.PossibleSwaps(); }
    GridIdleStateHandler& IdleState() { return _idleState; }
    ISwitcherMoves& Moves() { return _parts.Moves; }
    SpecialItemsHandler& SpecialItems() { return _specialItems; }
    SwitcherStatCollector& Statistics() { return _statistics; }
    InputHandler& Input() { return _inputHandler; }
    ItemMatcher& Matcher() { return _itemMatcher; }
    HintHandler& Hints() { return _hintHandler; }
    ShuffleHandler& Shuffle() { return _shuffleHandler; }
    TutorialHandler& Tutorial() { return _tutorialHandler; }
    InGameBoosterHandle& Boosters() { return _inGameBoosters; }
    PreGameSpawnerHandler& PreGameBoosters() { return _preGameSpawner; }
    EndSequenceHandler& EndSequence() { return _endSequence; }
    IPetBoard* PetBoard() { return _parts.PetBoard; }

    // --- What the simulation tells

    Engine::Event<const Match&> MatchProcessed;
    Engine::Event<GridItem&, GridItem*> ItemSwapStarted;
    Engine::Event<> InvalidSwapWasMade;
    Engine::Event<GridItem&, bool> ItemRemoveStarted; // with whether the item's view stays
    Engine::Event<GridItem&, bool> ItemRemoved;
    Engine::Event<const GridCell&, GridItem&> BaseRemoveStarted;
    Engine::Event<const GridCell&, GridItem&> OverlayRemoveStarted;
    Engine::Event<GridCoordinate, GridItem&> ItemGenerated; // enters from above, or stands outside the board
    Engine::Event<GridCoordinate, GridItem&> ItemCreated;
    Engine::Event<> SwitcherItemCreatedFromZandor; // before an item is thrown in from the pet board
    Engine::Event<GridItem&, Engine::Vec2f> ItemLanded;
    Engine::Event<GridItem&, GridItem*> SpecialItemActivated; // with the power-up that merged into it
    Engine::Event<GridItem&> SpecialItemTriggered;
    Engine::Event<int, bool> MoveCountChanged; // the moves left, and whether they were added

    // A shuffle: its board is there at once, its views follow.
    Engine::Event<> CommittedShuffle;
    Engine::Event<GridItem&, GridCoordinate, int> ItemMoveTo; // in milliseconds
    Engine::Event<GridItem&> ItemRemovedInstant;
    Engine::Event<> NoMorePossibleMoves;
    Engine::Event<> PredictiveMatchHandler; // the moves of the settled board are known

    Engine::Event<> TutorialSetupStep; // the next step is to be shown
    Engine::Event<> TutorialStepCompleted;
    Engine::Event<> TutorialStepBoosterClickedCompleted;

    // With the cell of the tap, or the one beside the board where a rocket starts.
    Engine::Event<InGameBoosterTypes, GridCoordinate> InGameBoosterStarted;
    Engine::Event<GridCoordinate, InGameBoosterTypes> InGameBoosterUsed;
    Engine::Event<InGameBoosterTypes> InGameBoosterRefund;
    Engine::Event<int> StartStreakBoosterSpawn;
    Engine::Event<> StreakBoosterSpawned;
    Engine::Event<int> PreGameBoosterSpawned; // which one; so far their views tell it by themselves

    // The end of a level. The game answers the first two with a task that the simulation waits for.
    Engine::Query<Engine::Task<>(int)> LevelCompletedPre; // the moves left
    Engine::Query<Engine::Task<>()> TriggerCelebrationCallback;
    Engine::Event<> AllGoalsCompleted;
    Engine::Event<> TriggerGameWonMusic;
    Engine::Event<> SwapGoalToGold; // the goal display turns into the reward
    Engine::Event<GridCoordinate> EndSequenceBoosterEffect;
    Engine::Event<> LevelCompletedPost; // at most once
    Engine::Event<> LevelFailed;

    // For those who know the level but not its simulation: SpawnItemSequence.
    Engine::Query<Engine::Task<bool>(GridItemType, GridCoordinate, GridColor)> SpawnItemOnGrid;

    // Raised by the game for a touch anywhere on the screen.
    Engine::Event<> GlobalInput;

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
    TickWaits::Wait WaitForTicks(int ticks) override;
    TickWaits::Wait WaitFor(float seconds) override;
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
    bool IsEndSequenceRunning() const override { return _endSequence.IsRunning(); }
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
    void Listen(const Engine::Event<Args...>& event, Handler handler);
    template <class... Args>
    void Relay(const Engine::Event<Args...>& from, Engine::Event<Args...>& to);

    void ConnectStages();
    void ConnectPetBoard(IPetBoard& petBoard);
    void ConnectSurroundings();
    void StopHints();
    void OnSwiped(GridCoordinate first, GridCoordinate second);
    void OnTapped(GridCoordinate coordinate);
    void OnMoveCountChanged(int amount, bool increased);
    bool AcceptsMoves() const;
    bool IsBusyWithBoosters() const;

    SimulationParts _parts;
    int _tickCount = 0;
    TickWaits _waits;

    SwitcherStatCollector _statistics;
    GridIdleStateHandler _idleState;
    CellProcessor _cellProcessor;
    TutorialHandler _tutorialHandler;
    ItemGenerator _itemGenerator;
    ShuffleHandler _shuffleHandler;
    InGameBoosterHandle _inGameBoosters;
    InputHandler _inputHandler;
    PreGameSpawnerHandler _preGameSpawner;
    PredictiveMatchFinder _predictiveMatchFinder;
    HintHandler _hintHandler;
    ItemCreator _itemCreator;
    ItemRemover _itemRemover;
    SpecialItemsHandler _specialItems;
    ItemSwapper _itemSwapper;
    ItemMatcher _itemMatcher;
    CellUpdater _cellUpdater;
    CollectionHandler _collectionHandler;
    EndSequenceHandler _endSequence;

    std::vector<Engine::Connection> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Switcher

/*
 * Runs one match-3 level by wiring a set of handlers together over a shared board, moves counter
 * and goals. The constructor connects their events, some to logic in this class and others
 * straight to the public events that the rest of the game hears. Tick then runs the handlers in a
 * fixed order, and one tick count serves the timed waits. Swipes and taps come back from the input
 * handler and start swaps or power-ups. When the board settles, a search for possible moves
 * follows, which may lead to a shuffle. Board items reach the same handlers through the
 * interaction methods.
 */
#include "switcher/simulation/SwitcherSimulation.h"

#include "switcher/board/BoardQueries.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/Goals.h"
#include "switcher/items/MusicBoxGridItem.h"
#include "switcher/simulation/IPetBoard.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

// Members are built in the order of their declaration in the class, and each handler passed to
// another one here is declared before it. Keep that when adding a handler. Those that receive
// *this get an object that is still being built, so their constructors may store it but not call
// into it.
SwitcherSimulation::SwitcherSimulation(const SimulationParts& parts)
    : _parts(parts)
    , _cellProcessor(parts.Grid, *this, _idleState)
    , _tutorialHandler(parts.Tutorial, parts.Grid, parts.Goals, _idleState, parts.PetBoard)
    , _itemGenerator(parts.Grid, parts.Items, parts.Random, parts.Spawners, parts.Settings)
    , _shuffleHandler(*this, _itemGenerator, _tutorialHandler)
    , _inGameBoosters(*this, _shuffleHandler, _tutorialHandler)
    , _inputHandler(parts.Grid, _idleState, _shuffleHandler, _inGameBoosters, _tutorialHandler)
    , _preGameSpawner(*this, parts.LevelGrid, parts.Config.StoppingBoosterSpawn, _shuffleHandler,
                      _inputHandler, _idleState, _tutorialHandler, _statistics)
    , _predictiveMatchFinder(parts.Grid, _idleState, _preGameSpawner, parts.FrameClock)
    , _hintHandler(parts.Grid, _tutorialHandler, parts.Settings, _idleState)
    , _itemCreator(parts.Grid, parts.Items, *this)
    , _itemRemover(parts.Grid, _idleState, _itemGenerator, parts.Goals, _statistics, parts.Settings,
                   parts.IsFullyHeadless)
    , _specialItems(parts.Grid, _idleState, *this)
    , _itemSwapper(parts.Grid, parts.Matcher, _idleState, _specialItems, parts.Moves, parts.Settings, *this,
                   parts.Spawners, _statistics)
    , _itemMatcher(parts.Grid, parts.Matcher, _cellProcessor, _idleState, parts.Settings, _itemGenerator)
    , _cellUpdater(parts.Grid, parts.Spawners, _idleState, parts.Settings, *this)
    , _collectionHandler(parts.Grid, parts.Config.LevelCoverList, *this)
    , _endSequence(*this)
{
    // Handlers run in the order in which they are connected here; the course of a level depends on it.
    if (parts.PetBoard)
        ConnectPetBoard(*parts.PetBoard);
    // The goals connect before the tutorial and the search for moves are hooked to GridIdle below,
    // so they hear of a settled board ahead of both.
    parts.Goals.SetupListeners(_idleState);
    ConnectSurroundings();
    ConnectStages();

    FillUpperGridWithCells(parts.Grid);
    UpdateFloorCells(parts.Grid);
    UpdateNonInteractableCells(parts.Grid);
    for (int index = 0; index < parts.Grid.CellCount(); ++index)
    {
        const GridCell& cell = parts.Grid.GetAtIndex(index);
        // The pointer is cleared directly and not through the remover, so these items vanish
        // without a removal event. The random fill of the board is already over when a level gets
        // here, so it does not refill their cells.
        if (cell.Item && cell.Item->HasItemAttribute(GridItemType::NoSpawn))
            parts.Grid.Edit(cell).Item = nullptr;
    }

    // Boosters are placed before the moves are looked for.
    _preGameSpawner.SetupGridIdleHandler();
    // Connected last of the GridIdle listeners in this constructor, so the search sees the board
    // after the others have reacted to it.
    Listen(_idleState.GridIdle(), [this] { Start(_predictiveMatchFinder.FindPotentialMatches()); });
    // The first search does not wait for the board to settle, so the moves of the opening board
    // are looked for as well.
    Start(_predictiveMatchFinder.FindPotentialMatches());
}

// Members are destroyed in reverse order: _tasks first, then _connections, then the handlers.
// Tasks and listeners refer to the handlers, so these two have to stay declared last.
SwitcherSimulation::~SwitcherSimulation() = default;

// Keeps the connection in _connections for the life of the simulation, which is why handlers may
// capture this.
template <class... Args, class Handler>
void SwitcherSimulation::Listen(const Engine::Event<Args...>& event, Handler handler)
{
    _connections.push_back(event.Connect(std::move(handler)));
}

// Passes an event on unchanged. The argument types are those of the event itself, so a GridItem&
// arrives as the same item and not as a copy. The target is captured by reference and has to live
// as long as the connection; the calls here use events of this object.
template <class... Args>
void SwitcherSimulation::Relay(const Engine::Event<Args...>& from, Engine::Event<Args...>& to)
{
    _connections.push_back(from.Connect([&to](Args... args) { to.Raise(args...); }));
}

void SwitcherSimulation::ConnectPetBoard(IPetBoard& petBoard)
{
    Listen(petBoard.SpawnSwitcherItem,
           [this](GridItemType type, GridCoordinate coordinate, int ticks, OperationData data)
           {
               SwitcherItemCreatedFromZandor.Raise();
               Start(_itemCreator.CreateItemFromZandor(coordinate, type, ticks, data));
               // The item comes in from the pet board and not from a stage of the tick, so the
               // idle state is told of the change here.
               _idleState.SetStateChanged();
           });
    Listen(petBoard.SpawnSwitcherItems,
           [this](GridItemType type, GridCoordinate coordinate, Engine::Vec2f shape)
           {
               _itemCreator.CreateItemsFromZandor(coordinate, type, shape);
               _idleState.SetStateChanged();
           });
    _connections.push_back(petBoard.GetSafeAreaForSpawnInSwitcher.Connect(
        [this](GridCoordinate coordinate, GridItemType type, Engine::Vec2f width, Engine::Vec2f height)
        { return GetSafeAreaForSpawn(_parts.Grid, coordinate, type, width, height, _parts.Random); }));
    _connections.push_back(petBoard.GetSafeAreaForIceInSwitcher.Connect(
        [this](GridCoordinate coordinate) { return GetSafeIceAreaForSpawn(_parts.Grid, coordinate); }));
    Listen(_itemRemover.PieceRemoved, [&petBoard](GridCoordinate coordinate, GridColor color, bool intent)
           { petBoard.PieceRemoved(coordinate, color, intent); });
    // SwitcherMoves raises MoveMade after MoveCountChanged, so the count and the tutorial are up
    // to date before the pet board hears of the move. A move refused at zero raises neither, and
    // the pet board gets no turn.
    Listen(_parts.Moves.MoveMade, [&petBoard] { petBoard.OnPlayerInput(); });
    // The tutorial is told when the pet board comes to rest as well as when the match-3 board
    // does, so either side can let it go on.
    Listen(petBoard.CameToRest, [this] { _tutorialHandler.OnGridIdle(); });
}

// What surrounds play: tutorial, boosters, moves and goals, hints and shuffles.
void SwitcherSimulation::ConnectSurroundings()
{
    _connections.push_back(
        SpawnItemOnGrid.Connect([this](GridItemType type, GridCoordinate coordinate, GridColor color)
                                { return SpawnItemSequence(type, coordinate, color); }));
    Relay(_inGameBoosters.RefundBooster, InGameBoosterRefund);
    Relay(_inGameBoosters.BoosterStarted, InGameBoosterStarted);
    Listen(_inGameBoosters.BoosterUsed,
           [this](GridCoordinate coordinate, InGameBoosterTypes type)
           {
               // The outside hears of the booster before the tutorial step reacts to it.
               InGameBoosterUsed.Raise(coordinate, type);
               if (_tutorialHandler.IsBoosterUseStepActive())
                   _tutorialHandler.DiscardEatEvent(true);
           });
    Relay(_tutorialHandler.OnBoosterClearStep, TutorialStepBoosterClickedCompleted);
    // A step can end in two ways, by an eaten discard or by a committed move; both are told
    // outside as the same event.
    Relay(_tutorialHandler.OnDiscardEaten, TutorialStepCompleted);
    Relay(_tutorialHandler.OnMoveCommitted, TutorialStepCompleted);
    Relay(_tutorialHandler.OnSetupNextStep, TutorialSetupStep);
    Listen(_idleState.GridIdle(), [this] { _tutorialHandler.OnGridIdle(); });

    Listen(_parts.Moves.MoveCountChanged,
           [this](int amount, bool increased) { OnMoveCountChanged(amount, increased); });
    Listen(_parts.Goals.GoalAchieved,
           [this]
           {
               _itemGenerator.IsLessMatchesActive = true;
               AllGoalsCompleted.Raise();
           });
    Listen(_parts.Goals.LevelCompleted,
           [this]
           {
               // Also set when the goals are achieved, so it is on whichever of the two events
               // comes first. Hints are stopped before the end sequence starts, so none is left
               // over from play.
               _itemGenerator.IsLessMatchesActive = true;
               StopHints();
               Start(_endSequence.CompleteLevel());
           });
    Listen(_parts.Goals.LevelFailed,
           [this]
           {
               StopHints();
               LevelFailed.Raise();
           });

    Listen(_predictiveMatchFinder.PotentialMatchesFound,
           [this](const std::vector<MatchFound>& moves)
           {
               // The hints get the result first, even an empty one. Then the shuffle handler
               // learns whether there are moves, unless the level is over. PredictiveMatchHandler
               // is raised in either case: with no moves left on the counter there is no shuffle,
               // but listeners still learn that the search is done.
               _hintHandler.PredictedMatchesResult(moves);
               if (AcceptsMoves()) // a level that is over is not shuffled
                   Start(_shuffleHandler.PotentialMatchesFound(!moves.empty()));
               PredictiveMatchHandler.Raise();
           });
    Relay(_shuffleHandler.ItemRemoveInstant, ItemRemovedInstant);
    Relay(_shuffleHandler.ItemMoveTo, ItemMoveTo);
    Relay(_shuffleHandler.CommittedShuffle, CommittedShuffle);
    Relay(_shuffleHandler.NoMoreMoves, NoMorePossibleMoves);
    Listen(_shuffleHandler.ShouldHintPowerUps,
           [this]
           {
               // The hint that is running is reset before the one for power-ups starts; the other
               // way round the reset would hit the new hint.
               _hintHandler.SwapStartedHintReset();
               _hintHandler.StartPowerUpHinting();
           });
    Relay(_preGameSpawner.StartStreakBoosterSpawn, StartStreakBoosterSpawn);
    Relay(_preGameSpawner.StreakBoostersSpawned, StreakBoosterSpawned);

    Listen(_inputHandler.Swiped,
           [this](GridCoordinate first, GridCoordinate second) { OnSwiped(first, second); });
    Listen(_inputHandler.Tapped, [this](GridCoordinate coordinate) { OnTapped(coordinate); });
}

void SwitcherSimulation::ConnectStages()
{
    Relay(_itemGenerator.ItemGenerated, ItemGenerated);
    Relay(_itemCreator.ItemCreated, ItemCreated);
    // Items made outside the board are reported as generated and not as created, so listeners of
    // ItemCreated do not meet an item without a cell.
    Relay(_itemCreator.ItemCreatedOutsideGrid, ItemGenerated);
    Relay(_itemRemover.ItemRemoveStarted, ItemRemoveStarted);
    Relay(_itemRemover.ItemRemoved, ItemRemoved);
    Relay(_itemRemover.BaseRemoveStarted, BaseRemoveStarted);
    Relay(_itemRemover.OverlayRemoveStarted, OverlayRemoveStarted);
    // SpecialItemActivated has two sources: a power-up that goes off alone, passed on with null,
    // and two that merge, passed on with the second item. Listeners have to check the pointer.
    Listen(_specialItems.SpecialItemActivated,
           [this](GridItem& item) { SpecialItemActivated.Raise(item, nullptr); });
    Relay(_specialItems.SpecialItemTriggered, SpecialItemTriggered);
    Relay(_itemSwapper.InvalidSwapWasMade, InvalidSwapWasMade);
    Relay(_itemSwapper.ItemSwapStarted, ItemSwapStarted);
    Listen(_itemSwapper.ItemsMerged,
           [this](GridItem& item, GridItem& other) { SpecialItemActivated.Raise(item, &other); });
    Relay(_itemMatcher.MatchProcessed, MatchProcessed);
    Relay(_cellUpdater.ItemLanded, ItemLanded);
}

// --- The tick

void SwitcherSimulation::Tick(UserInput& input, FixedTime time, bool isReplay)
{
    // Set before any stage runs, so a wait that a stage begins is counted from this tick.
    _tickCount = time.TickCount;
    _inputHandler.Tick(input, isReplay);
    _itemSwapper.Tick();
    _itemRemover.Tick();
    _itemCreator.Tick();
    // While a shuffle is still moving its views, the board already has its new layout. Matches
    // and, further down, hits are held back until the views have caught up; the other stages go
    // on.
    if (!_shuffleHandler.IsChangingViews())
        _itemMatcher.Tick();
    _cellUpdater.Tick(time);
    _itemGenerator.Tick();
    if (!_shuffleHandler.IsChangingViews()) // a booster may strike just then
        _cellProcessor.Tick();
    _specialItems.Tick();
    _hintHandler.Tick(time);
    // Comes after the stages of the match-3 board, so that changes they report in this tick are
    // known to the idle check.
    _idleState.Tick(time);
    if (_parts.PetBoard && !_endSequence.IsLevelCompleting())
        _parts.PetBoard->Tick(time);
    // Waits are resolved last. What a resumed task changes on the board is therefore picked up by
    // the stages in the next tick and not halfway through this one.
    _waits.Resolve(_tickCount);
}

// The state is marked as changed first, so a board that has already settled is still ticked and
// checked anew. TickCount goes up before each tick and Time after it: from tick 10, a board that
// needs three ticks runs 11, 12 and 13, and the first of them still sees the old Time. The
// caller's time is changed, so the next call goes on from there.
void SwitcherSimulation::TickUntilIdle(UserInput& input, FixedTime& time)
{
    _idleState.SetStateChanged();
    while (!_idleState.IsGridIdle())
    {
        ++time.TickCount;
        Tick(input, time);
        time.Time += time.FixedDeltaTime;
    }
}

void SwitcherSimulation::PostViewInit()
{
    _collectionHandler.PostViewInit();
    // With views, a note counts when it lands at the goal display; without them each hit on a box
    // counts at once. Call this a single time, as a second call would connect the boxes again and
    // count every hit twice.
    if (!_parts.IsFullyHeadless)
        return;
    // Nobody watches the notes of the music boxes arrive at the goal display.
    for (int index = 0; index < _parts.Grid.CellCount(); ++index)
        if (auto* box = dynamic_cast<MusicBoxGridItem*>(_parts.Grid.GetAtIndex(index).Item))
            Listen(box->OnHit,
                   [this] { _parts.Goals.TryDecrementGoal(GridItemType::MusicBox, GridColor::None); });
}

// --- Moves

bool SwitcherSimulation::AcceptsMoves() const
{
    // Both are needed: a completed level may have moves to spare, and a level without moves may
    // have open goals.
    return _parts.Moves.HasMovesLeft() && !_parts.Goals.IsLevelCompleted();
}

// Boosters that wait for their place need a quiet board.
bool SwitcherSimulation::IsBusyWithBoosters() const
{
    return _preGameSpawner.HasBoostersToSpawn() && !_idleState.IsGridIdle();
}

void SwitcherSimulation::OnSwiped(GridCoordinate first, GridCoordinate second)
{
    // Any swipe resets the hint, even one that is then refused.
    _hintHandler.SwapStartedHintReset();
    if (IsBusyWithBoosters())
        return;
    // The swap is tried only while moves are accepted. Its move is not counted here, unlike that
    // of a tap: the swapper was given the moves counter.
    if (!AcceptsMoves() || !_itemSwapper.TryStartSwap(first, second))
        _hintHandler.ResetHintOnFaultyInput();
}

void SwitcherSimulation::OnTapped(GridCoordinate coordinate)
{
    _hintHandler.SwapStartedHintReset();
    if (IsBusyWithBoosters())
        return;
    // A move is spent only if the tap did activate something; a tap on an ordinary item costs
    // nothing and counts as faulty input.
    if (AcceptsMoves() && _specialItems.TryActivateItem(coordinate))
        _parts.Moves.MakeMove();
    else
        _hintHandler.ResetHintOnFaultyInput();
}

// Keeps a tutorial that must not be lost alive. When the last move is made, the event arrives with
// 0 and false, and the amount is set to 1. That raises a nested event with 1 and true, which takes
// the other branch and is passed on. The outside never hears of the 0. SkipMoveOverride lets the
// count reach zero all the same.
void SwitcherSimulation::OnMoveCountChanged(int amount, bool increased)
{
    // Setting the amount raises the event again, with a move to go on with.
    if (!_tutorialHandler.AllowedToLose() && amount < 1 && !_endSequence.SkipMoveOverride())
        _parts.Moves.SetAmount(1);
    else
    {
        _tutorialHandler.MovesCounterChanged();
        // Goes down by one for each change that is passed on, whatever its size or direction: from
        // 3 to 8 moves is one step, just like from 3 to 2.
        --_preGameSpawner.StoppingBoosterSpawn;
        MoveCountChanged.Raise(amount, increased);
    }
    _hintHandler.SwapStartedHintReset();
}

// Resets the current hint before switching hints off, so that none stays behind.
void SwitcherSimulation::StopHints()
{
    _hintHandler.SwapStartedHintReset();
    _hintHandler.HintsEnabled = false;
}

// Does not shuffle by itself. It starts the search, and the listener of PotentialMatchesFound
// hands the result to the shuffle handler. During a tutorial it does nothing.
void SwitcherSimulation::TriggerShuffle()
{
    if (!_tutorialHandler.IsTutorialActive())
        Start(_predictiveMatchFinder.FindPotentialMatches());
}

// Runs over several ticks, so the arguments are taken by value. The cell pointer is used across
// the waits and relies on the grid keeping its cells in place.
Engine::Task<bool> SwitcherSimulation::SpawnItemSequence(GridItemType type, GridCoordinate coordinate,
                                                         GridColor color)
{
    const GridCell* cell = _parts.Grid.Get(coordinate);
    // Nothing has been touched yet when this gives up, so the caller may simply try another cell.
    if (!cell || cell->IsVoid())
        co_return false;
    if (cell->IsStateSet(GridCellState::Swapping)) // its item is about to leave
        co_await WaitUntil([cell] { return !cell->IsStateSet(GridCellState::Swapping); });
    // The cell stays reserved between removal and creation, so that nothing else fills it while
    // the task waits.
    co_await RemoveItemAsync(coordinate, {.ReserveCell = true});
    co_await CreateItemAsync(coordinate, type, color);
    co_return true;
}

std::vector<GridItemTypeColor> SwitcherSimulation::GetUniqueItemsUsed() const
{
    std::vector<GridItemTypeColor> used;
    const auto add = [&used](GridItemType type, GridColor color)
    {
        const GridItemTypeColor key{type, color};
        // A linear search in place of a set keeps the order in which the items were first met.
        // Type and colour both count, so a red and a blue item of one type are two entries.
        if (std::ranges::find(used, key) == used.end())
            used.push_back(key);
    };
    // Looks at the type alone, whatever the colour.
    const auto holds = [&used](GridItemType type)
    { return std::ranges::any_of(used, [type](const GridItemTypeColor& key) { return key.Type == type; }); };
    for (int index = 0; index < _parts.Grid.CellCount(); ++index)
    {
        const GridCell& cell = _parts.Grid.GetAtIndex(index);
        // The three layers of a cell are taken separately, since an overlay or base has a type of
        // its own.
        for (const GridItem* item : {cell.Item, cell.Overlay, cell.Base})
            if (item)
                add(item->Type, item->Color);
    }
    for (const SpawnableItem& item : _parts.Spawners.GetAllSpawnableItems())
    {
        add(item.type, item.color);
        add(item.above, GridColor::None);
    }
    // These items are on neither the board nor the spawner list at the start, but their spawners
    // bring them. This has to follow both loops, because a spawner may come from either.
    if (holds(GridItemType::BottleSpawner))
        add(GridItemType::Apple, GridColor::None);
    // The extra check ignores colour: Sand that is listed with some colour is enough, while add
    // alone would put a colourless entry beside it.
    if (holds(GridItemType::GrassSpawner) && !holds(GridItemType::Sand))
        add(GridItemType::Sand, GridColor::None);
    return used;
}

// --- What board items may do

Engine::Task<> SwitcherSimulation::RemoveItemAsync(GridItem& item, RemovalOptions options)
{
    // This and the removals below choose the layer and hand the work to the remover, so they share
    // its events, goals and statistics.
    return _itemRemover.RemoveAsync(item, CellLayer::Item, options);
}

Engine::Task<> SwitcherSimulation::RemoveItemAsync(GridCoordinate coordinate, RemovalOptions options)
{
    return _itemRemover.RemoveAsync(coordinate, CellLayer::Item, options);
}

Engine::Task<> SwitcherSimulation::RemoveBaseItemAsync(GridCoordinate coordinate)
{
    return _itemRemover.RemoveAsync(coordinate, CellLayer::Base);
}

Engine::Task<> SwitcherSimulation::RemoveOverlayItemAsync(GridCoordinate coordinate)
{
    return _itemRemover.RemoveAsync(coordinate, CellLayer::Overlay);
}

void SwitcherSimulation::RemoveItemInstant(GridItem& item)
{
    _itemRemover.RemoveInstant(item, CellLayer::Item);
}

void SwitcherSimulation::RemoveItemInstant(GridCoordinate coordinate, bool keepView)
{
    _itemRemover.RemoveInstant(coordinate, CellLayer::Item, {.KeepView = keepView});
}

void SwitcherSimulation::RemoveOverlayItemInstant(GridItem& item)
{
    _itemRemover.RemoveInstant(item, CellLayer::Overlay);
}

void SwitcherSimulation::RemoveOverlayItemInstant(GridCoordinate coordinate)
{
    _itemRemover.RemoveInstant(coordinate, CellLayer::Overlay);
}

Engine::Task<> SwitcherSimulation::RemoveItemSpawnPowerUpAsync(GridCoordinate coordinate,
                                                               GridItemType powerUp)
{
    return _itemRemover.RemoveAsync(coordinate, CellLayer::Item, {.KeepView = true}, powerUp);
}

Engine::Task<GridItem*> SwitcherSimulation::CreateItemAsync(GridCoordinate coordinate, GridItemType type,
                                                            GridColor color)
{
    return _itemCreator.CreateItemAsync(coordinate, type, color);
}

Engine::Task<GridItem*> SwitcherSimulation::CreateBaseAsync(GridCoordinate coordinate, GridItemType type)
{
    return _itemCreator.CreateBaseAsync(coordinate, type);
}

GridItem& SwitcherSimulation::CreateBaseInstant(GridCoordinate coordinate, GridItemType type,
                                                GridItemConfig config)
{
    return _itemCreator.CreateBase(coordinate, type, config);
}

GridItem& SwitcherSimulation::CreateAndFetchItem(GridCoordinate coordinate, GridItemType type)
{
    return _itemCreator.CreateItem(coordinate, type);
}

GridItem& SwitcherSimulation::CreateItemOutsideGrid(GridCoordinate startLocation, GridItemType type)
{
    return _itemCreator.CreateItemOutsideGrid(startLocation, type);
}

GridItem& SwitcherSimulation::ReplaceItem(GridCoordinate target, GridItemType type, GridItemConfig config,
                                          GridItemState state)
{
    // The instant removal leaves the cell reserved for the new item, which is created in the same
    // call; no stage of the tick runs in between.
    _itemRemover.RemoveInstant(target, CellLayer::Item, {.ReserveCell = true});
    return _itemCreator.CreateItem(target, type, GridColor::None, config, state);
}

void SwitcherSimulation::RemoveAndSwapItems(GridCoordinate from, GridCoordinate to)
{
    _itemRemover.RemoveInstant(to, CellLayer::Item, {.ReserveCell = true});
    if (!_parts.Grid.IsInsideGrid(from) || !_parts.Grid.IsInsideGrid(to))
        return;
    GridCell* target = _parts.Grid.Edit(to);
    // The exchange empties the source in the same step, so the item is never held by two cells.
    // The reservation from the removal above is lifted once the item is in place, since no
    // creation follows that could use it.
    target->Item = std::exchange(_parts.Grid.Edit(from)->Item, nullptr);
    target->ClearState(GridCellState::CellSpawnReserved);
}

Engine::Task<> SwitcherSimulation::ActivateItemAsync(GridCoordinate coordinate)
{
    return _specialItems.ActivateAsync(coordinate);
}

void SwitcherSimulation::AddProcessRequest(GridCoordinate source, GridItem* sourceItem, GridCoordinate target,
                                           GridItemOp op, HitOptions options)
{
    _cellProcessor.AddProcessRequest(source, sourceItem, target, op, options);
}

void SwitcherSimulation::AddProcessRequest(GridCoordinate source, GridItem* sourceItem, GridItem& target,
                                           GridItemOp op, HitOptions options)
{
    _cellProcessor.AddProcessRequest(source, sourceItem, target, op, options);
}

void SwitcherSimulation::AddProcessRequestInstant(GridCoordinate source, GridItem* sourceItem,
                                                  GridCoordinate target, GridItemOp op, HitOptions options)
{
    _cellProcessor.AddProcessRequestInstant(source, sourceItem, target, op, options);
}

void SwitcherSimulation::AddProcessRequestInstant(GridCoordinate source, GridItem* sourceItem,
                                                  GridItem& target, GridItemOp op, HitOptions options)
{
    // The item is turned into the cell it stands on at this moment, so the request is addressed to
    // a place and not to the item.
    _cellProcessor.AddProcessRequestInstant(source, sourceItem, ToGridCoord(target.Position), op, options);
}

TickWaits::Wait SwitcherSimulation::WaitForTicks(int ticks)
{
    // Counted from the current tick: 3 ticks asked for in tick 10 wait for tick 13, whose waits
    // are resolved after its stages.
    return _waits.UntilTick(_tickCount + ticks);
}

TickWaits::Wait SwitcherSimulation::WaitFor(float seconds)
{
    // The seconds are converted to simulation ticks, so the wait keeps pace with the ticks even
    // when they run faster than real time, as in TickUntilIdle.
    return _waits.UntilTick(_tickCount + _parts.Settings.CeiledTicks(seconds));
}

Engine::Task<> SwitcherSimulation::WaitUntil(std::function<bool()> condition)
{
    // Whatever the condition captures has to stay alive until it has come true.
    return _waits.Until(std::move(condition));
}

void SwitcherSimulation::PreventIdleState(float seconds)
{
    // Zero or a negative time does not cancel anything: the change is still reported, just without
    // a duration.
    if (seconds > 0)
        _idleState.SetStateChanged(seconds);
    else
        _idleState.SetStateChanged();
}

void SwitcherSimulation::CollectItem(GridItemType type, GridColor color, GridCoordinate coordinate)
{
    _collectionHandler.CollectItem(type, color, coordinate);
}

IPetInteractionContext* SwitcherSimulation::GetPetInteractionContext()
{
    // Null on a level without a pet board, so items have to check before they use it.
    return _parts.PetBoard ? &_parts.PetBoard->GetInteractionContext() : nullptr;
}

} // namespace Vorsk::Switcher

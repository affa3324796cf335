/*
 * Runs the end of a won level: leftover moves become boosters, the boosters go off, and the win is
 * reported. CompleteLevel enters the sequence if moves or boosters remain and otherwise reports
 * directly. After the celebration and the spawning, GridIdleStateEnter runs once by hand and then
 * on each idle event, until a pass finds no boosters. A click can cut this short at any wait: it
 * clears _isRunning, which the coroutines check when they resume, and reports the win itself.
 */
#include "switcher/simulation/EndSequenceHandler.h"

#include "core/Random.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/simulation/IPetBoard.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr float delayBetweenActions = 0.1f;
constexpr float delayMovesToBooster = 0.5f;
constexpr float delayBetweenActivation = 0.1f;
constexpr int celebratingPetSortOrder = 30;

std::vector<GridItem*> FindBoosters(const CellGrid& grid)
{
    return GetItemsWhere(grid, [](const GridItem& item) { return item.IsPowerUp(); });
}

} // namespace

Engine::Task<> EndSequenceHandler::CompleteLevel()
{
    ISwitcherMoves& moves = _simulation.Moves();
    moves.GameDone();
    // Boosters on their way to the board count too, so the sequence also runs with no moves left
    // but a booster remaining.
    if (moves.HasMovesLeft() || !GetAllBoostersLeft().empty())
    {
        co_await StartEndSequence();
        co_return;
    }
    if (!_simulation.LevelCompletedPre.IsEmpty())
    {
        co_await WaitForGame();
        moves.SetAmount(0);
    }
    ReportCompleted();
}

Engine::Task<> EndSequenceHandler::WaitForGame()
{
    _isLevelCompleting = true;
    // The listener may answer with a task, which holds the sequence up until it finishes, or with
    // nothing, in which case it goes straight on.
    if (auto prepared = _simulation.LevelCompletedPre.Ask(_simulation.Moves().Amount()))
        co_await std::move(*prepared);
}

// The board may settle again afterwards, but a win is paid out once.
void EndSequenceHandler::ReportCompleted()
{
    if (!std::exchange(_isReported, true))
        _simulation.LevelCompletedPost.Raise();
}

Engine::Task<> EndSequenceHandler::StartEndSequence()
{
    _isRunning = true;
    _simulation.Input().InputLocked = true;
    if (IPetBoard* petBoard = _simulation.PetBoard())
        petBoard->SetPetSortOrder(celebratingPetSortOrder);
    co_await WaitForGame();
    // Connected only after the wait above, so a click during that wait does not skip anything. The
    // celebration below can already be skipped.
    _globalInput = _simulation.GlobalInput.Connect([this] { InputWasClicked(); });
    if (auto celebration = _simulation.TriggerCelebrationCallback.Ask())
        co_await std::move(*celebration);
    // A click during the celebration has already reported the win, so the music is left out.
    if (!_wasClicked)
        _simulation.TriggerGameWonMusic.Raise();
    _simulation.SwapGoalToGold.Raise();
    // Nothing else reacts to the board from here on: no goals, no tutorial, no hints, no shuffle.
    _simulation.IdleState().ClearIdleState();

    // After a skip this still runs, but it places no boosters and only brings the move count to
    // zero.
    co_await SpawnBoostersBasedOnMoves(_simulation.Moves().Amount());
    if (!_isRunning)
        co_return;
    _gridIdle = _simulation.IdleState().GridIdle().Connect([this] { GridIdleStateEnter(); });
    // Boosters may already lie on a settled board, so the first pass does not wait for an idle
    // event. With no boosters at all it reports the win at once.
    GridIdleStateEnter();
}

Engine::Task<> EndSequenceHandler::SpawnBoostersBasedOnMoves(int moves)
{
    _skipMoveOverride = true;
    // Keeps cells rather than items, since the item in a cell may have changed by the time its
    // booster arrives.
    std::vector<GridCoordinate> pieces =
        GetCoordinatesWhere(_simulation.Grid(), [](const GridItem& item) { return item.IsPiece(); });
    co_await _simulation.WaitFor(delayBetweenActions);

    Core::RandomSource& random = _simulation.GetRandom();
    for (int i = 0; i < moves && i < std::ssize(pieces); ++i)
    {
        const int index = Core::PickIndex(random, static_cast<int>(pieces.size()));
        GridItemType type = GridItemType::Bomb;
        // Even turns give a line blast in a random direction and odd turns a bomb: three moves
        // make a line blast, a bomb and a line blast.
        if (i % 2 == 0)
            type = Core::PickIndex(random, 2) == 0 ? GridItemType::LineblastVertical
                                                   : GridItemType::LineblastHorizontal;
        if (!_isRunning)
            break;
        // Started without being awaited, so several boosters are under way at once: one sets off
        // every 0.1 and each takes 0.5 to arrive.
        _simulation.Start(SpawnMoveBooster(pieces[index], type));
        // Taken out so that no cell is picked twice.
        pieces.erase(pieces.begin() + index);
        _simulation.Moves().SetAmount(_simulation.Moves().Amount() - 1);
        co_await _simulation.WaitFor(delayBetweenActions);
    }
    // Gives the last booster time to arrive before the caller looks for boosters to set off.
    co_await _simulation.WaitFor(delayMovesToBooster);
    _simulation.Moves().SetAmount(0);
    co_await _simulation.WaitFor(delayBetweenActions);
}

Engine::Task<> EndSequenceHandler::SpawnMoveBooster(GridCoordinate coordinate, GridItemType type)
{
    // Listed while under way, so that GetAllBoostersLeft counts it before it is on the grid.
    _arriving.push_back(type);
    _simulation.EndSequenceBoosterEffect.Raise(coordinate);
    co_await _simulation.WaitFor(delayMovesToBooster);
    _arriving.erase(_arriving.begin()); // all take the same time
    // The cell may have emptied during the wait, and then no booster is placed.
    if (_simulation.Grid().GetItem(coordinate))
        _simulation.ReplaceItem(coordinate, type, GridItemConfig::Default, GridItemState::None);
}

// Each time that the board has settled, until nothing is left to go off.
void EndSequenceHandler::GridIdleStateEnter()
{
    const std::vector<GridItem*> boosters = FindBoosters(_simulation.Grid());
    for (int i = 0; i < std::ssize(boosters); ++i)
    {
        ColorBombTriggerActivationData data;
        // Staggers the boosters in the order found: the first goes off at once, the third after
        // 0.2, cut down to whole ticks.
        data.Delay = _simulation.GetSettings().TruncatedTicks(static_cast<float>(i) * delayBetweenActivation);
        const GridCoordinate cell = ToGridCoord(boosters[i]->Position);
        const ItemOperation operation{GridItemOp::ColorBombActivation, cell, boosters[i], cell, -1, data};
        _simulation.Start(boosters[i]->InteractAsync(operation, _simulation));
    }
    // Boosters were started, so the win waits for a later pass, which also picks up any that are
    // still there.
    if (!boosters.empty())
        return;
    ReportCompleted();
    _globalInput.Disconnect();
}

void EndSequenceHandler::InputWasClicked()
{
    if (!AllowSkip)
        return;
    // Disconnected first, so a second click cannot run the skip again.
    _globalInput.Disconnect();
    // SpawnBoostersBasedOnMoves leaves its loop at the next check, and StartEndSequence then
    // returns before it connects to the idle event.
    _isRunning = false;
    _wasClicked = true; // the game may end its celebration as soon as it hears of the win
    // Stops further passes if the boosters were already going off.
    _gridIdle.Disconnect();
    ReportCompleted();
    _simulation.IdleState().ClearIdleState();
}

std::vector<GridItemType> EndSequenceHandler::GetAllBoostersLeft() const
{
    std::vector<GridItemType> types = _arriving;
    for (const GridItem* booster : FindBoosters(_simulation.Grid()))
        types.push_back(booster->Type);
    return types;
}

} // namespace Vorsk::Switcher

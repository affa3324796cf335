/*
 * Swaps pieces on a settled board for the boosters that wait in two lists. Each time the board
 * goes idle, a coroutine waits for a running shuffle, locks the input and works through the chosen
 * boosters and then the streak boosters. Both ways need enough pieces, wait for rest, choose cells
 * and remove the piece before they create the booster. A list is kept until its boosters are
 * placed, so an attempt that stops early is taken up at the next idle, and the listener
 * disconnects only when both are empty.
 */
#include "switcher/simulation/PreGameSpawnerHandler.h"

#include "core/Random.h"
#include "engine/base/FrameClock.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/LevelData.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/items/IInteractionContext.h"
#include "switcher/items/PieceGridItem.h"
#include "switcher/items/PowerUpGridItem.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/InputHandler.h"
#include "switcher/simulation/ShuffleHandler.h"
#include "switcher/simulation/SwitcherStatCollector.h"
#include "switcher/simulation/TutorialHandler.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

// Both flags serve the gap between removing a piece and creating its booster: the cell is
// reserved, and the old view stays until KillView.
constexpr RemovalOptions replacement{.ReserveCell = true, .KeepView = true};

// The view of the replaced piece has stayed until its booster is shown.
void KillView(GridItem* piece)
{
    if (piece)
        static_cast<PieceGridItem*>(piece)->KillItem.Raise();
}

} // namespace

PreGameSpawnerHandler::PreGameSpawnerHandler(IInteractionContext& context, const CellGridData* levelGrid,
                                             int stoppingBoosterSpawn, const ShuffleHandler& shuffle,
                                             InputHandler& input, GridIdleStateHandler& idleState,
                                             TutorialHandler& tutorial, SwitcherStatCollector& statistics)
    : StoppingBoosterSpawn(stoppingBoosterSpawn)
    , _context(context)
    , _levelGrid(levelGrid)
    , _shuffle(shuffle)
    , _input(input)
    , _idleState(idleState)
    , _tutorial(tutorial)
    , _statistics(statistics)
{
}

void PreGameSpawnerHandler::SetupGridIdleHandler()
{
    _gridIdle = _idleState.GridIdle().Connect([this] { _context.Start(GridEnterIdleState()); });
}

// Runs once for each idle signal and may be suspended for many frames, so a later signal can
// arrive while an earlier run is still at work.
Engine::Task<> PreGameSpawnerHandler::GridEnterIdleState()
{
    if (_tutorial.IsTutorialActive())
    {
        if (!_tutorial.IsTutorialMultiMoveAllowed())
            co_return;
        // Lifts the hold that PreGameBoosterSpawn keeps during a tutorial. Streak boosters have no
        // such exception and stay pending until the tutorial is over.
        _tutorial.IgnorePreGameBoosterSkip = true;
    }
    while (_shuffle.IsShuffling())
        co_await _context.GetFrameClock().NextFrame();
    // A long placement can look settled in between.
    if (_isSpawning || _isPlacing)
        co_return;

    // Set even when no booster waits, and kept across both spawns, because PredictiveMatchFinder
    // puts off its search while this is true.
    _isSpawning = true;
    // Remembered because the lists may be empty by the end. The input is unlocked only if this run
    // has locked it.
    const bool locksInput = HasBoostersToSpawn();
    if (locksInput)
        _input.InputLocked = true;
    // The list is passed by value. The spawn overwrites and clears the member while it still reads
    // its own copy.
    if (!_preGameBoosters.empty())
        co_await PreGameBoosterSpawn(_preGameBoosters);
    if (!_streakBoosters.empty())
        co_await StreakBonusBoosterSpawn(_streakBoosters);
    // Boosters that found no room keep the connection alive, and the next idle tries them again.
    if (!HasBoostersToSpawn())
        _gridIdle.Disconnect();
    _isSpawning = false;
    if (locksInput)
        _input.InputLocked = false;
}

// Each valid piece adds 1, so 3 boosters on a board with 2 such pieces are refused. A
// StoppingBoosterSpawn above 0 refuses them however many pieces there are.
bool PreGameSpawnerHandler::HasRoomFor(std::size_t boosters) const
{
    const CellGrid& grid = _context.GetCellGrid();
    std::size_t pieces = 0;
    for (int index = 0; index < grid.CellCount(); ++index)
        pieces += IsValidPiece(grid.GetAtIndex(index));
    return StoppingBoosterSpawn <= 0 && pieces >= boosters;
}

std::vector<GridCoordinate> PreGameSpawnerHandler::FindDesignedPieces() const
{
    std::vector<GridCoordinate> pieces;
    if (!_levelGrid)
        return pieces;
    // Beside a pet board the level is played turned by half.
    const bool isTurned = _context.GetPetInteractionContext() != nullptr;
    // Turning by half maps a cell to corner minus cell: on a 9 by 9 board the corner is (8, 8),
    // and (1, 2) becomes (7, 6).
    const GridCoordinate corner(_levelGrid->Width - 1, _levelGrid->Height - 1);
    for (int index = 0; index < std::ssize(_levelGrid->Cells); ++index)
    {
        const GridCoordinate coordinate = GridCoordinate::GetCoord(index, _levelGrid->Width);
        const auto& item = _levelGrid->Cells[index].Item;
        if (item && HasItemAttribute(item->Type, GridItemType::Piece))
            pieces.push_back(isTurned ? corner - coordinate : coordinate);
    }
    return pieces;
}

// A booster takes the place of a piece that the refill brought in and that no power-up could be made with.
// Only when there are no such pieces left it takes others.
PreGameSpawnerHandler::AllowedCells PreGameSpawnerHandler::FetchAllowedPieces() const
{
    const CellGrid& grid = _context.GetCellGrid();
    const std::vector<GridCoordinate> designed = FindDesignedPieces();
    CoordinateSet reserved(designed.begin(), designed.end());
    for (const MatchFound& move : FindPossibleSwaps(grid))
        if (HasItemAttribute(move.itemTypeCreated, GridItemType::PowerUp))
        {
            // Both swapped cells and the whole match are reserved, since replacing one of them
            // would take that move from the player.
            reserved.insert({move.first, move.second});
            reserved.insert(move.coordinatesInvolved.begin(), move.coordinatesInvolved.end());
        }
    AllowedCells cells;
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const GridCoordinate coordinate = GridCoordinate::GetCoord(index, grid.Width());
        if (IsValidPiece(grid.GetAtIndex(index)))
            (reserved.contains(coordinate) ? cells.Fallback : cells.Preferred).push_back(coordinate);
    }
    return cells;
}

// Whether the board still is as it was when the cells were chosen.
bool PreGameSpawnerHandler::HoldPieces(const AllowedCells& cells) const
{
    // Cells already used do not fail this test, because the picker has taken them off the lists.
    // Two empty lists pass it, so callers check for emptiness themselves.
    const auto holdsPiece = [this](GridCoordinate cell)
    { return IsValidPiece(*_context.GetCellGrid().Get(cell)); };
    return std::ranges::all_of(cells.Preferred, holdsPiece) &&
           std::ranges::all_of(cells.Fallback, holdsPiece);
}

Engine::Task<> PreGameSpawnerHandler::WaitForRestAsync()
{
    const CellGrid& grid = _context.GetCellGrid();
    if (!IsAtRest(grid))
        co_await _context.WaitUntil([&grid] { return IsAtRest(grid); });
}

// Fallback is touched only once Preferred is empty. The chosen cell is erased, so no two boosters
// get the same one. At least one list must hold a cell.
GridCoordinate PreGameSpawnerHandler::DefaultCoordPicker(AllowedCells& cells)
{
    auto& list = cells.Preferred.empty() ? cells.Fallback : cells.Preferred;
    const int index = Core::PickIndex(_context.GetRandom(), static_cast<int>(list.size()));
    const GridCoordinate coordinate = list[index];
    list.erase(list.begin() + index);
    return coordinate;
}

GridItem& PreGameSpawnerHandler::CreateBooster(GridCoordinate coordinate, GridItemType type)
{
    GridItem& booster = _context.CreateAndFetchItem(coordinate, type);
    // Creating the item comes first, then the statistics take it back, so that a booster brought
    // into the level is not counted as one made in play.
    _statistics.RemoveBoosterCreated(type);
    return booster;
}

// --- One after the other

Engine::Task<> PreGameSpawnerHandler::PreGameBoosterSpawn(std::vector<GridItemType> boosters)
{
    // Stored before the early returns below, so that boosters which are held back or find no room
    // stay pending.
    _preGameBoosters = boosters;
    const bool isHeldBack = _tutorial.IsTutorialActive() && !_tutorial.IgnorePreGameBoosterSkip;
    if (isHeldBack || !HasRoomFor(boosters.size()))
        co_return;
    // Makes an idle signal during the placement return early, also when this coroutine was not
    // started by GridEnterIdleState.
    _isPlacing = true;
    _idleState.SetStateChanged(2);
    _tutorial.SkipNextIdle = true;
    co_await _context.WaitFor(0.1f);
    co_await WaitForRestAsync();
    // The board may have lost pieces during the waits, so the first check no longer counts.
    if (!HasRoomFor(boosters.size()))
    {
        _isPlacing = false;
        co_return;
    }

    AllowedCells cells = FetchAllowedPieces();
    for (int index = 0; index < std::ssize(boosters); ++index)
    {
        co_await WaitForRestAsync();
        // Earlier boosters or falling items may have changed the board since the cells were
        // chosen. One cell without a valid piece is enough to choose all of them anew.
        if (!HoldPieces(cells))
            cells = FetchAllowedPieces();
        if (cells.IsEmpty())
        {
            // Keeps only what is not placed yet: of 3 boosters, a stop at index 1 leaves the last
            // two for the next idle.
            _preGameBoosters.assign(boosters.begin() + index, boosters.end());
            _isPlacing = false;
            co_return;
        }
        const GridCoordinate coordinate = DefaultCoordPicker(cells);
        // Fetched before the removal, as the cell will not lead to the old piece afterwards, and
        // KillView still needs it.
        GridItem* piece = _context.GetCellGrid().GetItem(coordinate);
        co_await _context.RemoveItemAsync(coordinate, replacement);
        co_await _context.WaitForTicks(5);
        GridItem& booster = CreateBooster(coordinate, boosters[index]);
        static_cast<PowerUpGridItem&>(booster).PreGameBoosterSpawn.Raise(index);
        KillView(piece);
    }
    _preGameBoosters.clear();
    _isPlacing = false;
    co_await _context.WaitFor(0.5f);
}

// --- All at once

Engine::Task<> PreGameSpawnerHandler::StreakBonusBoosterSpawn(std::vector<GridItemType> boosters)
{
    _streakBoosters = boosters;
    // Unlike the chosen boosters, these wait for the end of a tutorial whatever
    // IgnorePreGameBoosterSkip says.
    if (_tutorial.IsTutorialActive() || !HasRoomFor(boosters.size()))
        co_return;
    _isPlacing = true;
    _idleState.SetStateChanged(5);
    _tutorial.SkipNextIdle = true;
    StartStreakBoosterSpawn.Raise(static_cast<int>(boosters.size()));
    co_await _context.WaitFor(0.5f);
    co_await WaitForRestAsync();
    if (!HasRoomFor(boosters.size()))
    {
        _isPlacing = false;
        co_return;
    }

    AllowedCells cells = FetchAllowedPieces();
    std::vector<Engine::Task<>> spawns;
    // Nothing suspends between the room check and these picks, so there is a cell for each
    // booster. All cells are picked before the tasks are awaited together.
    for (int index = 0; index < std::ssize(boosters); ++index)
        spawns.push_back(SpawnStreakBooster(DefaultCoordPicker(cells), boosters[index], index));
    co_await Engine::WhenAll(std::move(spawns));
    StreakBoostersSpawned.Raise();
    co_await _context.WaitFor(0.75f);
    _streakBoosters.clear();
    _isPlacing = false;
}

Engine::Task<> PreGameSpawnerHandler::SpawnStreakBooster(GridCoordinate coordinate, GridItemType type,
                                                         int index)
{
    GridItem* piece = _context.GetCellGrid().GetItem(coordinate);
    co_await _context.RemoveItemAsync(coordinate, replacement);
    // The flag is set from outside. Until then the piece is already gone from the board and only
    // its view is left.
    while (!StreakEventSet)
        co_await _context.GetFrameClock().NextFrame();
    GridItem& booster = CreateBooster(coordinate, type);
    // The old view is removed by the callback, when the booster's animation asks for it. The
    // pointer is captured by value because this coroutine may have ended by then.
    static_cast<PowerUpGridItem&>(booster).PreGameBoosterStreakSpawn.Raise(index,
                                                                           [piece] { KillView(piece); });
}

} // namespace Vorsk::Switcher

/*
 * Carries out the player's swaps. TryStartSwap checks the move, marks both cells and items and
 * stores a request; Tick slides the items and lets their cells trade them halfway. Finish then
 * judges the result: a match or a power-up makes the swap count, otherwise the same items are sent
 * back through a second request. Moves are reported to ISwitcherMoves from here, at most once for
 * a swap. The marks of the player's move stay on matched items for ItemMatcher to read.
 */
#include "switcher/simulation/ItemSwapper.h"

#include "engine/base/Easing.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/Match.h"
#include "switcher/board/SwapRules.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/CuckooGridItem.h"
#include "switcher/items/IInteractionContext.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/SpecialItemsHandler.h"
#include "switcher/simulation/SwitcherMoves.h"
#include "switcher/simulation/SwitcherStatCollector.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

// Cleared together, so that no item keeps its direction without the mark of who moved it.
constexpr GridItemState moveStates = GridItemState::FirstMovedItem | GridItemState::SecondMovedItem |
                                     GridItemState::HorizontalMove | GridItemState::VerticalMove;

// The first item must exist. The second is null when the swap goes into an empty cell, and then
// the first decides alone.
template <class Condition>
bool Either(const SwapRequest& swap, Condition&& condition)
{
    return condition(*swap.FirstItem) || (swap.SecondItem && condition(*swap.SecondItem));
}

// False for a swap into an empty cell, so callers may use SecondItem freely once this holds.
template <class Condition>
bool Both(const SwapRequest& swap, Condition&& condition)
{
    return condition(*swap.FirstItem) && swap.SecondItem && condition(*swap.SecondItem);
}

bool IsBlocker(const GridItem& item)
{
    return item.IsBlocker();
}

bool IsPowerUp(const GridItem& item)
{
    return item.IsPowerUp();
}

bool CanActivate(const GridItem& item)
{
    return item.CanActivate();
}

// A cuckoo that stands on the floor may always be moved.
bool IsGroundedCuckoo(const GridItem* item)
{
    const auto* cuckoo = dynamic_cast<const CuckooGridItem*>(item);
    return cuckoo && cuckoo->ReachedFloor;
}

// Accepts null, which spares the callers a check of their own.
bool DropsToFloor(const GridItem* item)
{
    return item && (item->Type == GridItemType::Cuckoo || item->Type == GridItemType::LockObstacleKey);
}

} // namespace

ItemSwapper::ItemSwapper(CellGrid& grid, const IMatcher& matcher, GridIdleStateHandler& idleState,
                         SpecialItemsHandler& specialItems, ISwitcherMoves& moves,
                         const SwitcherSimulationSettings& settings, IInteractionContext& context,
                         const SpawnerGrid& spawners, SwitcherStatCollector& statistics)
    : _grid(grid)
    , _matcher(matcher)
    , _idleState(idleState)
    , _specialItems(specialItems)
    , _moves(moves)
    , _settings(settings)
    , _context(context)
    , _spawners(spawners)
    , _statistics(statistics)
{
}

bool ItemSwapper::TryStartSwap(GridCoordinate first, GridCoordinate second)
{
    if (!CanMakeSwap(_grid, first, second, &_spawners))
        return false;
    // From (2, 5) to (3, 5) the rows are equal, so the move is horizontal.
    const GridItemState axis =
        first.Y == second.Y ? GridItemState::HorizontalMove : GridItemState::VerticalMove;
    const SwapRequest swap{_grid.GetItem(first), first, _grid.GetItem(second), second};
    for (const GridCoordinate coordinate : {first, second})
    {
        // Swapping takes the place of a reservation by a falling item: the cell is no longer
        // waiting for one.
        GridCell& cell = *_grid.Edit(coordinate);
        cell.SetState(GridCellState::Swapping, cell.Item);
        cell.ClearState(GridCellState::ToBeOccupied);
        if (cell.Item) // may have landed just now, and stay where it is
            cell.Item->PreviousPosition = cell.Item->Position;
    }
    _grid.SetStateOnItem(*swap.FirstItem, GridItemState::Swapping | GridItemState::FirstMovedItem | axis);
    if (swap.SecondItem)
        _grid.SetStateOnItem(*swap.SecondItem,
                             GridItemState::Swapping | GridItemState::SecondMovedItem | axis);
    _swaps.push_back(swap);
    ItemSwapStarted.Raise(*swap.FirstItem, swap.SecondItem);
    return true;
}

void ItemSwapper::Tick()
{
    // The newest first; a swap back is appended and begins in the next tick.
    for (std::size_t i = _swaps.size(); i-- > 0;)
    {
        _idleState.SetStateChanged();
        // With a duration of 6 the items move in ticks 1 to 6, and the seventh finishes the swap.
        if (++_swaps[i].CurrentTick <= _settings.SwapDuration.Ticks)
        {
            MoveItems(_swaps[i]);
            continue;
        }
        // Copied and erased first, because Finish may append the swap back, and a reference into
        // the vector would not survive that.
        const SwapRequest swap = _swaps[i];
        _swaps.erase(_swaps.begin() + static_cast<std::ptrdiff_t>(i));
        Finish(swap);
    }
}

void ItemSwapper::MoveItems(const SwapRequest& swap)
{
    // Tick comes here only while CurrentTick lies between 1 and the duration, so the divisor is
    // never zero and the last step gives exactly 1.
    const float passed =
        static_cast<float>(swap.CurrentTick) / static_cast<float>(_settings.SwapDuration.Ticks);
    const float progress = Engine::Easing::EaseQuadratic(passed, Engine::Easing::EasingMode::EaseOut);
    MoveItem(*swap.FirstItem, swap.FirstPosition, swap.SecondPosition, progress);
    // A power-up moves into the other one.
    if (swap.SecondItem && !Both(swap, IsPowerUp))
        MoveItem(*swap.SecondItem, swap.SecondPosition, swap.FirstPosition, progress);
}

// Works from the start cell and the total progress instead of adding up steps, so no rounding
// error builds up over the ticks.
void ItemSwapper::MoveItem(GridItem& item, GridCoordinate from, GridCoordinate to, float progress)
{
    const Engine::Vec2f start = from.ToVector2();
    item.PreviousPosition = item.Position;
    item.Position = start + (to.ToVector2() - start) * progress;

    // The cells trade their items as soon as the item is nearer to the other cell.
    GridItem*& ahead = _grid.Edit(to)->Item;
    // On the way from column 2 to column 3 a progress of 0.51 puts the item at 2.51, and the cells
    // trade. The second item's call then finds the first one in its old cell and leaves the trade
    // as it is. Two power-ups never trade: each stays in its own cell until they merge.
    GridItem*& behind = _grid.Edit(from)->Item;
    const bool arePowerUps = item.IsPowerUp() && ahead && ahead->IsPowerUp();
    if (behind == &item && ToGridCoord(item.Position) == to && !arePowerUps)
        std::swap(ahead, behind);
}

// Ends a swap or a swap back. The way back only tidies up the states and returns before moves,
// power-ups or the floor are looked at; a first swap goes on to count the move and set off what it
// caused.
void ItemSwapper::Finish(const SwapRequest& swap)
{
    // Read before the loop below clears the very state it depends on.
    const bool isBack =
        Either(swap, [](const GridItem& i) { return i.IsStateSet(GridItemState::SwappingBack); });
    for (GridItem* item : {swap.FirstItem, swap.SecondItem})
        if (item)
        {
            item->PreviousPosition = item->Position;
            _grid.ClearStateOnItem(*item, isBack ? GridItemState::SwappingBack : GridItemState::Swapping);
        }
    for (const GridCoordinate coordinate : {swap.FirstPosition, swap.SecondPosition})
        _grid.ClearStateOnCell(coordinate, GridCellState::Swapping);

    bool hasMatches = FinishMoveStates(swap);
    const bool hasPowerUp = Either(swap, CanActivate);
    const bool hasColorBomb =
        Either(swap, [](const GridItem& i) { return i.Type == GridItemType::Colorbomb; });
    // A match or a power-up is needed, yet two blockers never make a valid swap, nor does a colour
    // bomb with a blocker.
    bool isValid =
        (hasMatches || hasPowerUp) && !(hasColorBomb && Either(swap, IsBlocker)) && !Both(swap, IsBlocker);
    // Setting hasMatches as well makes the swap of a grounded cuckoo cost a move, though no line
    // was made.
    if (!isValid && (IsGroundedCuckoo(swap.FirstItem) || IsGroundedCuckoo(swap.SecondItem)))
        isValid = hasMatches = true;
    if (!isValid)
        for (GridItem* item : {swap.FirstItem, swap.SecondItem})
            if (item)
                _grid.ClearStateOnItem(*item, moveStates);
    if (isBack)
        return;
    if (!isValid)
        SwapBack(swap);

    // The move is counted here for a match, and hasMatches tells FirePowerUps that this is done.
    // InvalidSwapWasMade is left for swaps with neither a match nor a power-up.
    if (hasMatches)
        _moves.MakeMove();
    else if (!hasPowerUp)
        InvalidSwapWasMade.Raise();
    if (hasPowerUp)
        FirePowerUps(swap, hasMatches);
    if (isValid)
        ReachFloor(swap);
}

// Only items that made a match keep the marks of the player's move.
bool ItemSwapper::FinishMoveStates(const SwapRequest& swap)
{
    // The items have changed places by now, so a match at the first position belongs to the second
    // item and the other way round.
    const bool atFirst = !_matcher.HasMatchesFrom(_grid, swap.FirstPosition).Coordinates.empty();
    const bool atSecond = !_matcher.HasMatchesFrom(_grid, swap.SecondPosition).Coordinates.empty();
    if (!atFirst && swap.SecondItem)
        _grid.ClearStateOnItem(*swap.SecondItem, moveStates);
    if (!atSecond)
        _grid.ClearStateOnItem(*swap.FirstItem, moveStates);
    return atFirst || atSecond;
}

void ItemSwapper::SwapBack(const SwapRequest& swap)
{
    for (GridItem* item : {swap.FirstItem, swap.SecondItem})
        if (item)
            _grid.SetStateOnItem(*item, GridItemState::SwappingBack);
    // Finish has just released both cells; they are taken again for the way back.
    _grid.SetStateOnCell(swap.FirstPosition, GridCellState::Swapping, swap.FirstItem);
    _grid.SetStateOnCell(swap.SecondPosition, GridCellState::Swapping, swap.SecondItem);
    // The items keep their order and only the positions are exchanged, so the first item now
    // starts from the second position.
    _swaps.push_back({swap.FirstItem, swap.SecondPosition, swap.SecondItem, swap.FirstPosition});
}

void ItemSwapper::FirePowerUps(const SwapRequest& swap, bool moveTaken)
{
    const auto takeMove = [&]
    {
        // The exchange sets the flag and returns its old value, so a move is made only if none was
        // taken for this swap.
        if (!std::exchange(moveTaken, true))
            _moves.MakeMove();
    };
    // Two items that can activate are merged instead of set off one by one. With a single one both
    // cells are tried, and the second call is made only when the first activated nothing.
    if (Both(swap, CanActivate))
    {
        if (_specialItems.TryMergeItems(swap))
        {
            _statistics.MergeBoostersCreated(swap.FirstItem->Type, swap.SecondItem->Type);
            takeMove();
            ItemsMerged.Raise(*swap.FirstItem, *swap.SecondItem);
        }
    }
    else if (_specialItems.TryActivateItem(swap.FirstPosition, swap.SecondPosition) ||
             _specialItems.TryActivateItem(swap.SecondPosition, swap.FirstPosition))
        takeMove();
}

// For a cuckoo or key that the swap itself brought down to the floor. Each item is checked at the
// cell it moved to, not the one it came from.
void ItemSwapper::ReachFloor(const SwapRequest& swap)
{
    const auto reach = [this](GridItem* item, GridCoordinate from, GridCoordinate to)
    {
        if (!DropsToFloor(item) || !IsAtFloor(_grid, to))
            return false;
        // Started through the context and not awaited: the swap is over, whatever the item still
        // does.
        _context.Start(item->InteractAsync({GridItemOp::ReachedFloor, from, item, to, -1, {}}, _context));
        return true;
    };
    if (!reach(swap.FirstItem, swap.FirstPosition, swap.SecondPosition))
        reach(swap.SecondItem, swap.SecondPosition, swap.FirstPosition);
}

} // namespace Vorsk::Switcher

#include "switcher/simulation/CellUpdater.h"

#include "switcher/board/BoardQueries.h"
#include "switcher/board/SpawnerGrid.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/IInteractionContext.h"
#include "switcher/simulation/GridIdleStateHandler.h"

#include <boost/container/static_vector.hpp>

#include <algorithm>
#include <cmath>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

constexpr GridItemState slideStates =
    GridItemState::FallingDiagonallyLeft | GridItemState::FallingDiagonallyRight;

// Butterflies and ladybugs travel with the item that they cover.
GridItem* GetFollower(const GridCell* cell)
{
    return cell && cell->Overlay && cell->Overlay->CanFollow() ? cell->Overlay : nullptr;
}

// Spares most moves the rounding: they end in the cell where they began.
bool IsNearest(GridCoordinate cell, const Engine::Vec2f& position)
{
    return std::abs(position.y - static_cast<float>(cell.Y)) < 0.5f &&
           std::abs(position.x - static_cast<float>(cell.X)) < 0.5f;
}

// With nowhere to go below it and to both sides of that, an item stays where it is. Most do.
bool IsHeld(const GridCell& cell, GridCoordinate coordinate, int width)
{
    if (coordinate.Y == 0)
        return true;
    const auto isTaken = [](const GridCell& place)
    {
        constexpr GridCellState kept =
            GridCellState::ToBeOccupied | GridCellState::CellSpawnReserved | GridCellState::Swapping;
        return (place.Item && !place.Item->IsFalling()) || HasAny(place.State, kept);
    };
    const auto fallsStraight = [](const GridCell& place)
    {
        return place.Item && !place.Overlay && !place.Item->IsSliding() &&
               !place.Item->IsStateSet(GridItemState::MarkedForRemoval);
    };
    // Nothing slides into a gap, into a column that comes down, or into a hole that the item above it fills.
    const auto isClosed = [&](const GridCell& side)
    {
        const GridCell& above = (&side)[width];
        return isTaken(side) || fallsStraight(side) || side.IsVoid() ||
               (!side.Item && !side.Overlay && fallsStraight(above) && !above.Item->IsStatic());
    };
    const GridCell* below = &cell - width;
    if (!isTaken(*below) && !cell.IsFloor)
        return false;
    return (coordinate.X == 0 || isClosed(below[-1])) && (coordinate.X == width - 1 || isClosed(below[1]));
}

} // namespace

CellUpdater::CellUpdater(CellGrid& grid, const SpawnerGrid& spawners, GridIdleStateHandler& idleState,
                         const SwitcherSimulationSettings& settings, IInteractionContext& context)
    : _grid(grid)
    , _spawners(spawners)
    , _idleState(idleState)
    , _settings(settings)
    , _context(context)
    , _gravity(settings.Gravity * settings.GravityFactor)
{
}

void CellUpdater::Tick(FixedTime time)
{
    // Where nothing happened, nothing will until a cell changes there or beside it.
    const CellGrid::Columns changed = _grid.TakeChangedColumns();
    for (int x = 0; x < _grid.Width(); ++x)
    {
        const CellGrid::Columns restless = changed | _grid.ChangedColumns();
        if (!(restless | restless << 1 | restless >> 1).test(x))
            continue;
        UpdateColumn(x, time);
    }
}

void CellUpdater::UpdateColumn(int x, FixedTime time)
{
    const int width = _grid.Width();
    const int height = _grid.FullHeight();
    const GridCell* cell = _grid.GetFullGrid(x, 0);
    for (int y = 0; y < height; ++y, cell += width)
    {
        if (!cell->Item)
            continue;
        GridItem& item = *cell->Item;
        // What has slid here from the column before moves on in the same tick, and is seen going all the way.
        if (item.LastMoveTick != time.TickCount)
        {
            if (!item.IsSwapping())
                item.PreviousPosition = item.Position;
            if (cell->Overlay)
                cell->Overlay->PreviousPosition = cell->Overlay->Position;
        }
        if (cell->ItemIsStaticByOverlay() && !item.IsFalling())
            continue;
        if (item.FallDelayTicks > 0)
        {
            _grid.NoteChange(x);
            --item.FallDelayTicks;
            continue;
        }
        if (item.IsStateSet(GridItemState::MarkedForRemoval))
            continue;
        if (!item.IsFalling() && !IsHeld(*cell, {x, y}, width))
            TryStartFall(item, {x, y});
        if (item.IsFalling())
            Fall(item, *cell, {x, y}, time);
        if (item.LandingDelayTicks > 0)
        {
            _idleState.SetStateChanged();
            _grid.NoteChange(x);
            --item.LandingDelayTicks;
        }
    }
}

// --- Starting to fall

void CellUpdater::TryStartFall(GridItem& item, GridCoordinate cell)
{
    if (item.IsStatic())
        return;
    if (item.IsActive() || item.CantStartFalling())
        return _grid.NoteChange(cell.X); // it may fall as soon as it has ended
    GridCoordinate target = cell.Down();
    if (!IsAtFloor(_grid, cell) && CanFallFrom(cell, target))
    {
        item.TargetCoordinate = target;
        _grid.SetStateOnItem(item, GridItemState::Falling);
    }
    else if (!TryStartSlide(item, cell, RightSide) && !TryStartSlide(item, cell, LeftSide))
        return;

    // What lies on top follows a little later.
    const GridCell* above = _grid.GetFullGrid(cell.Up());
    if (above && above->Item && !above->Item->IsFalling() && above->Item->FallDelayTicks == 0)
        above->Item->FallDelayTicks = static_cast<std::int16_t>(_settings.FallDelayDuration.Ticks);
}

bool CellUpdater::TryStartSlide(GridItem& item, GridCoordinate cell, const Side& side)
{
    if (!CanSlide(cell, side) || !MaySlideBeforeItsColumn(cell, side))
        return false;
    _grid.SetStateOnItem(item, side.State);
    Book(item, side.Below(cell));
    return true;
}

bool CellUpdater::IsFree(const GridCell* cell, bool ignoreBookings) const
{
    return cell && (!cell->Item || cell->Item->IsFalling()) &&
           !cell->IsStateSet(GridCellState::CellSpawnReserved) &&
           (ignoreBookings || !cell->IsStateSet(GridCellState::ToBeOccupied));
}

bool CellUpdater::IsBelowSpawner(GridCoordinate cell) const
{
    const int spawner = _spawners.GetSpawnerYPosition(cell.X);
    return spawner == SpawnerGrid::NoSpawner || cell.Y <= spawner;
}

bool CellUpdater::CanFallFrom(GridCoordinate from, GridCoordinate& target) const
{
    const GridCell* cell = _grid.GetFullGrid(target);
    if (!IsFree(cell, false) || cell->IsStateSet(GridCellState::Swapping))
        return false;
    if (cell->IsVoid() && IsBelowSpawner(from))
        while (cell->IsVoid())
        {
            target = target.Down();
            cell = _grid.GetFullGrid(target);
            if (!IsFree(cell, false))
                return false;
        }
    return true;
}

bool CellUpdater::CanSlide(GridCoordinate from, const Side& side) const
{
    return CanSlideTo(from, side.Below(from), side, false);
}

bool CellUpdater::CanSlideTo(GridCoordinate from, GridCoordinate target, const Side& side,
                             bool ignoreBookings) const
{
    const GridCell* cell = _grid.Get(target);
    return IsFree(cell, ignoreBookings) && !cell->IsVoid() &&
           !HasAny(cell->State, GridCellState::Swapping | GridCellState::CellSlideNotAvailable) &&
           !_grid.GetFullGrid(from)->NotTargetable() && IsClosedAbove(target, side);
}

// A hole that something from above can fill is not for sliding.
bool CellUpdater::IsClosedAbove(GridCoordinate target, const Side& side) const
{
    const auto slidesOn = [&](const GridItem& inTarget)
    {
        const GridCell* above = _grid.GetFullGrid(target.Up());
        return inTarget.IsStateSet(side.State) && !inTarget.IsStatic() && above && !above->Item;
    };
    for (GridCoordinate place = target; const GridCell* cell = _grid.GetFullGrid(place); place = place.Up())
    {
        if (cell->IsStateSet(GridCellState::CellSpawnReserved))
            return false;
        if (cell->ItemIsStaticByOverlay())
            return true;
        if (!cell->Item || cell->Item->IsStateSet(GridItemState::MarkedForRemoval))
        {
            if (_spawners.HasSpawner(place.X) && place.Y >= _spawners.GetSpawnerYPosition(place.X))
                return false;
        }
        else if (place != target || !slidesOn(*cell->Item))
            return cell->Item->IsStatic();
    }
    return true;
}

bool CellUpdater::MaySlideBeforeItsColumn(GridCoordinate cell, const Side& side) const
{
    for (const GridCoordinate neighbour : {cell.Up(), cell.Down()})
        if (const GridItem* item = _grid.GetItem(neighbour); item && item->IsSliding())
            return false;
    for (GridCoordinate above = cell.Up();; above = above.Up())
    {
        const GridCell* place = _grid.Get(above);
        if (!place || place->NotTargetable() || (place->Overlay && place->Overlay->IsStatic()) ||
            !place->Item || place->Item->IsStatic() || place->Item->IsFalling())
            return true;
        if (CanSlideTo(cell, side.Below(above), side, true))
            return false;
    }
}

bool CellUpdater::HoldsItemSliding(GridCoordinate cell, const Side& side) const
{
    const GridItem* item = _grid.GetItem(cell);
    return item && item->IsStateSet(side.State);
}

int CellUpdater::HolesAvailableBelow(GridCoordinate cell, const GridItem& item) const
{
    boost::container::static_vector<std::int32_t, 2 * CellGrid::MaxHeight> takers;
    const auto isNewTaker = [&](std::int32_t index)
    {
        if (std::ranges::find(takers, index) != takers.end())
            return false;
        takers.push_back(index);
        return true;
    };
    int holes = 0;
    for (GridCoordinate below = cell.Down(); below.Y >= 0; below = below.Down())
    {
        const GridCell& place = *_grid.GetFullGrid(below);
        if (place.Item && (place.Item->IsStatic() || !place.Item->IsFalling()))
            break;
        holes += !place.IsVoid();
        holes -= place.Item && isNewTaker(place.Item->ItemIndex);
        holes -= place.IsStateSet(GridCellState::Swapping);
        holes -= place.IsStateSet(GridCellState::CellSpawnReserved);
        if (place.IsStateSet(GridCellState::ToBeOccupied) && place.BookedByIndex != item.ItemIndex)
            holes -= place.BookedByIndex == -1 || isNewTaker(place.BookedByIndex);
    }
    return holes;
}

// --- Moving

// Every moving item takes this way in every tick, so it is compiled in one piece with what it calls, but
// apart from the loop over those that rest.
[[gnu::flatten, gnu::noinline]] void CellUpdater::Fall(GridItem& item, const GridCell& place,
                                                       GridCoordinate cell, FixedTime time)
{
    _idleState.SetStateChanged();
    _grid.NoteChange(cell.X);
    item.LastMoveTick = time.TickCount;
    const bool isSliding = item.IsSliding();
    const Move move = isSliding ? ProposeSlide(item, place, cell, time.FixedDeltaTime)
                                : ProposeFall(item, place, cell, time.FixedDeltaTime);
    if (isSliding)
        Slide(move);
    else
        Advance(move);
    const auto trySnap = [&](GridCoordinate nearest)
    {
        // The height alone tells for most that they are between two cells.
        if (item.IsSliding())
            SnapSlide(item, nearest);
        else if (std::abs(item.Position.y - static_cast<float>(nearest.Y)) < _settings.SnapThreshold)
            Snap(move, nearest);
    };
    if (IsNearest(cell, item.Position))
        return trySnap(cell);
    const GridCoordinate next = ToGridCoord(item.Position);
    ChangeCell(move, next);
    trySnap(next);
}

CellUpdater::Move CellUpdater::ProposeFall(GridItem& item, const GridCell& place, GridCoordinate cell,
                                           float dt) const
{
    Engine::Vec2f velocity{0, item.Velocity.y + _gravity.y * dt};
    if (std::abs(velocity.y) > _settings.MaxVelocity)
        velocity = Engine::LimitLength(velocity, _settings.MaxVelocity);
    item.Velocity = velocity;

    GridCoordinate landing = cell.Down();
    const GridCell* landingCell = cell.Y > 0 ? &place - _grid.Width() : nullptr;
    if (landingCell && landingCell->IsVoid() && IsBelowSpawner(cell))
        for (; landing.Y > 0 && landingCell->IsVoid(); landingCell -= _grid.Width())
            landing = landing.Down();
    return {item, place, cell, velocity, item.Position + velocity * dt, landing, landingCell};
}

CellUpdater::Move CellUpdater::ProposeSlide(GridItem& item, const GridCell& place, GridCoordinate cell,
                                            float dt) const
{
    Engine::Vec2f& velocity = item.Velocity;
    const float along = _gravity.x + _gravity.y;
    if (cell.X < item.TargetCoordinate.X)
    {
        velocity += Engine::Vec2f{-along, _gravity.y} * dt * 0.5f;
        velocity = {std::max(velocity.x, std::abs(velocity.y)), std::min(velocity.x, velocity.y)};
    }
    else if (cell.X > item.TargetCoordinate.X)
    {
        velocity += Engine::Vec2f{along, _gravity.y} * dt * 0.5f;
        velocity.x = velocity.y = std::min(velocity.x, velocity.y);
    }
    velocity = Engine::LimitLength(velocity, _settings.MaxSlideVelocity);
    velocity = Engine::LimitLength(velocity, _settings.MaxVelocity);

    const Engine::Vec2f target = item.TargetCoordinate.ToVector2();
    Engine::Vec2f proposed = item.Position + velocity * dt;
    proposed.y = std::max(proposed.y, target.y);
    proposed.x =
        item.IsStateSet(RightSide.State) ? std::min(proposed.x, target.x) : std::max(proposed.x, target.x);
    return {item, place, cell, velocity, proposed, cell.Down(), _grid.GetFullGrid(cell.Down())};
}

bool CellUpdater::CollidesWithSlidingNeighbour(const Move& move) const
{
    const auto slidesHere = [&](const Side& side)
    {
        const GridCell& beside = (&move.Place)[-side.Step];
        if (!beside.Item || !beside.Item->IsStateSet(side.State) ||
            beside.Item->TargetCoordinate != move.Item.TargetCoordinate)
            return false;
        const GridCell* below = _grid.GetFullGrid(move.Cell.X - side.Step, move.Cell.Y - 1);
        return !below || below->NotTargetable() || below->Item;
    };
    return ((move.Cell.X > 0 && slidesHere(RightSide)) ||
            (move.Cell.X < _grid.Width() - 1 && slidesHere(LeftSide))) &&
           move.Item.TargetCoordinate.HasValue();
}

void CellUpdater::MoveTo(GridItem& item, const GridCell* cell, Engine::Vec2f position)
{
    item.Position = position;
    if (GridItem* follower = GetFollower(cell))
        follower->Position = position;
}

[[gnu::flatten]] void CellUpdater::Advance(const Move& move)
{
    if (CollidesWithSlidingNeighbour(move))
        return Land(move, move.Cell);
    const bool isOverGap = move.Landing != move.Cell.Down();
    const auto isHeld = [&]
    {
        return move.LandingCell &&
               HasAny(move.LandingCell->State, GridCellState::CellSpawnReserved | GridCellState::Swapping);
    };
    if (move.LandingCell && move.LandingCell->Item && !isOverGap)
        FollowItemBelow(move, *move.LandingCell->Item);
    else if (move.Place.IsFloor && move.Proposed.y < static_cast<float>(move.Cell.Y))
        Land(move, move.Cell);
    else if (isOverGap)
        FallThroughGap(move);
    else if (!isHeld())
        MoveTo(move.Item, &move.Place, move.Proposed);
    else if (move.Reaches(static_cast<float>(move.Landing.Y)))
        Land(move, move.Cell);
}

// An item never overtakes the one below it: it stays one row above and takes over its speed.
void CellUpdater::FollowItemBelow(const Move& move, const GridItem& below)
{
    GridItem& item = move.Item;
    const auto row = static_cast<float>(move.Cell.Y);
    const bool isSwapping = move.LandingCell->IsStateSet(GridCellState::Swapping) || below.IsSwapping();
    if (move.Reaches(below.Position.y))
    {
        MoveTo(item, &move.Place, {item.Position.x, below.Position.y + 1});
        if (isSwapping || move.LandingCell->IsStateSet(GridCellState::CellSpawnReserved))
            Land(move, move.Cell);
        item.Velocity = {0, below.Velocity.y};
    }
    else if (item.Position.y == row)
        MoveTo(item, &move.Place, move.Cell.ToVector2());
    else if (isSwapping && move.Reaches(static_cast<float>(move.Landing.Y)))
        Land(move, move.Cell);
    else
        MoveTo(item, &move.Place, move.Proposed);

    if (!below.IsFalling() && item.Position.y == row && item.IsFalling())
        Land(move, move.Cell);
}

void CellUpdater::FallThroughGap(const Move& move)
{
    GridItem& item = move.Item;
    if (HolesAvailableBelow(move.Cell, item) < 1)
    {
        const GridCell* cell = _grid.Get(move.Cell);
        return Land(move, cell && cell->IsVoid() && !cell->NonInteractable ? move.Cell.Up() : move.Cell);
    }
    const bool isReserved = move.LandingCell->IsStateSet(GridCellState::CellSpawnReserved);
    const auto follow = [&](const GridItem& other)
    {
        item.Velocity = {0, other.Velocity.y};
        if (!move.Reaches(other.Position.y))
            return;
        MoveTo(item, &move.Place, {item.Position.x, other.Position.y + 1});
        if (isReserved)
            Land(move, move.Cell);
    };
    if (const GridItem* atLanding = move.LandingCell->Item)
        follow(*atLanding);
    const GridItem* below = _grid.GetFullGrid(move.Cell.Down())->Item;
    if (!below)
        MoveTo(item, &move.Place, move.Proposed);
    else if (move.Reaches(below->Position.y))
        follow(*below);
}

void CellUpdater::Slide(const Move& move)
{
    GridItem& item = move.Item;
    const Side& side = item.IsStateSet(RightSide.State) ? RightSide : LeftSide;
    const GridCell* target = _grid.Get(item.TargetCoordinate);
    const GridItem* ahead = target ? target->Item : nullptr;
    if (ahead == &item)
        return MoveTo(item, &move.Place, move.Proposed);
    const bool isReserved = target && target->IsStateSet(GridCellState::CellSpawnReserved);
    const bool reachesNextRow = move.Reaches(static_cast<float>(move.Cell.Y - 1));

    if (!ahead ? isReserved : (isReserved && ahead->IsSliding() && !ahead->IsStateSet(side.State)))
        return;
    if (!ahead || !reachesNextRow)
        return MoveTo(item, &move.Place, move.Proposed);
    if (ahead->IsStateSet(side.State))
    {
        MoveTo(item, &move.Place, {ahead->Position.x - static_cast<float>(side.Step), ahead->Position.y + 1});
        item.Velocity = ahead->Velocity;
        return;
    }
    const float speed = std::max(item.Velocity.y, ahead->Velocity.y);
    Land(move, move.Cell);
    item.Velocity = {static_cast<float>(side.Step) * std::abs(speed), speed};
}

// --- After the movement

void CellUpdater::ChangeCell(const Move& move, GridCoordinate next)
{
    GridItem& item = move.Item;
    GridCell* to = _grid.Edit(next);
    // Two items exactly between cells may round into the same one; the upper one then waits where it is.
    if (!to || to->Item)
        return;
    if (item.IsSliding() && next != item.TargetCoordinate)
        return;

    GridCell& from = *_grid.Edit(move.Cell);
    to->Item = std::exchange(from.Item, nullptr);
    if (GridItem* follower = GetFollower(&from))
    {
        // Over a covered cell there is no room for it: it stays, and takes the next item along.
        if (to->Overlay)
            follower->Position = move.Cell.ToVector2();
        else
            to->Overlay = std::exchange(from.Overlay, nullptr);
    }

    if (item.IsSliding())
        return ChangeCellSliding(move, next);
    const bool isFree = move.LandingCell && !move.LandingCell->IsStateSet(GridCellState::ToBeOccupied);
    const bool hasHoles = !isFree && HolesAvailableBelow(next, item) > 0;
    ClearBooking(move.Cell);
    if (!item.IsFalling())
        return;
    if (isFree)
        Book(item, move.Landing);
    else if (hasHoles)
        item.TargetCoordinate = move.Landing;
}

void CellUpdater::ChangeCellSliding(const Move& move, GridCoordinate next)
{
    const Side& side = move.Item.IsStateSet(RightSide.State) ? RightSide : LeftSide;
    const Side& otherSide = side.Step > 0 ? LeftSide : RightSide;
    ClearBooking(next);
    GridCoordinate below = next.Down();
    if (!CanFallFrom(next, below) && CanSlide(next, side) &&
        !HoldsItemSliding({next.X + 2 * side.Step, next.Y}, otherSide) &&
        MaySlideBeforeItsColumn(move.Cell, side))
        Book(move.Item, side.Below(next));
}

void CellUpdater::SnapSlide(GridItem& item, GridCoordinate place)
{
    if (std::abs(item.Position.x - static_cast<float>(item.TargetCoordinate.X)) >= _settings.SnapThreshold)
        return;
    MoveTo(item, _grid.GetFullGrid(place), {static_cast<float>(place.X), item.Position.y});
    item.Velocity.x = 0;
    item.TargetCoordinate = GridCoordinate::Null;
    _grid.ClearStateOnItem(item, slideStates);
    _grid.SetStateOnItem(item, GridItemState::Falling);
}

[[gnu::flatten]] void CellUpdater::Snap(const Move& move, GridCoordinate place)
{
    GridItem& item = move.Item;
    const Engine::Vec2f center = place.ToVector2();
    if ((item.Position - center).Length() >= _settings.SnapThreshold)
        return;
    MoveTo(item, _grid.GetFullGrid(place), center);
    GridCoordinate below = place.Down();
    if (CanFallFrom(place, below))
        return;

    // Items that come to rest try the two sides in turn, over the whole board.
    const auto trySide = [&](const Side& side, const Side& otherSide)
    {
        if (!CanSlide(place, side) || HoldsItemSliding({place.X + 2 * side.Step, place.Y}, otherSide) ||
            !MaySlideBeforeItsColumn(place, side))
            return false;
        item.Velocity = move.TickVelocity;
        _grid.SetStateOnItem(item, side.State);
        if (item.TargetCoordinate.HasValue())
            ClearBooking(item.TargetCoordinate);
        Book(item, side.Below(place));
        return true;
    };
    if (_lastSlideTestWasLeft)
        trySide(RightSide, LeftSide) || trySide(LeftSide, RightSide);
    else
        trySide(LeftSide, RightSide) || trySide(RightSide, LeftSide);
    _lastSlideTestWasLeft = !_lastSlideTestWasLeft;
}

void CellUpdater::Land(const Move& move, GridCoordinate place)
{
    GridItem& item = move.Item;
    MoveTo(item, &move.Place, place.ToVector2());
    item.Velocity = {};
    if (item.TargetCoordinate.HasValue())
        ClearBooking(item.TargetCoordinate);
    item.TargetCoordinate = GridCoordinate::Null;
    _grid.ClearStateOnItem(item, slideStates);
    ClearBooking(place);
    item.FallDelayTicks = 0;
    item.LandingDelayTicks = static_cast<std::int16_t>(_settings.CellLandingDuration.Ticks);
    if (IsAtFloor(_grid, place))
        _context.AddProcessRequest(place, &item, place, GridItemOp::ReachedFloor);
    const GridCell* cell = _grid.Get(place);
    if (cell && !cell->IsVoid())
        ItemLanded.Raise(item, move.TickVelocity);
}

void CellUpdater::Book(GridItem& item, GridCoordinate target)
{
    item.TargetCoordinate = target;
    _grid.SetStateOnCell(target, GridCellState::ToBeOccupied, &item);
}

void CellUpdater::ClearBooking(GridCoordinate cell)
{
    _grid.ClearStateOnCell(cell, GridCellState::ToBeOccupied);
}

} // namespace Vorsk::Switcher

/*
 * Sends a missile from its cell to a target and delivers the hit. InteractAsync marks the missile
 * and calls Launch, which takes it off the grid, damages the cells around the take-off and starts
 * a flight as a coroutine. A flight counts down ticks, checks its target after each one and turns
 * to another when that is lost, while events keep the view in step. It ends on the board, on the
 * pet board or, with nothing left to strike, in a celebration. Plain missiles on the board share a
 * register of bookings, through which they take account of each other's targets.
 */
#include "switcher/items/MissileGridItem.h"

#include "core/Random.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/BombGridItem.h"
#include "switcher/items/Goals.h"
#include "switcher/items/IPetInteractionContext.h"
#include "switcher/items/ItemReactions.h"
#include "switcher/items/LineBlastGridItem.h"
#include "switcher/items/MusicBoxGridItem.h"
#include "switcher/items/PetSpace.h"
#include "switcher/items/PowerUpTargets.h"
#include "switcher/items/SnakeGridItem.h"
#include "switcher/items/SpecialItemRegisters.h"

#include <algorithm>
#include <variant>

namespace Vorsk::Switcher
{

namespace
{

// A missile that turns to another target needs at least so long from there.
constexpr int redirectTicks = 15;
constexpr float untilNextLook = 0.2f;

int TimeCalculation(GridCoordinate from, GridCoordinate to)
{
    // A distance of 5 takes 20 ticks, and a distance of 0 still takes 10, so a flight loop runs at
    // least once.
    return from.DistanceTo(to) * 2 + 10;
}

std::vector<Goal> GetActiveGoals(IInteractionContext& context)
{
    std::vector<Goal> goals = context.GetGoalsHandler().GetCurrentGoalItems();
    // Erases from a local list; the flight then carries this list along and UpdateAmounts
    // refreshes it.
    std::erase_if(goals, [](const Goal& goal) { return goal.IsCompleted(); });
    return goals;
}

// A flight keeps to the goals that were open when it began, with what they still miss now.
void UpdateAmounts(std::vector<Goal>& goals, IInteractionContext& context)
{
    // Goals are matched by type and color. One that opened later isn't added, and one that
    // completes stays in the list with its new amount.
    for (const Goal& current : context.GetGoalsHandler().GetCurrentGoalItems())
        for (Goal& goal : goals)
            if (goal.Type == current.Type && goal.Color == current.Color)
                goal.Amount = current.Amount;
}

// Collected items that still fly to the goal display need no missile.
bool HasOpenGoals(IInteractionContext& context)
{
    const IGoalsHandler& goals = context.GetGoalsHandler();
    // With 3 goals remaining and 3 collections under way the result is 0, so nothing is open; with
    // 4 remaining, one still needs a missile.
    return goals.RemainingGoals() - goals.GetActiveCollectionGoals() >= 1;
}

bool IsGone(const GridItem& target)
{
    return target.IsStateSet(GridItemState::MarkedForRemoval) || MusicBoxGridItem::IsSwitchedOff(target);
}

// A segment that waits for its turn to leave.
bool IsLeavingSnake(const GridItem& target)
{
    const auto* snake = dynamic_cast<const SnakeGridItem*>(&target);
    return snake && snake->Removed;
}

// What it may strike still falls into place, and the level isn't lost before it has looked again.
TickWaits::Wait WaitForTarget(IInteractionContext& context)
{
    // The block lasts 0.4 against a wait of 0.2, so it can't run out before the next look. A board
    // at rest isn't held back.
    if (!IsAtRest(context.GetCellGrid()))
        context.PreventIdleState(2 * untilNextLook);
    return context.WaitFor(untilNextLook);
}

bool HoldsPowerUp(const CellGrid& grid, GridCoordinate coordinate)
{
    const GridItem* item = grid.GetItem(coordinate);
    return item && item->IsPowerUp() && !item->IsStateSet(GridItemState::MarkedForRemoval);
}

// The layer of the chosen cell that the missile strikes. Null when no goal wants the choice and the cell is
// empty.
GridItem* SetupTargetItem(const CellGrid& grid, const MissileTarget& choice, const std::vector<Goal>& goals)
{
    // Compares types only; the color of a goal plays no part in the choice of layer.
    const auto isWanted = [&goals](const GridItem& item)
    { return std::ranges::any_of(goals, [&item](const Goal& goal) { return goal.Type == item.Type; }); };
    GridItem* target = choice.Item && isWanted(*choice.Item) ? choice.Item : nullptr;
    if (const GridCell* cell = grid.Get(choice.Coordinate))
    {
        // An overlay comes first, whatever the goals want. A wanted base follows, but only if the
        // choice was no wanted item or is a base itself. Otherwise the cell's item is struck, and
        // where the cell has none, the wanted choice stands.
        const bool takesBase = !target || target->HasItemAttribute(GridItemType::Base);
        if (cell->Overlay)
            target = cell->Overlay;
        else if (cell->Base && takesBase && isWanted(*cell->Base))
            target = cell->Base;
        else if (cell->Item)
            target = cell->Item;
    }
    // An item that spans several cells is represented by its head, so missiles aimed at different
    // parts of it book the same pointer and their bookings add up.
    return target && target->IsMultiItem() ? &GetHead(static_cast<MultiGridItem&>(*target)) : target;
}

// A plain piece is worth a missile only when the level collects pieces or wants something brought down.
bool IsWorthAMissile(const GridItem& target, const std::vector<Goal>& goals,
                     const IInteractionContext& context)
{
    return target.Type != GridItemType::Piece || context.GetCollectableColor() != GridColor::None ||
           std::ranges::any_of(
               goals, [](const Goal& goal)
               { return goal.Type == GridItemType::Cuckoo || goal.Type == GridItemType::Piece; });
}

void Book(MissileBookings& bookings, const GridItem& target)
{
    // A missing entry starts at 0, so the first booking makes it 1.
    ++bookings[&target];
}

void Release(MissileBookings& bookings, const GridItem& target)
{
    // An entry goes when its count reaches 0: of two bookings, the first release leaves 1 and the
    // second erases the item. Releasing an item that isn't booked does nothing.
    if (const auto booked = bookings.find(&target); booked != bookings.end() && --booked->second < 1)
        bookings.erase(booked);
}

} // namespace

MissileGridItem::MissileGridItem(GridItemConfig config)
    : PowerUpGridItem(GridItemType::Missile, config)
{
}

Engine::Task<> MissileGridItem::InteractAsync(ItemOperation operation, IInteractionContext& context)
{
    IPetInteractionContext* pet = context.GetPetInteractionContext();
    if (operation.Op == GridItemOp::ColorBombActivation && !IsStateSet(GridItemState::PrebookedByItem))
    {
        const auto data = std::get<ColorBombTriggerActivationData>(operation.Data);
        if (pet)
            pet->RegisterIntent(*this);
        // Set before the delay, so a second color bomb trigger during the wait fails the check
        // above and can't launch the missile twice.
        context.GetCellGrid().SetStateOnItem(*this, GridItemState::Intent | GridItemState::PrebookedByItem);
        co_await context.WaitForTicks(data.Delay);
        // Position is read after the delay, so the missile takes off from where it is by then.
        Launch(context, GridCoordinate(Position), nullptr, data.petMissile);
    }
    else if ((operation.Op == GridItemOp::Activation || operation.Op == GridItemOp::Damage) &&
             CanGoOff(operation.Op))
    {
        const bool isActivation = operation.Op == GridItemOp::Activation;
        if (isActivation && pet)
            pet->RegisterIntent(*this);
        if (isActivation)
            context.GetCellGrid().SetStateOnItem(*this, GridItemState::Intent);
        // Both operations set this, but only an activation marks an intent and passes on a
        // partner: a missile set off by damage flies alone.
        context.GetCellGrid().SetStateOnItem(*this, GridItemState::PrebookedByItem);
        Launch(context, operation.TargetCoordinate, isActivation ? operation.InteractingItem : nullptr,
               pet != nullptr);
    }
}

void MissileGridItem::Launch(IInteractionContext& context, GridCoordinate cell, GridItem* partner,
                             bool toPetBoard)
{
    // Read before BlastOff, which overwrites or clears TakeOffCoordinate. A preset take-off cell
    // wins over the cell of the operation.
    const GridCoordinate center = TakeOffCoordinate.HasValue() ? TakeOffCoordinate : cell;
    context.PreventIdleState(2);
    if (partner)
        context.Start(context.RemoveItemAsync(cell));
    context.Start(context.RemoveItemAsync(*this, KeepView));
    BlastOff(context, cell, center);
    if (partner)
        MissileComboCreated.Raise(partner->Type);
    // Must follow BlastOff, which settles the value: the preset cell, else the missile's own cell,
    // or Null when the take-off blast is disabled.
    StartMove.Raise(TakeOffCoordinate);
    context.Start(partner ? FlyMergedAsync(context, cell, partner->Type)
                          : FlyAsync(context, cell, toPetBoard));
}

void MissileGridItem::BlastOff(IInteractionContext& context, GridCoordinate cell, GridCoordinate center)
{
    // Without the blast only the missile's own cell is damaged, not its neighbours.
    if (DisableTakeOffBlast)
    {
        context.AddProcessRequest(cell, this, cell, GridItemOp::Damage);
        TakeOffCoordinate = GridCoordinate::Null;
        return;
    }
    if (!TakeOffCoordinate.HasValue())
        TakeOffCoordinate = cell;
    // A plus of five cells: around (3, 4) these are (3, 4) itself, (2, 4), (4, 4), (3, 3) and (3,
    // 5).
    for (const GridCoordinate hit : {center, center.Up(), center.Down(), center.Left(), center.Right()})
        context.AddProcessRequest(cell, this, hit, GridItemOp::Damage);
}

Engine::Task<> MissileGridItem::FlyAsync(IInteractionContext& context, GridCoordinate from, bool toPetBoard)
{
    co_await context.WaitForTicks(TickWaiting + context.GetSettings().MissileStartDurationTicks);
    if (toPetBoard)
        co_await FlyToPetBoardAsync(context, from, GridItemType::None);
    else
        co_await FlyToBoardAsync(context, from);
}

Engine::Task<> MissileGridItem::FlyToBoardAsync(IInteractionContext& context, GridCoordinate from)
{
    const CellGrid& grid = context.GetCellGrid();
    const IGoalsHandler& goalsHandler = context.GetGoalsHandler();
    IPetInteractionContext* pet = context.GetPetInteractionContext();
    MissileBookings& bookings = context.GetSpecialItemRegisters().MissileActiveTargets;
    std::vector<Goal> goals = GetActiveGoals(context);
    std::vector<GridItemType> flying = goalsHandler.GetActiveGoalTypes();

    GridItem* target = nullptr;
    GridCoordinate cell;
    // Looks again and again until a target is worth the flight. The loop is left without one only
    // when no goal is open, and then the missile moves on to the pet board if there is a pet, or
    // else celebrates.
    while (true)
    {
        const MissileTarget choice =
            GetCombinedMissileTarget(context, GridItemType::None, goals, bookings, flying);
        cell = choice.Coordinate;
        target = SetupTargetItem(grid, choice, goals);
        if (target && IsWorthAMissile(*target, goals, context))
            break;
        if (!HasOpenGoals(context))
        {
            if (pet)
                co_await FlyToPetBoardAsync(context, from, GridItemType::None);
            else
                co_await CelebrationFlight(context, from, false);
            co_return;
        }
        co_await WaitForTarget(context);
        flying = goalsHandler.GetActiveGoalTypes();
        UpdateAmounts(goals, context);
    }

    // From here on the missile holds one booking as long as target is set, and none while it is
    // null. Each path below that drops or changes the target has to keep this balance, or the item
    // would stay booked for other missiles.
    Book(bookings, *target);
    const GridCoordinate first = cell;
    int ticks = TimeCalculation(from, cell);
    MissileMoveTo.Raise(ticks, target, cell);
    while (ticks > 0)
    {
        --ticks;
        if (target)
            context.PreventIdleState(0); // its hit may still win the level
        co_await context.WaitForTicks(1);

        // A base tile under a power-up is spared: the power-up will hit it.
        const bool isCovered =
            target && target->HasItemAttribute(GridItemType::Base) && HoldsPowerUp(grid, cell);
        // The flight simply goes on while its target is present, uncovered and not a snake segment
        // about to leave. A null target falls through, so a missile without one looks again after
        // each tick.
        if (target && !isCovered && !IsGone(*target) && !IsLeavingSnake(*target))
            continue;
        // Given up before the new choice, so that this missile's own booking doesn't count against
        // the item it was flying to.
        if (target)
            Release(bookings, *target);
        // The choice below still uses the list from the last turn. The fresh one replaces it only
        // if the target changes; a missile that keeps its target keeps the old list too.
        std::vector<GridItemType> flyingNow = goalsHandler.GetActiveGoalTypes();
        UpdateAmounts(goals, context);
        const MissileTarget choice =
            GetCombinedMissileTarget(context, GridItemType::None, goals, bookings, flying);
        cell = choice.Coordinate;
        GridItem* other = SetupTargetItem(grid, choice, goals);
        // Turning would gain nothing when the same item is chosen again, or when a covered base
        // would only be exchanged for another cell with a power-up. The booking released above is
        // then restored.
        if (target && (other == target || (isCovered && other && HoldsPowerUp(grid, cell))))
        {
            Book(bookings, *target);
            continue;
        }
        target = other;
        flying = std::move(flyingNow);
        // With a pet, a plain piece is no substitute for a lost target, so the missile changes
        // over to the pet board. It holds no booking at this point.
        if (target && target->Type == GridItemType::Piece && pet)
        {
            co_await FlyToPetBoardAsync(context, from, GridItemType::None);
            co_return;
        }
        if (target)
        {
            Book(bookings, *target);
            // With 4 ticks left the flight is extended to 15; with 22 left it stays at 22.
            ticks = std::max(ticks, redirectTicks);
            MissileRedirectMoveTo.Raise(ticks, target, cell, first);
        }
        else if (HasOpenGoals(context))
        {
            co_await WaitForTarget(context);
            // Raising the count after each vain look keeps it from reaching 0 without a target.
            // This is why target can be dereferenced once the loop has ended.
            ticks = std::max(ticks, redirectTicks);
        }
        else
        {
            co_await CelebrationFlight(context, from, false);
            co_return;
        }
    }

    Release(bookings, *target);
    // The damage is addressed to the item and not to the cell, so a target that has shifted during
    // the flight is still the one struck.
    context.AddProcessRequestInstant(from, this, *target, GridItemOp::Damage);
    if (pet)
        pet->RemoveIntentItem(*this);
    MissileTargetHit.Raise(ToGridCoord(target->Position));
    KillItem.Raise();
}

Engine::Task<> MissileGridItem::FlyMergedAsync(IInteractionContext& context, GridCoordinate from,
                                               GridItemType carried)
{
    const int startTicks = context.GetSettings().MissileStartDurationTicks;
    if (context.GetPetInteractionContext())
    {
        co_await context.WaitForTicks(startTicks + TickWaiting);
        co_await FlyToPetBoardAsync(context, TakeOffCoordinate, carried);
        KillItem.Raise();
        co_return;
    }
    co_await context.WaitForTicks(startTicks);

    // It hits an area, which no other missile spares: it neither books nor looks at bookings.
    std::vector<Goal> goals = GetActiveGoals(context);
    // Refreshes the amounts before each choice and passes empty bookings.
    const auto choose = [&]
    {
        UpdateAmounts(goals, context);
        return GetCombinedMissileTarget(context, carried, goals, {},
                                        context.GetGoalsHandler().GetActiveGoalTypes());
    };
    MissileTarget target = choose();
    GridCoordinate cell = target.Coordinate;
    int ticks = TimeCalculation(from, cell);
    MissileMoveTo.Raise(ticks, nullptr, cell);
    while (ticks > 0)
    {
        --ticks;
        context.PreventIdleState(0);
        co_await context.WaitForTicks(1);
        // Watches all items of the chosen area, not just the central one: a single one gone is
        // enough for a new choice. With no items to watch, the missile holds its course.
        if (std::ranges::none_of(target.Items, [](const GridItem* item) { return IsGone(*item); }))
            continue;
        const GridItem* previous = target.Item;
        // Replaced even if the central item turns out the same, so that the following ticks watch
        // the new list of items.
        target = choose();
        if (target.Item == previous)
            continue;
        ticks = std::max(ticks, redirectTicks);
        // Needs the old cell as its last argument, so cell may only be updated afterwards.
        MissileRedirectMoveTo.Raise(ticks, nullptr, target.Coordinate, cell);
        cell = target.Coordinate;
    }

    // The carried power-up comes into being only on arrival and never enters the grid. It is set
    // off directly, by a call that fits its class.
    GridItem& partner = context.CreateItemOutsideGrid(cell, carried);
    if (auto* bomb = dynamic_cast<BombGridItem*>(&partner))
        bomb->SimpleBombActivation(context, cell, false);
    else if (auto* lineBlast = dynamic_cast<LineBlastGridItem*>(&partner))
        lineBlast->SingleLineBlastLogic(context, cell.ToVector2());
    KillItem.Raise();
}

Engine::Task<> MissileGridItem::FlyToPetBoardAsync(IInteractionContext& context, GridCoordinate from,
                                                   GridItemType carried)
{
    // Needs a pet board: the pointer is dereferenced at once.
    IPetInteractionContext& pet = *context.GetPetInteractionContext();
    const GridCoordinate image(ConvertToPetSpace(from.ToVector2()));
    const auto getCell = [&pet](const ZandorItem& item) { return ToGridCoord(pet.GetPosition(item)); };
    // A shield in its column takes the hit for the target.
    const auto guard = [&](ZandorItem* item)
    {
        ZandorItem* shield = pet.ShieldInColumn(getCell(*item));
        // The missile now heads for the shield, and the clean-up at the end names only what it
        // heads for last. The guarded item therefore has to be cleared here.
        if (shield)
            pet.ClearBookkeeping(*item);
        return shield ? shield : item;
    };
    ZandorItem* target = pet.GetMissileTarget(carried);
    if (!target)
    {
        co_await CelebrationFlight(context, image, true);
        co_return;
    }
    target = guard(target);
    // Measured from the start to its image in pet space, so the flight takes equally long
    // whichever target was chosen.
    int ticks = TimeCalculation(from, image);
    PetMissileMoveTo.Raise(ticks, carried == GridItemType::None ? target : nullptr, getCell(*target));
    while (ticks > 0)
    {
        --ticks;
        context.PreventIdleState(0); // its hit may still win the level
        co_await context.WaitForTicks(1);
        // Asked after every tick, since other hits can take the target away during the flight.
        if (pet.CanMissileHit(*target))
            continue;
        ZandorItem* other = pet.GetMissileTarget();
        if (other == target)
            continue;
        // Cleared before target is overwritten; afterwards nothing here would refer to the old one
        // any more.
        pet.ClearBookkeeping(*target);
        if (!other)
        {
            co_await CelebrationFlight(context, from, true);
            co_return;
        }
        target = guard(other);
        ticks = std::max(ticks, redirectTicks);
        PetMissileMoveTo.Raise(ticks, target, getCell(*target));
    }

    // A shield ends the flight without damage from here, yet the hit event and the clean-up below
    // still follow.
    if (!pet.IsShield(*target))
        StrikePetBoard(context, *target, carried);
    PetMissileTargetHit.Raise();
    KillItem.Raise();
    pet.ClearBookkeeping(*target);
    pet.RemoveIntentItem(*this);
}

void MissileGridItem::StrikePetBoard(IInteractionContext& context, ZandorItem& target, GridItemType carried)
{
    IPetInteractionContext& pet = *context.GetPetInteractionContext();
    // Kept as a copy, because the horizontal rays are fired from it after the target has been
    // struck.
    const Engine::Vec2f position = pet.GetPosition(target);
    const GridCoordinate cell = ToGridCoord(position);
    if (carried == GridItemType::Bomb)
    {
        auto& bomb = dynamic_cast<BombGridItem&>(context.CreateItemOutsideGrid(cell, carried));
        bomb.SimpleBombActivationPetOnly(context, cell);
    }
    else if (carried == GridItemType::LineblastVertical)
        pet.DealDamageToCell(cell, {.Damage = pet.GetBoosterDamage(), .AffectAll = true}, *this);
    else
        pet.DamageMissileTarget(target);

    // Not a branch of the chain above: a horizontal line blast first damages the target like a
    // plain missile and then fires as well.
    if (carried == GridItemType::LineblastHorizontal)
    {
        // Fired from the target's own row, its rays sweep that row of the pet board.
        auto& lineBlast = dynamic_cast<LineBlastGridItem&>(
            context.CreateItemOutsideGrid(CeilToGridCoord(position), carried));
        // The line blast outlives this flight, whose end removes only the missile's own intent, so
        // it is registered as an intent of its own.
        pet.RegisterIntent(lineBlast);
        // Has to be set before the rays are fired by the next call.
        lineBlast.HorizontalPetMode = true;
        lineBlast.SingleLineBlastLogic(context, ConvertToSwitcherSpace(position));
    }
}

// To the top row of the board, or to the rows above the pet board.
Engine::Task<> MissileGridItem::CelebrationFlight(IInteractionContext& context, GridCoordinate from,
                                                  bool petMode)
{
    // The pet does not wait for a missile that strikes nothing.
    if (IPetInteractionContext* pet = context.GetPetInteractionContext())
        pet->RemoveIntentItem(*this);
    co_await context.WaitForTicks(1);

    const CellGrid& grid = context.GetCellGrid();
    Core::RandomSource& random = context.GetRandom();
    const auto pickCell = [&](int firstRow, int rows)
    {
        const int x = Core::PickIndex(random, grid.Width());
        // With one row to pick from, a board 9 high gives row 8; the pet case, starting at 4 with
        // three rows, gives rows 4 to 6.
        return GridCoordinate(x, firstRow + Core::PickIndex(random, rows));
    };
    GridCoordinate target = pickCell(grid.Height() - 1, 1);
    // The first pick is made in this mode too. Skipping it would change how many values are drawn
    // from the shared random source, and with that the later results.
    if (petMode)
        target = pickCell(4, 3);
    const int ticks = TimeCalculation(from, target) + random.Next(0, 30);
    // During the end sequence a flight over the board is left out: no move is announced and
    // Celebrate comes at once, with true. A flight that does take place passes petMode instead.
    if (context.IsEndSequenceRunning() && !petMode)
    {
        Celebrate.Raise(true);
        co_return;
    }
    if (petMode)
        PetMissileMoveTo.Raise(ticks, nullptr, target);
    else
        MissileMoveTo.Raise(ticks, nullptr, target);
    co_await context.WaitForTicks(ticks);
    Celebrate.Raise(petMode);
}

} // namespace Vorsk::Switcher

/*
 * Steps a claw towards the pet, grips it and carries it off. InteractAsync receives all
 * operations; a turn first tries to grip in the claw's own cell, otherwise moves one column and
 * tries again there. The pet can also start the grip by PetInteract, so both ways meet in Grip,
 * where _hasGrippedObject lets GripLogic start only once. GripLogic waits for _clawState to be
 * Idle and for the pet to stop, then takes the claw off the board and leaves the rest to
 * CarryAsync.
 */
#include "switcher/petboard/ClawPetPetItem.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

#include <cstdlib>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

// In seconds.
constexpr float entryDuration = 0.9333332f;
constexpr float moveDuration = 1.2666667f;
constexpr float carryDuration = 1.833333f;
constexpr float carryDurationPerColumn = 0.16666667f;

constexpr int ticksBeforeGrip = 2;

// Unlike other waits these are cut to whole ticks.
TickWaits::Wait WaitAbout(float seconds, IPetItemContext& context)
{
    // The cast drops the fraction: at a step of 0.02 s, 1.2666667 s would give 63 ticks.
    return context.WaitForTicks(static_cast<int>(seconds / context.GetSettings().FixedDeltaTime));
}

} // namespace

ClawPetPetItem::ClawPetPetItem(PetItemConfig config, GridColor color)
    : PetClaw(PetItemType::ClawPet, config, color)
{
}

void ClawPetPetItem::InitialiseClaw(IPetItemContext&, ZandorItem& spawner, const ClawSpawnData*,
                                    std::vector<int>, GridCoordinate direction)
{
    _spawner = &spawner;
    Direction = direction;
}

void ClawPetPetItem::SwitchClawDirection(IPetItemContext&, GridCoordinate direction, std::vector<int>)
{
    if (direction == Direction)
        return;
    // Raised before the change, so a listener that reads Direction still sees the old one.
    OnSwitchClawDirection.Raise();
    Direction = direction;
}

Engine::Task<bool> ClawPetPetItem::InteractAsync(PetOperation operation, IPetItemContext& context)
{
    // Handled ahead of the check below, because a pet may run into a claw that has already
    // gripped.
    if (operation.Op == PetItemOp::PetInteract)
    {
        Grip(*operation.InteractingItem, operation.InteractingCoordinate, context);
        co_return true;
    }
    // From the grip on, damage and further turns have no effect, so nothing can end the claw
    // before it has carried the pet away.
    if (_hasGrippedObject)
        co_return false;
    switch (operation.Op)
    {
    case PetItemOp::Spawn:
        co_await EnterAsync(operation.InteractingCoordinate, context);
        co_return true;
    case PetItemOp::Activation:
        co_return co_await TakeTurnAsync(context);
    case PetItemOp::Damage:
        TakeHit(operation, context);
        co_return true;
    default:
        co_return false;
    }
}

Engine::Task<> ClawPetPetItem::EnterAsync(GridCoordinate cell, IPetItemContext& context)
{
    OnSpawn.Raise(cell);
    context.AddItemToGrid(cell, *this);
    co_await context.WaitFor(entryDuration);
}

Engine::Task<bool> ClawPetPetItem::TakeTurnAsync(IPetItemContext& context)
{
    const PetGrid& grid = context.GetPetGrid();
    const GridCoordinate place = GetCoordinate();
    if (co_await TryGripAsync(place, context))
        co_return true;

    const GridCoordinate next = place + Direction;
    // Another item above the next cell holds the claw back for this turn.
    if (const PetCell* cell = grid.Get(next); cell && cell->Above)
        co_return true;
    // It never enters the last column.
    if (const GridCoordinate end = next + Direction; !grid.Get(end))
    {
        // The flag shuts out later operations although nothing was gripped. On columns 0 to 8, a
        // claw at 7 moving right leaves here, as next is 8 and end is 9.
        _hasGrippedObject = true;
        PlaceAt(end);
        LeaveBoard(context);
        OnExit.Raise();
        co_return false;
    }
    _clawState = ClawState::Moving;
    PlaceAt(next);
    OnMove.Raise(next);
    context.RemoveAndMoveToPositionInGrid(next, *this);
    co_await WaitAbout(moveDuration, context);
    _clawState = ClawState::Idle;
    // The pet may have run into the claw during the move, or a hit may have destroyed it. In both
    // cases a second try would be wrong.
    if (!_hasGrippedObject && !IsStateSet(PetItemState::Removed))
        co_await TryGripAsync(next, context);
    co_return true;
}

Engine::Task<bool> ClawPetPetItem::TryGripAsync(GridCoordinate cell, IPetItemContext& context)
{
    ZandorItem* pet = context.GetPetGrid().Get(cell)->Pet;
    // A pet on a goal cell is left alone.
    if (!pet || ZandorSimulationSettings::IsGoalOfAnyMode(cell))
        co_return false;
    // The pet decides by its answer whether it is gripped. Even if it is not, the result is true,
    // and a turn that began with this try ends without a step.
    if (co_await pet->InteractAsync({PetItemOp::PetInteract, cell, this, cell, {}}, context))
        Grip(*pet, cell, context);
    co_return true;
}

// A fleeing pet slips away, and may run into the claw once more before that has left.
void ClawPetPetItem::Grip(ZandorItem& pet, GridCoordinate cell, IPetItemContext& context)
{
    context.Send(pet,
                 {PetItemOp::RelocatePet, cell, this, cell, StuckTrigger{StuckTriggerType::ClawGrip, this}});
    // The pet is told of each contact, but only the first one starts the flow that ends in
    // CarryAsync.
    if (!std::exchange(_hasGrippedObject, true))
        context.Start(GripLogic(pet, cell, context));
}

Engine::Task<> ClawPetPetItem::GripLogic(ZandorItem& pet, GridCoordinate cell, IPetItemContext& context)
{
    // The claw finishes its move first, and the pet its last step.
    co_await context.WaitUntil([this] { return _clawState == ClawState::Idle; });
    // Only a PlayerPetItem may get here, as the cast is not checked.
    const auto& player = static_cast<const PlayerPetItem&>(pet);
    co_await context.WaitUntil([&player] { return player.GetCurrentState() != PetStateType::Move; });
    co_await context.WaitForTicks(ticksBeforeGrip);
    _clawState = ClawState::Gripping;
    OnGrip.Raise(pet);
    // The distance counts from the pet's start column: gripped at 5 after starting at 2, it is
    // carried over 3 columns.
    context.Start(CarryAsync(pet, std::abs(cell.X - player.StartPosition.X), context));
    // The claw gives up its place at once, while CarryAsync goes on using it until OnExit.
    LeaveBoard(context);
}

Engine::Task<> ClawPetPetItem::CarryAsync(ZandorItem& pet, int columns, IPetItemContext& context)
{
    // Three columns take 3 * 0.1667 + 1.8333, about 2.33 s. The pet stays held until then.
    co_await WaitAbout(static_cast<float>(columns) * carryDurationPerColumn + carryDuration, context);
    LetGo(pet, StuckTriggerType::ClawGrip, context);
    OnExit.Raise();
}

} // namespace Vorsk::Switcher

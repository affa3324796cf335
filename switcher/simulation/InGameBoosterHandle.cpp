/*
 * Runs a booster from its choice to its effect. Triggering waits briefly, then either arms the
 * booster for a tap or goes on to shuffle the board; a tap that can strike starts a coroutine,
 * which waits, hits the board and disarms. Being armed, in use and cooling down are separate
 * flags: the first and the last decide whether taps come here, and _isUsing keeps a second tap
 * from starting the same booster again.
 */
#include "switcher/simulation/InGameBoosterHandle.h"

#include "engine/base/FrameClock.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/ItemStore.h"
#include "switcher/items/IInteractionContext.h"
#include "switcher/items/LineBlastGridItem.h"
#include "switcher/items/PowerUpTargets.h"
#include "switcher/simulation/ShuffleHandler.h"
#include "switcher/simulation/TutorialHandler.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace Vorsk::Switcher
{

using namespace std::chrono_literals;

namespace
{

// A booster may win the level, which isn't lost before it has struck.
constexpr float untilEffect = 1.1f;

// Whether there is anything in its way that it hurts.
bool CanStrike(const CellGrid& grid, GridCoordinate coordinate, InGameBoosterTypes type)
{
    const GridItemType reach = type == InGameBoosterTypes::Horizontal ? GridItemType::LineblastHorizontal
                               : type == InGameBoosterTypes::Vertical ? GridItemType::LineblastVertical
                                                                      : GridItemType::None;
    // any_of is false for an empty list, so a tap with nothing to hit leads to TryRefund.
    return std::ranges::any_of(FetchItemsAffectedByPowerUp(grid, coordinate, reach), [](const GridItem* item)
                               { return !item->CantBeHit() && !item->WillDieFromMissileHit(0); });
}

} // namespace

InGameBoosterHandle::InGameBoosterHandle(IInteractionContext& context, ShuffleHandler& shuffle,
                                         const TutorialHandler& tutorial)
    : _context(context)
    , _shuffle(shuffle)
    , _tutorial(tutorial)
{
}

void InGameBoosterHandle::TriggerInGameBoosterSequence(InGameBoosterTypes type)
{
    _context.Start(StartBooster(type));
}

Engine::Task<> InGameBoosterHandle::StartBooster(InGameBoosterTypes type)
{
    // Shuffle needs no tap, so the board is kept busy already during the first 100 ms, and again
    // below for the delay before the shuffle.
    if (type == InGameBoosterTypes::Shuffle)
        _context.PreventIdleState(untilEffect);
    _isCoolingDown = true; // a touch is no move any more, and no target yet
    co_await _context.GetFrameClock().DelayAsync(100ms);
    // Cleared before arming, since TryRefund gives nothing back while it is set.
    _isCoolingDown = false;
    if (type != InGameBoosterTypes::Shuffle)
    {
        InGameBoosterActivated(type);
        co_return;
    }
    // Shuffle is not armed on this path; the call is made for the cool-down that it starts, during
    // which taps stay off the board.
    DisableInGameBooster(false);
    BoosterStarted.Raise(type, {0, 0});
    _context.PreventIdleState(untilEffect);
    co_await _context.GetFrameClock().DelayAsync(995ms);
    co_await _shuffle.TriggerShuffle(true);
}

void InGameBoosterHandle::InGameBoosterActivated(InGameBoosterTypes type)
{
    _isArmed = true;
    _armed = type;
}

void InGameBoosterHandle::PositionsTapped(GridCoordinate coordinate)
{
    if (_isUsing)
        return;
    const CellGrid& grid = _context.GetCellGrid();
    const GridCell* cell = grid.Get(coordinate);
    if (!cell || cell->IsVoid() || !CanStrike(grid, coordinate, _armed))
        return TryRefund();
    if (_tutorial.IsBoosterUseStepActive())
    {
        const auto& allowed = _tutorial.CurrentTutorialStep().MatchingTiles;
        // The booster stays armed: a tap on a cell that the step doesn't list is ignored, without
        // a refund.
        if (std::ranges::find(allowed, coordinate) == allowed.end())
            return;
    }

    // Taken before the sequence starts, as the sequence clears _armed through DisableInGameBooster
    // and BoosterUsed still needs the type.
    const InGameBoosterTypes type = _armed;
    switch (type)
    {
    case InGameBoosterTypes::Whack:
        _context.Start(WhackSequence(coordinate));
        break;
    case InGameBoosterTypes::Horizontal:
    case InGameBoosterTypes::Vertical:
        _context.Start(BlastSequence(coordinate, type == InGameBoosterTypes::Horizontal));
        break;
    case InGameBoosterTypes::None:
    case InGameBoosterTypes::Shuffle:
        // A tap during the cool-down can get here with None armed, and must not be reported as a
        // use.
        return;
    }
    BoosterUsed.Raise(coordinate, type);
}

void InGameBoosterHandle::TryRefund()
{
    if (_tutorial.AllowBoosterRefund() && !_isCoolingDown)
        DisableInGameBooster(true);
}

Engine::Task<> InGameBoosterHandle::WhackSequence(GridCoordinate coordinate)
{
    // Set before the wait, because the booster stays armed until the strike and a second tap would
    // start it once more.
    _isUsing = true;
    BoosterStarted.Raise(InGameBoosterTypes::Whack, coordinate);
    _context.PreventIdleState(untilEffect);
    co_await _context.GetFrameClock().DelayAsync(500ms);
    // It strikes like a bomb, so that it also breaks what only power-ups break.
    GridItem& bomb =
        _context.GetItemFactory().Create(GridItemType::Bomb, GridColor::None, GridItemConfig::Default);
    _context.AddProcessRequest(coordinate, &bomb, coordinate, GridItemOp::Damage);
    DisableInGameBooster(false);
    _isUsing = false;
}

Engine::Task<> InGameBoosterHandle::BlastSequence(GridCoordinate coordinate, bool horizontal)
{
    _isUsing = true;
    // From the player's left or from below; with a pet board the match-3 board is turned by half.
    const CellGrid& grid = _context.GetCellGrid();
    const bool isTurned = _context.GetPetInteractionContext() != nullptr;
    // One cell outside the board either way: with a width of 9, a rocket for row 4 starts at (-1,
    // 4), or at (9, 4) when the board is turned.
    const GridCoordinate start = horizontal ? GridCoordinate(isTurned ? grid.Width() : -1, coordinate.Y)
                                            : GridCoordinate(coordinate.X, isTurned ? grid.Height() : -1);
    BoosterStarted.Raise(horizontal ? InGameBoosterTypes::Horizontal : InGameBoosterTypes::Vertical, start);
    _context.PreventIdleState(untilEffect);
    co_await _context.WaitFor(horizontal ? 0.65f : 0.5f);

    // The cast is not checked at run time; it relies on both line blast types being created as
    // LineBlastGridItem.
    auto& rocket = static_cast<LineBlastGridItem&>(_context.CreateItemOutsideGrid(
        start, horizontal ? GridItemType::LineblastHorizontal : GridItemType::LineblastVertical));
    // Both fields are set before InteractAsync starts, so that the rocket can read them from its
    // first step.
    rocket.ShowInGameBooster = true;
    rocket.InGameType = horizontal ? LineBlastType::Horizontal : LineBlastType::Vertical;
    const ItemOperation activation{GridItemOp::Activation, start, nullptr, start, -1, {}};
    _context.Start(rocket.InteractAsync(activation, _context));
    rocket.AttachViewToInGameBooster.Raise(rocket.InGameType);
    DisableInGameBooster(false);
    _isUsing = false;
}

void InGameBoosterHandle::DisableInGameBooster(bool refund)
{
    // The event carries _armed, so it has to go out before the type is cleared.
    if (refund)
        RefundBooster.Raise(_armed);
    _armed = InGameBoosterTypes::None;
    _isArmed = false;
    if (!refund)
        _context.Start(CoolDownAsync());
}

Engine::Task<> InGameBoosterHandle::CoolDownAsync()
{
    // TakesInput stays true for this second after the booster is disarmed, so taps in it don't
    // reach the board as moves.
    _isCoolingDown = true;
    co_await _context.GetFrameClock().DelayAsync(1000ms);
    _isCoolingDown = false;
}

} // namespace Vorsk::Switcher

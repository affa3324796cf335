/*
 * Moves the rays of a line blast and turns each newly entered cell into a hit. On the match-3
 * board a tick is one move and at most one damage request. The pet twin converts its start to pet
 * space, splits a tick into shorter moves, and strikes at once or after a delay, depending on what
 * the cell holds. Both remember the current cell, so that staying in it over several ticks does
 * not hit it again.
 */
#include "switcher/items/DirectionBlast.h"

#include "switcher/board/CellGrid.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/IInteractionContext.h"
#include "switcher/items/IPetInteractionContext.h"
#include "switcher/items/LineBlastGridItem.h"
#include "switcher/items/PetSpace.h"

#include <algorithm>
#include <cmath>

namespace Vorsk::Switcher
{

namespace
{

constexpr int delayFrames = 6;
constexpr float boosterHighlightDelay = 0.3f;

// Only a booster has a speed of its own for each orientation; other line blasts share one.
float GetVelocity(const SwitcherSimulationSettings& settings, const LineBlastGridItem& parent)
{
    if (!parent.ShowInGameBooster)
        return settings.LineblastVelocity;
    return parent.InGameType == LineBlastType::Horizontal ? settings.LineblastVelocityHorizontalBooster
                                                          : settings.LineblastVelocityVerticalBooster;
}

} // namespace

// A ray to the side is in a cell as soon as it moves into it, one up or down only when it has crossed it.
DirectionBlast::DirectionBlast(IInteractionContext& context, LineBlastGridItem& parent, Engine::Vec2f start,
                               GridCoordinate direction, int groupIndex)
    : Position(start)
    , PreviousPosition(start)
    , Context(context)
    , Parent(parent)
    , Step(direction.ToVector2() *
           (GetVelocity(context.GetSettings(), parent) * context.GetSettings().FixedDeltaTime))
    , ToCell(direction.X < 0 || direction.Y > 0 ? FloorToGridCoord : CeilToGridCoord)
    , CurrentCell(ToGridCoord(start))
    , _groupIndex(groupIndex)
{
}

void DirectionBlast::Move()
{
    PreviousPosition = Position;
    Position += Step;
}

bool DirectionBlast::HasPassed(int width, int height) const
{
    // Only the axis of movement is tested, with a margin beyond the edge. On a board 8 wide the
    // last column is 7, and a ray to the right has passed once x is above 8, one to the left once
    // x is below -1.
    return (Step.x < 0 && Position.x < -1) || (Step.x > 0 && Position.x > static_cast<float>(width)) ||
           (Step.y < 0 && Position.y < -1) || (Step.y > 0 && Position.y > static_cast<float>(height));
}

bool DirectionBlast::CanStillHit() const
{
    return !HasPassed(Context.GetCellGrid().Width(), Context.GetCellGrid().Height());
}

void DirectionBlast::UpdateDirectionBlast()
{
    Move();
    // From 3 to 3.2, a ray to the right rounds up and is in cell 4 already, while one going up
    // rounds down and stays in 3 until it reaches 4.
    const GridCoordinate cell = ToCell(Position);
    if (cell == CurrentCell || !Context.GetCellGrid().IsInsideGrid(cell))
        return;
    CurrentCell = cell;
    Parent.TravelHaptic.Raise();
    Parent.InvokeTileHiqhlight.Raise(cell, IsVertical(),
                                     Parent.ShowInGameBooster ? boosterHighlightDelay : 0);
    Context.AddProcessRequest(cell, &Parent, cell, GridItemOp::Damage,
                              {.KeepRequestOverTicks = 2, .IndexOverride = _groupIndex});
}

PetDirectionBlast::PetDirectionBlast(IInteractionContext& context, LineBlastGridItem& parent,
                                     Engine::Vec2f start, GridCoordinate direction, int viewIndex,
                                     bool isSweeping)
    : DirectionBlast(context, parent, start, direction, -1)
    , _viewIndex(viewIndex)
    , _isSweeping(isSweeping)
{
    // The base constructor has set these in board coordinates. Both the position and the cell must
    // be converted, or the first comparison in Advance would mix the two spaces. The start cell
    // counts as entered and is not struck.
    Position = PreviousPosition = ConvertToPetSpace(start);
    CurrentCell = FloorToGridCoord(Position);
    if (direction.Y > 0)
        Step *= 2; // pet space has two rows for each of the board
    ToCell = direction.Y > 0 || direction.X > 0 ? FloorToGridCoord : CeilToGridCoord;
    // A rocket is faster than a row a tick, and strikes no less for it.
    _stepsPerTick = std::max(1, static_cast<int>(std::ceil(Step.Length())));
    // The length is measured after the doubling. A step of 2.5 becomes three of about 0.83: the
    // ray covers the same distance in a tick but looks at every row on its way.
    Step *= 1.0f / static_cast<float>(_stepsPerTick);
}

bool PetDirectionBlast::CanStillHit() const
{
    const IPetInteractionContext& pet = *Context.GetPetInteractionContext();
    // An armed ray lives on even beyond the edge, because its strike is still to come.
    return !BlastStopped && (_isArmed || !HasPassed(pet.GetWidth(), pet.GetHeight()));
}

void PetDirectionBlast::UpdateDirectionBlast()
{
    // Arming happens in Advance, after this test, so the strike falls on the sixth update after
    // the one that armed the ray.
    if (_isArmed && ++_armedTicks >= delayFrames)
        Strike();
    const Engine::Vec2f start = Position;
    for (int i = 0; i < _stepsPerTick; ++i)
        Advance();
    // Each Move overwrites the previous position with that of the last short step. Views need the
    // start of the whole tick.
    PreviousPosition = start;
}

void PetDirectionBlast::Advance()
{
    // Looks at where it was, so that it runs one step behind the ray on the match-3 board.
    const GridCoordinate cell = ToCell(Position);
    Move();
    // The point keeps moving, but CurrentCell must stay as it is: it is the cell that the delayed
    // strike will hit.
    if (_isArmed || BlastStopped)
        return;
    const IPetInteractionContext& pet = *Context.GetPetInteractionContext();
    if (cell == CurrentCell || !pet.IsInsideGrid(cell))
        return;
    CurrentCell = cell;
    const PetCellContent content = pet.GetCellContent(cell);
    // A ground item or a shield is struck at once, even with something above it.
    if (content.HasGroundItem || content.HasShield)
        Strike();
    else
        _isArmed = content.HasAboveItem && !_isSweeping;
}

void PetDirectionBlast::Strike()
{
    IPetInteractionContext& pet = *Context.GetPetInteractionContext();
    const PetHit hit{pet.GetBoosterDamage(), IsVertical() && !_isSweeping, _isSweeping};
    pet.DealDamageToCell(CurrentCell, hit, Parent,
                         [this, &pet]
                         {
                             // The callback uses this ray, which must still exist when it runs.
                             // The flag lets only the first call end the ray, and the shield is
                             // looked up at that time, not when the hit was dealt.
                             if (_isSweeping || BlastStopped)
                                 return;
                             BlastStopped = true;
                             Parent.DestroySingleBlastCall(
                                 _viewIndex, !pet.GetCellContent(CurrentCell).HasShield, Context);
                         });
}

} // namespace Vorsk::Switcher

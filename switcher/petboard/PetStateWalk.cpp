/*
 * Moves the pet in a straight line between two cells and sets it down at the end. Start has to
 * come before Glide, which adds one fixed time step per call and places the pet by the share of
 * the whole way, so errors do not add up. StandInCellAsync then rounds to a whole cell and
 * registers the pet there.
 */
#include "switcher/petboard/PetStateWalk.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/ZandorSimulationSettings.h"

#include <algorithm>
#include <cmath>

namespace Vorsk::Switcher
{

namespace
{

constexpr float epsilon = 1e-4f;

} // namespace

void PetStateWalk::Start(GridCoordinate target)
{
    _originalPosition = Pet.GetCoordinate();
    _targetPosition = target;
    _timeElapsed = 0;
    _moveDone = false;
}

void PetStateWalk::Glide(const PetCellMoveData& move)
{
    _timeElapsed += Context.GetSettings().FixedDeltaTime;
    // From 2 to 5, a part of 0.5 gives 3.5. The clamp keeps a curve that overshoots from carrying
    // the pet past either end.
    const float part = std::clamp(move.movementCurve.At(_timeElapsed / move.moveDuration), 0.0f, 1.0f);
    const Engine::Vec2f start = _originalPosition.ToVector2();
    Pet.PreviousPosition = Pet.Position;
    Pet.Position = start + (_targetPosition.ToVector2() - start) * part;
}

bool PetStateWalk::IsOnTheWay(int direction) const
{
    return (static_cast<float>(_targetPosition.X) - Pet.Position.x) * static_cast<float>(direction) > 0;
}

Engine::Task<> PetStateWalk::StandInCellAsync(int direction)
{
    _moveDone = true;
    const auto reached = [direction](float value)
    { return direction > 0 ? std::floor(value) : std::ceil(value); };
    // Walking right, 2.99995 counts as cell 3 thanks to epsilon, while 2.6 goes back to 2.
    Pet.Position = {reached(Pet.Position.x + epsilon * static_cast<float>(direction)),
                    reached(Pet.Position.y)};
    // The view is still on its way there.
    if (std::abs(Pet.Position.x - Pet.PreviousPosition.x) > epsilon)
        co_await Context.WaitForTicks(1);
    RegisterInOwnCell();
}

void PetStateWalk::RegisterInOwnCell()
{
    const GridCoordinate cell = Pet.GetCoordinate();
    // A walk may have registered the pet here already, when it entered the cell.
    if (!Context.GetPetGrid().Get(cell)->Pet)
        Context.RemoveAndMoveToPositionInGrid(cell, Pet);
    Pet.PreviousPosition = Pet.Position;
}

} // namespace Vorsk::Switcher

/*
 * Builds the tweens that carry item views between the pet board and the match-3 board. Each one
 * moves the view's owner, and lengths in ticks become seconds through the view itself. The caller
 * gets the tween back and can add what happens on landing.
 */
#include "game/views/PetBoardFlight.h"

#include "engine/stage/Object.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/GridItem.h"

#include <utility>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;

constexpr int swingTicks = 25;
constexpr int throwTicks = 20;
constexpr float throwHeight = 2;

} // namespace

void PlaceOnPetBoard(GridItemView& view, GridCoordinate petCell)
{
    Engine::KillTweens(view.Owner());
    // The pet board has its own layout, so the place is set in world space.
    view.Owner().SetWorldPosition(view.GridView().TransformPetCoordToWorld(petCell));
}

Engine::Tween FlyToCell(GridItemView& view, GridCoordinate cell, int ticks)
{
    return Engine::MoveTo(view.Owner(), view.GridView().Layout().GetLocalPosition(cell),
                          view.SecondsOf(ticks));
}

Engine::Tween JumpToCell(GridItemView& view, GridCoordinate cell, float height, int ticks)
{
    // The board is upside down, so that up is down.
    return Engine::JumpTo(view.Owner(), view.GridView().Layout().GetLocalPosition(cell), -height, 1,
                          view.SecondsOf(ticks))
        .Ease(Engine::Ease::Linear);
}

Engine::Tween FlyOnToCell(GridItemView& view, GridCoordinate cell, int ticks)
{
    Engine::KillTweens(view.Owner());
    Engine::Tween flight = FlyToCell(view, cell, ticks);
    // The tween heads for the cell, and each step adds how far the item still is from it. An item
    // one cell away shifts the view by one cell; once it rests there, the shift is zero and the
    // flight ends exactly on it.
    flight.OnStep(
        [&view, cell]
        {
            const BoardLayout& layout = view.GridView().Layout();
            view.Owner().LocalPosition +=
                layout.GetLocalPosition(view.Item().Position) - layout.GetLocalPosition(cell);
        });
    return flight;
}

Engine::Tween ThrowToCell(GridItemView& view, GridCoordinate cell, std::function<void()> onLeave)
{
    // The whole throw takes 45 ticks: 25 of swinging, then onLeave, then 20 in the air.
    return Engine::Sequence(view.Owner())
        .Wait(view.SecondsOf(swingTicks))
        .Call(std::move(onLeave))
        .Then(JumpToCell(view, cell, throwHeight, throwTicks))
        .Play();
}

} // namespace Vorsk::Game

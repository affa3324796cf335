#include "game/views/PetBoardFlight.h"

#include "engine/stage/Object.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <utility>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCoordinate;

constexpr int swingTicks = 25;
constexpr int throwTicks = 20;
constexpr float throwHeight = 2;

Engine::Vec3f GetPlace(const SwitcherGridView& board, GridCoordinate cell)
{
    const Engine::Vec2f place = board.Layout().GetLocalPosition(cell);
    return {place.x, place.y, 0};
}

float GetSeconds(const SwitcherGridView& board, int ticks)
{
    return board.Simulation().GetSettings().FixedDeltaTime * static_cast<float>(ticks);
}

} // namespace

void PlaceOnPetBoard(GridItemView& view, const SwitcherGridView& board, GridCoordinate petCell)
{
    Engine::KillTweens(view.Owner());
    view.Owner().SetWorldPosition(board.TransformPetCoordToWorld(petCell));
}

Engine::Tween FlyToCell(GridItemView& view, const SwitcherGridView& board, GridCoordinate cell, int ticks)
{
    return Engine::MoveTo(view.Owner(), GetPlace(board, cell), GetSeconds(board, ticks));
}

Engine::Tween JumpToCell(GridItemView& view, const SwitcherGridView& board, GridCoordinate cell, float height,
                         int ticks)
{
    // The board is upside down, so that up is down.
    return Engine::JumpTo(view.Owner(), GetPlace(board, cell), -height, 1, GetSeconds(board, ticks))
        .Ease(Engine::Ease::Linear);
}

Engine::Tween ThrowToCell(GridItemView& view, const SwitcherGridView& board, GridCoordinate cell,
                          std::function<void()> onLeave)
{
    return Engine::Sequence(view.Owner())
        .Wait(GetSeconds(board, swingTicks))
        .Call(std::move(onLeave))
        .Then(JumpToCell(view, board, cell, throwHeight, throwTicks))
        .Play();
}

} // namespace Vorsk::Game

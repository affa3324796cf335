#include "switcher/petboard/PetState.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/PlayerPetManager.h"

#include <cmath>

namespace Vorsk::Switcher
{

namespace
{

constexpr float epsilon = 1e-4f;

} // namespace

PetState::PetState(PlayerPetManager& manager, IPetItemContext& context)
    : Manager(manager)
    , Context(context)
    , Pet(manager.PlayerPet())
{
}

Engine::Task<> PetState::OnExit(std::optional<StuckTrigger>)
{
    co_return;
}

bool PetState::IsPathBlocked(const PetCell& cell)
{
    return cell.PathItems[0] && cell.PathItems[0]->BlocksMovement();
}

Engine::Task<> PetState::StandInCellAsync(int direction)
{
    const auto reached = [direction](float value)
    { return direction > 0 ? std::floor(value) : std::ceil(value); };
    Pet.Position = {reached(Pet.Position.x + epsilon * static_cast<float>(direction)),
                    reached(Pet.Position.y)};
    // The view is still on its way there.
    if (std::abs(Pet.Position.x - Pet.PreviousPosition.x) > epsilon)
        co_await Context.WaitForTicks(1);
    RegisterInOwnCell();
}

void PetState::RegisterInOwnCell()
{
    const GridCoordinate cell = Pet.GetCoordinate();
    if (!Context.GetPetGrid().Get(cell)->Pet)
        Context.RemoveAndMoveToPositionInGrid(cell, Pet);
    Pet.PreviousPosition = Pet.Position;
}

} // namespace Vorsk::Switcher

/*
 * Gives the pet's states their shared references, an exit that does nothing, and the test for a
 * blocked path.
 */
#include "switcher/petboard/PetState.h"

#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PlayerPetItem.h"
#include "switcher/petboard/PlayerPetManager.h"

namespace Vorsk::Switcher
{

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
    // Only slot 0 counts here: an empty one means free, whatever lies in the later slots.
    return cell.PathItems[0] && cell.PathItems[0]->BlocksMovement();
}

} // namespace Vorsk::Switcher

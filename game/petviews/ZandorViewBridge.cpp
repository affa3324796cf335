#include "game/petviews/ZandorViewBridge.h"

#include "engine/stage/Object.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetItemView.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/petboard/MatchProjectilePetItem.h"
#include "switcher/petboard/ZandorSimulation.h"

#include <utility>

namespace Vorsk::Game
{

void ZandorViewBridge::UpdateInterpolated(float alpha)
{
    const Switcher::PlayerPetManager& manager = _simulation.GetPlayerPetManager();
    const Switcher::PlayerPetItem& pet = manager.PlayerPet();
    const bool wasMoving = std::exchange(_petWasMoving, pet.ShouldUpdatePetView());
    if (_petWasMoving)
        InterpolateItem(alpha, pet);
    else if (wasMoving) // its last step ends between two frames
    {
        // When a claw has caught it, the rules may have it back at its start already.
        const Switcher::StuckTrigger* hold = manager.GetStuckTrigger();
        const bool isGripped = hold && hold->Type == Switcher::StuckTriggerType::ClawGrip;
        Place(pet, isGripped ? hold->Item->Position : pet.Position);
    }
    for (const Switcher::MatchProjectilePetItem* projectile :
         _simulation.GetProjectileManager().Projectiles())
        InterpolateItem(alpha, *projectile);
}

void ZandorViewBridge::InterpolateItem(float alpha, const Switcher::ZandorItem& item) const
{
    Place(item, item.Position * alpha + item.PreviousPosition * (1 - alpha));
}

void ZandorViewBridge::Place(const Switcher::ZandorItem& item, Engine::Vec2f position) const
{
    PetItemView* view = _view.GetPetItemView(item);
    if (view && !view->ParentItem())
        view->Owner().LocalPosition = _view.Board->Layout().GetPetGridLocalPosition(position);
}

} // namespace Vorsk::Game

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
    // Its last step ends between two frames.
    const Switcher::PlayerPetItem& pet = _simulation.GetPlayerPetManager().PlayerPet();
    const bool isMoving = pet.ShouldUpdatePetView();
    if (std::exchange(_petWasMoving, isMoving) || isMoving)
        InterpolateItem(isMoving ? alpha : 1, pet);
    for (const Switcher::MatchProjectilePetItem* projectile :
         _simulation.GetProjectileManager().Projectiles())
        InterpolateItem(alpha, *projectile);
}

void ZandorViewBridge::InterpolateItem(float alpha, const Switcher::ZandorItem& item) const
{
    PetItemView* view = _view.GetPetItemView(item);
    if (view && !view->ParentItem())
        view->Owner().LocalPosition = _view.Board->Layout().GetPetGridLocalPosition(
            item.Position * alpha + item.PreviousPosition * (1 - alpha));
}

} // namespace Vorsk::Game

#include "game/petviews/ZandorViewBridge.h"

#include "engine/stage/Object.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PetItemView.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/petboard/MatchProjectilePetItem.h"
#include "switcher/petboard/ZandorSimulation.h"

namespace Vorsk::Game
{

void ZandorViewBridge::UpdateInterpolated(float alpha) const
{
    InterpolateItem(alpha, _simulation.GetPlayerPetManager().PlayerPet());
    for (const Switcher::MatchProjectilePetItem* projectile :
         _simulation.GetProjectileManager().Projectiles())
        InterpolateItem(alpha, *projectile);
}

void ZandorViewBridge::InterpolateItem(float alpha, const Switcher::ZandorItem& item) const
{
    if (!item.ShouldUpdatePetView())
        return;
    if (PetItemView* view = _view.GetPetItemView(item))
        view->Owner().LocalPosition = _view.Board->Layout().GetPetGridLocalPosition(
            item.Position * alpha + item.PreviousPosition * (1 - alpha));
}

} // namespace Vorsk::Game

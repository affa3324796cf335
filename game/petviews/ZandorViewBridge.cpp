/*
 * Draws the pet and the projectiles between two ticks of the simulation. UpdateInterpolated runs
 * per frame, looks up the views of the moving items and blends their last two grid positions. When
 * the pet stops, one more call either puts it on its final place or, if a claw holds it, starts a
 * tween towards the claw.
 */
#include "game/petviews/ZandorViewBridge.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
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
    // Keeps the answer of the frame before, so the two branches for a pet at rest run just once,
    // on the first frame after it stops.
    const bool wasMoving = std::exchange(_petWasMoving, pet.ShouldUpdatePetView());
    if (_petWasMoving)
        InterpolateItem(alpha, pet);
    else if (const Switcher::StuckTrigger* hold = manager.GetStuckTrigger();
             wasMoving && hold && hold->Type == Switcher::StuckTriggerType::ClawGrip)
        PullTo(*hold->Item, pet);
    else if (wasMoving) // its last step ends between two frames
        InterpolateItem(1, pet);
    for (const Switcher::MatchProjectilePetItem* projectile :
         _simulation.GetProjectileManager().Projectiles())
        InterpolateItem(alpha, *projectile);
}

void ZandorViewBridge::InterpolateItem(float alpha, const Switcher::ZandorItem& item) const
{
    PetItemView* view = _view.GetPetItemView(item);
    // With alpha 0.25, an item going from column 2 to 3 is drawn at 2.25. A view with a ParentItem
    // is left alone.
    if (view && !view->ParentItem())
        view->Owner().LocalPosition = _view.Board->Layout().GetPetGridLocalPosition(
            item.Position * alpha + item.PreviousPosition * (1 - alpha));
}

// The rules may have the pet back at its start already.
void ZandorViewBridge::PullTo(const Switcher::ZandorItem& claw, const Switcher::ZandorItem& pet) const
{
    if (PetItemView* view = _view.GetPetItemView(pet))
        Engine::MoveTo(view->Owner(), _view.Board->Layout().GetPetGridLocalPosition(claw.Position),
                       PetItemView::PullSeconds);
}

} // namespace Vorsk::Game

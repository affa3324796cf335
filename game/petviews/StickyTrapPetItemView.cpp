/*
 * Shows gum being hit and letting go: a hit bounces the view, a kill plays a sound, passes a
 * bounce on and makes the view vanish.
 */
#include "game/petviews/StickyTrapPetItemView.h"

#include "switcher/petboard/StickyTrapPetItem.h"

namespace Vorsk::Game
{

void StickyTrapPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    auto& trap = dynamic_cast<Switcher::StickyTrapPetItem&>(item);
    Listen(trap.OnHit, [this](int) { BounceFromHit(); });
    Listen(trap.OnKill, [this] { OnKill(); });
}

// It only lets go, which isn't felt.
void StickyTrapPetItemView::OnKill()
{
    // The base OnKill isn't called, so nothing it does happens here.
    PlaySound(Audio::AudioEvents::ZandorItemDestroyed);
    PropagateBounce(KillBounceForce, KillBounceDuration, false);
    Vanish();
}

} // namespace Vorsk::Game

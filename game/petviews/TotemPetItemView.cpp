/*
 * Shows which way a totem is turned: a turn plays a sound and the matching animation, and an
 * absorbed hit shows a shield effect.
 */
#include "game/petviews/TotemPetItemView.h"

#include "engine/stage/motion/Skeleton.h"
#include "game/views/VorskParticle.h"
#include "switcher/petboard/TotemPetItem.h"

namespace Vorsk::Game
{

void TotemPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    auto& totem = dynamic_cast<Switcher::TotemPetItem&>(item);
    Follow(totem);
    Listen(totem.OnAbsorb, [this] { ShowEffect(ParticleView::ShieldBlock); });
    Listen(totem.OnTurn,
           [this, &totem]
           {
               PlaySound(Audio::AudioEvents::ObstacleStoneFace);
               if (totem.IsDownState)
                   PlayThen("TurnAway", "Away");
               else
                   PlayThen("TurnFacingFront", "Idle");
           });
    // No turn has been reported yet, so the first pose comes from the state itself.
    Figure->Play(totem.IsDownState ? "Away" : "Idle", true);
}

} // namespace Vorsk::Game

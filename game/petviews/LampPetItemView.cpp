#include "game/petviews/LampPetItemView.h"

#include "engine/stage/motion/Skeleton.h"
#include "switcher/petboard/LampPetItem.h"

namespace Vorsk::Game
{

void LampPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    auto& lamp = dynamic_cast<Switcher::LampPetItem&>(item);
    Listen(lamp.OnActive,
           [this]
           {
               PlaySound(Audio::AudioEvents::PowerupCreated);
               PlayThen("Animation_Activate", "IdleLit");
           });
    Listen(lamp.OnInactive,
           [this]
           {
               PlaySound(Audio::AudioEvents::BlockerGeneric);
               PlayThen("Animation_Inactive", "IdleDark");
           });
    Figure->Play(lamp.BlocksMovement() ? "IdleDark" : "IdleLit", true);
}

} // namespace Vorsk::Game

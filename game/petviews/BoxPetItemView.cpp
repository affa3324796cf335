#include "game/petviews/BoxPetItemView.h"

#include "engine/stage/Object.h"
#include "game/views/VorskParticle.h"
#include "switcher/petboard/BigBoxPetItem.h"
#include "switcher/petboard/BoxPetItem.h"

namespace Vorsk::Game
{

void BoxPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    Follow(dynamic_cast<Switcher::BoxPetItem&>(item));
}

void BoxPetItemView::OnKill()
{
    constexpr float strength = 1.5f;
    if (const auto burst = ShowEffect(ParticleView::PetBoxHit))
        burst->Owner().LocalScale = burst->Owner().LocalScale * strength;
    PetItemView::OnKill();
}

void BigBoxPetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    Follow(dynamic_cast<Switcher::BigBoxPetItem&>(item));
}

} // namespace Vorsk::Game

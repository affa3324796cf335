/*
 * Sounds the shot when the view is set up and, on the item's KillItem signal, ends the flight: the
 * head goes at once, while the trail fades.
 */
#include "game/petviews/ProjectilePetItemView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "engine/stage/motion/Particles.h"
#include "engine/stage/motion/Trail.h"
#include "game/views/VorskParticle.h"
#include "switcher/petboard/MatchProjectilePetItem.h"

namespace Vorsk::Game
{

void ProjectilePetItemView::Initialize(Switcher::ZandorItem& item, const SharedViewContainer& container)
{
    PetItemView::Initialize(item, container);
    Listen(dynamic_cast<Switcher::MatchProjectilePetItem&>(item).KillItem,
           [this](bool hit) { KillItem(hit); });
    PlaySound(Audio::AudioEvents::Matchprojectile);
}

void ProjectilePetItemView::KillItem(bool hit)
{
    constexpr float trailStays = 100;
    constexpr float rest = 0.2f;
    // Longer than the view lives, so the trail doesn't run out by itself and only its tint makes
    // it vanish.
    Trail->Seconds = trailStays;
    Engine::TweenValue(*Trail, Trail->Tint.a, 0, Duration).Ease(Engine::Ease::Linear);
    ProjectileParticle->Stop();
    ProjectileHead->SetActive(false);
    if (hit)
    {
        PlaySound(Audio::AudioEvents::MatchprojectileHit);
        ShowDebris(ParticleView::PetProjectileHit);
    }
    // With the default Duration this is 0.4 seconds, so the view outlives the fade of its trail.
    Owner().Destroy(Duration + rest);
}

} // namespace Vorsk::Game

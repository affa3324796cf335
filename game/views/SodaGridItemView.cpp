/*
 * Shows a crate that loses a part with each hit. Initialize keeps as many parts as the health
 * says, and OnHit plays either a rattle or the end.
 */
#include "game/views/SodaGridItemView.h"

#include "engine/stage/Object.h"
#include "switcher/items/SodaGridItem.h"

namespace Vorsk::Game
{

void SodaGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                  bool fromSim)
{
    BlockGridItemView::Initialize(item, container, fromSim);
    auto& soda = dynamic_cast<Switcher::SodaGridItem&>(item);
    KeepParts(soda.Health);
    // Reads the health when the hit comes, not now.
    Listen(soda.OnHit, [this, &soda] { OnHit(soda.Health); });
}

void SodaGridItemView::OnHit(int health)
{
    const bool isEnd = health < 1;
    FeelHit();
    PlaySound(isEnd ? Audio::AudioEvents::BlockerDestroy : Audio::AudioEvents::BlockerHit);
    // Trims the parts and also gives the place for the effects, so it comes before them.
    const Engine::Vec3f bottle = KeepParts(health);
    ShowEffect(ParticleView::SodaBottleRemoved, bottle);
    if (!isEnd)
        return Rattle();
    // Reached only with health below 1. The view is left last, after its place was read.
    ShowEffect(ParticleView::DebrisGlass, bottle);
    ShowEffect(ParticleView::SodaBoxDebrisDestroy, ViewTransform->WorldPosition());
    LeaveVisual();
}

} // namespace Vorsk::Game

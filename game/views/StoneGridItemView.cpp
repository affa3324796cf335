/*
 * Shows a rock in the state that fits its health. Initialize sets the first state and listens for
 * hits, and each hit switches the state and plays its effects.
 */
#include "game/views/StoneGridItemView.h"

#include "engine/stage/Object.h"
#include "switcher/items/StoneGridItem.h"

namespace Vorsk::Game
{

void StoneGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                   bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    auto& stone = dynamic_cast<Switcher::StoneGridItem&>(item);
    ShowHealth(stone.Health);
    Listen(stone.OnHit, [this, &stone] { OnHit(stone.Health); });
}

void StoneGridItemView::ShowHealth(int health) const
{
    // Entry 0 stands for health 1, so health 2 turns on entry 1 alone. Health 0 matches no entry
    // and hides them all.
    for (std::size_t state = 0; state < HealthStates.size(); ++state)
        HealthStates[state]->SetActive(static_cast<int>(state) + 1 == health);
}

void StoneGridItemView::OnHit(int health)
{
    FeelHit();
    PlaySound(health < 1 ? Audio::AudioEvents::BlockerDestroy : Audio::AudioEvents::BlockerHit);
    ShowHealth(health);
    ShowEffect(ParticleView::DebrisGray, Owner().WorldPosition());
}

} // namespace Vorsk::Game

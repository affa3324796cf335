/*
 * Shows a crate's remaining health and its splinters. Initialize shows the starting health, and
 * each later hit runs through OnHit, which plays the sound, changes the picture, throws splinters
 * in the crate's colour and, on the last hit, gives up the view.
 */
#include "game/views/BoxGridItemView.h"

#include "core/VorskHaptics.h"
#include "engine/stage/Object.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "switcher/items/BoxGridItem.h"

#include <array>

namespace Vorsk::Game
{

namespace
{

struct Splinters
{
    ParticleView Hit;
    ParticleView End;
};

// By colour; a plain crate comes last.
constexpr std::array<Splinters, 5> splinters{
    {{ParticleView::PlankRemovalHitRed, ParticleView::DebrisRed},
     {ParticleView::PlankRemovalHitBlue, ParticleView::DebrisBlue},
     {ParticleView::PlankRemovalHitGreen, ParticleView::DebrisGreen},
     {ParticleView::PlankRemovalHitYellow, ParticleView::DebrisYellow},
     {ParticleView::PlankRemovalHit, ParticleView::DebrisBrown}}};

} // namespace

void BoxGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    auto& box = dynamic_cast<Switcher::BoxGridItem&>(item);
    ShowHealth(box.Health);
    // The health is read when the hit comes, not now, since the lambda holds the box by reference.
    Listen(box.OnHit, [this, &box] { OnHit(box.Health); });
}

void BoxGridItemView::ShowHealth(int health)
{
    // Health 1 shows the first picture, and 0 shows none.
    for (std::size_t state = 0; state < HealthStates.size(); ++state)
        HealthStates[state]->SetActive(static_cast<int>(state) + 1 == health);
}

void BoxGridItemView::OnHit(int health)
{
    const bool isEnd = health < 1;
    Container().Haptics.LightHaptic();
    PlaySound(isEnd ? Audio::AudioEvents::BlockerDestroy : Audio::AudioEvents::BlockerHit);
    ShowHealth(health);
    // Colours beyond the table fall back to its last entry: a colour of value 7 gives index 4.
    const Splinters& own = splinters[std::min(static_cast<std::size_t>(Item().Color), splinters.size() - 1)];
    Container().VfxFactory.CreateAndForget(isEnd ? own.End : own.Hit, Owner().WorldPosition(),
                                           *Owner().Parent());
    // The crate itself stays in the way for a moment, but there is nothing left to see.
    if (isEnd)
        GridView().Views.RemoveKeptAliveView(*this);
}

} // namespace Vorsk::Game

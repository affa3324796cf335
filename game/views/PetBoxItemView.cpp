/*
 * Shows a pet box losing its parts as its health drops. A hit that leaves health removes a part,
 * while the last one brings debris, a rumble and the end of the picture.
 */
#include "game/views/PetBoxItemView.h"

#include "core/VorskHaptics.h"
#include "engine/stage/Object.h"
#include "switcher/items/PetBoxGridItem.h"

namespace Vorsk::Game
{

void PetBoxItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim)
{
    BlockGridItemView::Initialize(item, container, fromSim);
    auto& box = dynamic_cast<Switcher::PetBoxGridItem&>(item);
    // A box can start with any health, so its parts are matched to it before the first hit.
    KeepParts(box.Health);
    Listen(box.OnHit, [this, &box] { OnHit(box.Health); });
}

void PetBoxItemView::OnHit(int health)
{
    const bool isEnd = health < 1;
    FeelHit();
    PlaySound(isEnd ? Audio::AudioEvents::BlockerDestroy : Audio::AudioEvents::BlockerHit);
    if (isEnd)
    {
        constexpr int rumble = 500; // milliseconds
        Container().Haptics.MediumBuildupVibrationOverTime(rumble);
        ShowEffect(ParticleView::PetBoxBlockerDebris, ViewTransform->WorldPosition());
        return LeaveVisual();
    }
    // KeepParts does two jobs here: it takes the parts down to the new health and tells where the
    // effect belongs.
    ShowEffect(ParticleView::PetBoxFlapRemoved, KeepParts(health));
    Wobble();
}

} // namespace Vorsk::Game

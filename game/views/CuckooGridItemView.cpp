/*
 * Plays the exit of a cuckoo: when its item reports that it flies away, the view gives feedback,
 * hands its picture to the collector and has itself removed. Construct must have set the collector
 * by then.
 */
#include "game/views/CuckooGridItemView.h"

#include "engine/stage/Object.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/items/CuckooGridItem.h"

namespace Vorsk::Game
{

void CuckooGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                    bool fromSim)
{
    GridItemView::Initialize(item, container, fromSim);
    Listen(dynamic_cast<Switcher::CuckooGridItem&>(item).OnFlyAway, [this] { FlyAway(); });
}

void CuckooGridItemView::FlyAway()
{
    FeelHit();
    PlaySound(Audio::AudioEvents::CuckooDestroy);
    ShowEffect(ParticleView::CuckooExplosionEffect, Owner().WorldPosition());
    // The collector is given this view's own picture, so this comes before the view is removed.
    _collector->SpawnItemToBeCollected(Item(), *ViewTransform);
    GridView().Views.RemoveKeptAliveView(*this);
}

} // namespace Vorsk::Game

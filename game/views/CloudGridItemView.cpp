#include "game/views/CloudGridItemView.h"

#include "engine/stage/Object.h"
#include "switcher/items/CloudGridItem.h"

namespace Vorsk::Game
{

void CloudGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                   bool fromSim)
{
    TileGridItemView::Initialize(item, container, fromSim);
    Listen(dynamic_cast<Switcher::CloudGridItem&>(item).OnHit, [this] { OnHit(); });
}

void CloudGridItemView::OnHit()
{
    PlaySound(Audio::AudioEvents::CloudDestroy);
    ShowEffect(ParticleView::CloudExplosionEffect, Owner().WorldPosition());
    UpdateTiles();
}

} // namespace Vorsk::Game

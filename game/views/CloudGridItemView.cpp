#include "game/views/CloudGridItemView.h"

#include "engine/stage/Object.h"
#include "switcher/items/CloudGridItem.h"

namespace Vorsk::Game
{

void CloudGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                   bool fromSim)
{
    TileGridItemView::Initialize(item, container, fromSim);
    auto& cloud = dynamic_cast<Switcher::CloudGridItem&>(item);
    const auto place = Switcher::ToGridCoord(item.Position);
    Face->SetActive((place.X + 2 * place.Y) % 5 == 1); // no two side by side
    Listen(cloud.OnHit, [this] { OnHit(); });
    // The pet board throws clouds that are in their cells only after they are shown.
    Listen(cloud.OnRebuildTile, [this] { UpdateTiles(); });
}

void CloudGridItemView::OnHit()
{
    PlaySound(Audio::AudioEvents::CloudDestroy);
    ShowEffect(ParticleView::CloudExplosionEffect, Owner().WorldPosition());
    UpdateTiles();
    LeaveVisual();
}

} // namespace Vorsk::Game

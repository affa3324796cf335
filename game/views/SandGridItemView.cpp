#include "game/views/SandGridItemView.h"

#include "engine/stage/Object.h"
#include "switcher/items/SandGridItem.h"

namespace Vorsk::Game
{

void SandGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                  bool fromSim)
{
    TileGridItemView::Initialize(item, container, fromSim);
    auto& sand = dynamic_cast<Switcher::SandGridItem&>(item);
    _sand = &sand;
    FullHealthTufts->SetActive(sand.Health > 1);
    Listen(sand.OnHit, [this] { OnHit(); });
}

const std::vector<Engine::Asset<Engine::Sprite>>& SandGridItemView::CurrentShapes() const
{
    return _sand->Health > 1 ? FullHealthShapes : Shapes;
}

void SandGridItemView::OnHit()
{
    FullHealthTufts->SetActive(false);
    ShowEffect(_sand->Health < 1 ? ParticleView::GrassDeadStateHit : ParticleView::GrassFullStateHit,
               Owner().WorldPosition());
    UpdateTiles();
}

} // namespace Vorsk::Game

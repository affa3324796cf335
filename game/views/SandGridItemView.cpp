/*
 * Shows grass that is either high or low, by the health of its item. Initialize ties the view to
 * the item, and each hit then takes the tufts away, plays its effects and renews the tiles, until
 * health below 1 ends the view.
 */
#include "game/views/SandGridItemView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Tween.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/items/SandGridItem.h"
#include "switcher/simulation/SwitcherSimulation.h"

namespace Vorsk::Game
{

void SandGridItemView::Initialize(Switcher::GridItem& item, const SharedViewContainer& container,
                                  bool fromSim)
{
    TileGridItemView::Initialize(item, container, fromSim);
    auto& sand = dynamic_cast<Switcher::SandGridItem&>(item);
    // CurrentShapes and OnHit read the health through this pointer, so it must be set before
    // either runs.
    _sand = &sand;
    FullHealthTufts->SetActive(sand.Health > 1);
    Listen(sand.OnHit, [this] { OnHit(); });
}

void SandGridItemView::OnSpawn(bool hasOverlay)
{
    TileGridItemView::OnSpawn(hasOverlay);
    // Grass that is there at tick 0 belongs to the start of the level and has its full size at
    // once. Later grass grows from a fifth of it in a quarter of a second.
    if (GridView().Simulation().GetTick() == 0)
        return;
    ViewTransform->LocalScale = {0.2f, 0.2f, 1};
    Engine::ScaleTo(*ViewTransform, 1, 0.25f);
}

const std::vector<Engine::Asset<Engine::Sprite>>& SandGridItemView::CurrentShapes() const
{
    return _sand->Health > 1 ? FullHealthShapes : Shapes;
}

void SandGridItemView::OnHit()
{
    FullHealthTufts->SetActive(false);
    PlaySound(Audio::AudioEvents::BlockerGeneric);
    ShowEffect(_sand->Health < 1 ? ParticleView::GrassDeadStateHit : ParticleView::GrassFullStateHit,
               Owner().WorldPosition());
    // CurrentShapes goes by the health at this moment: from 1 downwards the tiles come from
    // Shapes.
    UpdateTiles();
    if (_sand->Health < 1)
        LeaveVisual();
}

} // namespace Vorsk::Game

#pragma once

#include "engine/stage/Clip.h"
#include "game/views/GridItemView.h"

namespace Vorsk::Game
{

// Sits on an item and rides along, until a hit lets it fly.
class ButterflyGridItemView : public GridItemView
{
public:
    Engine::Ref<Engine::ClipPlayer> Wings;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTutorialHighlight() override { SetLayer(ParticlesLayer, Engine::Masking::None); }
    void OnDisableTutorialHighlight() override { SetLayer(OverlayLayer, Engine::Masking::Inside); }

private:
    void FlyAway();
    void FlyOffBoard();
};
BOOST_DESCRIBE_STRUCT(ButterflyGridItemView, (GridItemView), (Wings))

} // namespace Vorsk::Game

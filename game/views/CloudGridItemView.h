#pragma once

#include "game/views/TileGridItemView.h"

namespace Vorsk::Game
{

// Hides what lies below until it is hit. Here and there in a field of clouds one sleeps.
class CloudGridItemView : public TileGridItemView
{
public:
    Engine::Ref<Engine::Object> Face;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;

private:
    void OnHit();
};
BOOST_DESCRIBE_STRUCT(CloudGridItemView, (TileGridItemView), (Face))

} // namespace Vorsk::Game

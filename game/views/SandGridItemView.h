#pragma once

#include "game/views/TileGridItemView.h"

namespace Vorsk::Switcher
{
class SandGridItem;
}

namespace Vorsk::Game
{

// Grass under the pieces. High grass is cut before it is pulled out.
class SandGridItemView : public TileGridItemView
{
public:
    std::vector<Engine::Asset<Engine::Sprite>> FullHealthShapes; // as Shapes
    Engine::Ref<Engine::Object> FullHealthTufts;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    // Grows when it is sown in the middle of a level.
    void OnSpawn(bool hasOverlay) override;

protected:
    const std::vector<Engine::Asset<Engine::Sprite>>& CurrentShapes() const override;

private:
    void OnHit();

    const Switcher::SandGridItem* _sand = nullptr;
};
BOOST_DESCRIBE_STRUCT(SandGridItemView, (TileGridItemView), (FullHealthShapes, FullHealthTufts))

} // namespace Vorsk::Game

#pragma once

#include "game/views/GridItemView.h"

#include <vector>

namespace Vorsk::Game
{

// A crate loses a plank with every hit.
class BoxGridItemView : public GridItemView
{
public:
    // The one for health 1 first.
    std::vector<Engine::Ref<Engine::Object>> HealthStates;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTap() override { Wobble(); }

private:
    void ShowHealth(int health);
    void OnHit(int health);
};
BOOST_DESCRIBE_STRUCT(BoxGridItemView, (GridItemView), (HealthStates))

} // namespace Vorsk::Game

/*
 * Declares the view of a rock that has one object for each health and shows at most one of them at
 * a time.
 */
#pragma once

#include "game/views/GridItemView.h"

#include <vector>

namespace Vorsk::Game
{

// A rock that cracks before it breaks.
class StoneGridItemView : public GridItemView
{
public:
    // The one for health 1 first.
    std::vector<Engine::Ref<Engine::Object>> HealthStates;

    void Initialize(Switcher::GridItem& item, const SharedViewContainer& container, bool fromSim) override;
    void OnTap() override { Wobble(); }
    // Lifts the rock to another layer and frees it from the mask. OnDisableTutorialHighlight has
    // to set both back.
    void OnTutorialHighlight() override { SetLayer(ParticlesLayer, Engine::Masking::None); }
    void OnDisableTutorialHighlight() override { SetLayer(ForegroundLayer, Engine::Masking::Inside); }

private:
    // Can be const, since it only switches the objects that HealthStates refers to.
    void ShowHealth(int health) const;
    void OnHit(int health);
};
BOOST_DESCRIBE_STRUCT(StoneGridItemView, (GridItemView), (HealthStates))

} // namespace Vorsk::Game

/*
 * Reports the first booster whose feature is among the given ids, and hides the view if there is
 * none.
 */
#include "game/hud/BoosterUnlockedView.h"

#include "analytics/TutorialFunnelManager.h"
#include "economy/Consumables.h"

#include <algorithm>

namespace Vorsk::Game
{

Engine::Task<> BoosterUnlockedView::Show(std::vector<Shared::FeatureId> id)
{
    auto feature = static_cast<int>(Shared::FeatureId::InGameBooster1);
    // The feature number rises with the loop, so the FeatureId values must be consecutive and in
    // group order.
    for (const Shared::Consumable booster : Shared::CurrencyGroup::InGameBoosters)
        if (std::ranges::count(id, static_cast<Shared::FeatureId>(feature++)))
        {
            _tutorialFunnelManager->ConsumableTutorialFunnel(booster, 0);
            co_return;
        }
    Hide();
}

} // namespace Vorsk::Game

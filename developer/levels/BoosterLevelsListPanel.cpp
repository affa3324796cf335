/*
 * Flips the marks that show which boosters a tested level begins with; a booster's view is found
 * by the booster's place in PreGameBoosters.
 */
#include "developer/levels/BoosterLevelsListPanel.h"

#include <algorithm>
#include <cstddef>

namespace Vorsk::Developer
{

void PreGameBoosterItemTestingView::ToggleBooster()
{
    _isActive = !_isActive;
    Show();
}

void PreGameBoosterItemTestingView::Show()
{
    selectedBoosterAmount->SetActive(_isActive);
    selectedBg->SetActive(_isActive);
    unselectedBg->SetActive(!_isActive);
}

PreGameBoosterItemTestingView* BoosterLevelsListPanel::FetchBooster(Shared::Consumable booster) const
{
    using Shared::CurrencyGroup::PreGameBoosters;
    // What isn't in the list gives the index size() and so null. For the rest boosterViews needs
    // an entry at the same index, or at() throws.
    const auto found = std::ranges::find(PreGameBoosters, booster);
    const auto index = static_cast<std::size_t>(found - PreGameBoosters.begin());
    return index < PreGameBoosters.size() ? boosterViews.at(index).Get() : nullptr;
}

void BoosterLevelsListPanel::ToggleBooster(Shared::Consumable booster)
{
    if (PreGameBoosterItemTestingView* view = FetchBooster(booster))
        view->ToggleBooster();
}

} // namespace Vorsk::Developer

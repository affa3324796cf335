#include "events/nurture/FullYardPanelView.h"

#include "people/SaveLureManager.h"

#include <algorithm>
#include <cstddef>
#include <string>

namespace Vorsk::Shared
{

void FullYardPanelView::OnCreate()
{
    if (rewardLadderView)
        _shown = rewardLadderView->OnShow.Connect([this] { UpdateBar(); });
    UpdateBar();
}

void FullYardPanelView::UpdateBar()
{
    const std::vector<CollectedPet> guests = _yard->CollectedPets().AllPets();
    const auto finished = std::ranges::count_if(guests, &CollectedPet::FinishedEating);
    const std::size_t taken =
        std::min(static_cast<std::size_t>(finished) + (_yard->IsPlayerPetLured() ? 0 : 1), barSteps.size());
    for (std::size_t step = 0; step < barSteps.size(); ++step)
        barSteps[step]->SetActive(step < taken);
    stepsText->Content = std::to_string(taken) + "/" + std::to_string(barSteps.size());
}

} // namespace Vorsk::Shared

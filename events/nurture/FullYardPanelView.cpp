/*
 * Shows the pets that stand in the yard, one for each taken place, and counts them. UpdateBar
 * rebuilds everything from the yard's state, at creation and again when the ladder around it is
 * shown. Guests' pets come in through profile callbacks, possibly after the count is written.
 */
#include "events/nurture/FullYardPanelView.h"

#include "engine/stage/Rect.h"
#include "people/SaveLureManager.h"
#include "people/pets/PetFactory.h"

#include <optional>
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
    for (const auto& place : barSteps)
        place->DestroyChildren();
    std::size_t taken = 0;
    if (!_yard->IsPlayerPetLured())
        ShowPet(taken++, _profiles->PlayerUserProfile());
    // Drops the callbacks of the last round before places are given out anew, as each holds a
    // fixed step.
    _guests.clear();
    for (const CollectedPet& guest : _yard->CollectedPets().AllPets())
        if (guest.FinishedEating() && taken < barSteps.size())
            _guests.push_back(_profiles->FindUserProfile(guest.UserId)
                                  ->Then(
                                      [this, step = taken++](const std::int64_t&,
                                                             const std::optional<Online::UserProfile>& owner)
                                      {
                                          if (owner)
                                              ShowPet(step, *owner);
                                      }));
    // Counts places given out, not pets drawn, so a guest without a loaded profile still takes
    // one.
    for (std::size_t step = 0; step < barSteps.size(); ++step)
        barSteps[step]->SetActive(step < taken);
    stepsText->Content = std::to_string(taken) + "/" + std::to_string(barSteps.size());
}

void FullYardPanelView::ShowPet(std::size_t step, const Online::UserProfile& owner)
{
    Engine::Object& place = *barSteps[step];
    // A profile callback can fill the same step again; the old pet must go first.
    place.DestroyChildren();
    if (Engine::Object* pet = owner.pet ? _pets->GetUIPet(*owner.pet, place) : nullptr)
        pet->Get<Engine::Rect>().Stretch();
}

} // namespace Vorsk::Shared

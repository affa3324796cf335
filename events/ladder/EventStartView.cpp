/*
 * Fills the popup from the event's state and the player's profile, then shows it until it is
 * hidden, which the button does too.
 */
#include "events/ladder/EventStartView.h"

#include "engine/stage/Rect.h"
#include "events/WorldEventManager.h"
#include "people/pets/PetFactory.h"
#include "ui/screen/ExtensionMethods.h"

#include <string>

namespace Vorsk::Shared
{

void EventStartView::OnCreate()
{
    _clicked = button->AddListener([this] { Hide(); });
}

Engine::Task<> EventStartView::Show(const Online::UserProfile& self)
{
    // Show needs an event that has a state; there is no fallback.
    const WorldEventState state = _events->GetWorldEventState(id).value();
    eventBarView->SetBarData(_events->GetWorldEvent(id).value(), state, false, false);
    // Replaces the countdown in the bar, which SetBarData was told to leave out; countdownText
    // shows the time instead.
    eventBarView->SetBarText(WithThousandsApart(state.NumCollected()) + "/" +
                             WithThousandsApart(state.CurrentTarget()));
    countdownText->SetExpireDateTime(state.EndForPlayer());
    petPlaceHolder->DestroyChildren();
    if (Engine::Object* pet = self.pet ? _pets->GetUIPet(*self.pet, *petPlaceHolder) : nullptr)
        pet->Get<Engine::Rect>().Stretch();
    return popup->ShowUntilHiddenAsync();
}

} // namespace Vorsk::Shared

/*
 * Plays the loss and the return of the player's pet, and keeps the sign that names who has it. A
 * catch reported by SaveLure runs LureAsync, and ComeHomeAsync undoes what that leaves in the
 * yard. The sign can also be asked for by user id alone; that lookup has a task scope of its own,
 * so hiding the sign doesn't cut off a running animation.
 */
#include "world/yard/LuredPet.h"

#include "core/audio/AudioService.h"
#include "engine/stage/Stage.h"
#include "events/EndOfContentManager.h"
#include "events/PetWhereabouts.h"
#include "events/WorldEventManager.h"
#include "levels/FeatureUnlockManager.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"
#include "people/pets/PetSequencer.h"
#include "people/social/GroltToasterView.h"
#include "ui/screen/FastForward.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/yard/HomeSequenceHandler.h"
#include "world/yard/HomeView.h"
#include "world/yard/RescueLesson.h"

#include <chrono>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::Online::PetType;
using Shared::Online::UserProfile;

void LuredPet::Start()
{
    _caught = _with.SaveLure.OnPlayerPetCaught.Connect([this](const UserProfile& by)
                                                       { return HandlePlayerPetLured(by); });
}

bool LuredPet::IsInShow() const
{
    return _with.Events.IsParticipating(Shared::Online::EventId::EndOfContent);
}

PetType LuredPet::TypeOfPet() const
{
    return Shared::PetTypeOf(_with.Profiles.PlayerUserProfile());
}

void LuredPet::ToggleUI(bool toggle)
{
    if (!toggle)
        return HideGrolter();
    if (!_with.Whereabouts.IsAway())
        return;
    _with.Yard.ShowPlayerPet(false);
    // The show and the ordinary lures each keep their own id of who has the pet, so the source
    // depends on where the player is.
    ShowGrolter(IsInShow() ? _with.EndOfContent.GetPlayerPetLuredId() : _with.SaveLure.GetPlayerPetLuredId(),
                false);
}

void LuredPet::ShowGrolter(std::int64_t userId, bool animate)
{
    // Ends an earlier lookup, or its late answer could put a former user on the sign.
    _grolter.End();
    _grolter.Start(ShowGrolterAsync(userId, animate));
}

// Also one whom the server has yet to tell of: the pet may be home by then.
void LuredPet::HideGrolter()
{
    _grolter.End();
    _with.Grolter.Hide();
}

Engine::Task<> LuredPet::ShowGrolterAsync(std::int64_t userId, bool animate)
{
    // Tries again after 1, 2, 4, 8 seconds and so on, without a limit. It stops when the profile
    // is found or the _grolter scope is ended.
    for (auto wait = 1s;; wait *= 2)
    {
        if (const auto by = co_await _with.Profiles.FindUserProfile(userId)->Result())
        {
            _with.Grolter.Setup(*by);
            co_return co_await _with.Grolter.Show(animate);
        }
        co_await _with.Stage.Clock.DelayAsync(wait); // home may open before the first connection
    }
}

Engine::Task<> LuredPet::LureAsync(UserProfile by)
{
    // Both are held until the coroutine ends, so the input stays locked and fast forward allowed
    // through the animation and the sign.
    const Shared::DeferredAction lock = _with.Input.DisableInput(Shared::StateLock::Home);
    const Shared::DeferredAction hurry = _with.FastForward.Allow();
    // Without a pet in the yard neither animation plays, but the sign still appears and the event
    // is still raised.
    if (Engine::Object* pet = _with.Yard.GetPlayerPetView(); pet && IsInShow())
    {
        co_await _with.Yard.PetEndOfContentLureAnimation(*pet, by.id);
        co_await _with.Stage.Clock.DelayAsync(200ms);
    }
    else if (pet)
        co_await _with.Sequences.PlayerPetLured(TypeOfPet());
    _with.Yard.ShowPlayerPet(false);
    _with.Grolter.Setup(by);
    _with.Audio.PlayEvent(Audio::AudioEvents::NotificationWhoosh);
    co_await _with.Grolter.Show(true);
    // Raised when the sign has been shown, so listeners don't run into the animation.
    OnPlayerPetLured.Raise();
    if (_with.Features.UnlocksAtCurrentLevel(Shared::FeatureId::FirstRescue))
        _with.Lesson.Teach();
}

Engine::Task<> LuredPet::ComeHomeAsync()
{
    Engine::Object* pet = _with.Yard.GetPlayerPetView();
    if (!pet)
        co_return;
    HideGrolter();
    // The lure left the pet hidden, so it is made active before its sequence plays.
    pet->SetActive(true);
    _with.Audio.PlayEvent(Audio::AudioEvents::PetArriveMeta);
    co_await pet->Get<Shared::PetSequencer>().PlaySavedSequence(TypeOfPet());
}

} // namespace Vorsk::World

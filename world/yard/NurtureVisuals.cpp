/*
 * Drives the feeding of guests in the yard: the bowl, the guest beside it, the runs in and out,
 * and the lessons. Much of it passes straight on to the bowl or the yard; the harder part is
 * SetNurtureBowlPet, which has to cope with an owner whose profile isn't known yet. It keeps one
 * pending connection and one pending answer, and a new call replaces them.
 */
#include "world/yard/NurtureVisuals.h"

#include "analytics/TutorialFunnelManager.h"
#include "core/storage/Backend.h"
#include "engine/stage/Stage.h"
#include "events/ladder/EventPopups.h"
#include "events/ladder/EventTutorialView.h"
#include "events/nurture/NurtureBowlView.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/yard/HomeView.h"
#include "world/yard/YardPets.h"

namespace Vorsk::World
{

using Shared::FeatureId;
using Shared::StateLock;
using Shared::Online::UserProfile;

NurtureVisuals::NurtureVisuals(const Parties& parties)
    : _with(parties)
    , _playerChanged(parties.Profiles.OnPlayerChanged.Connect([this](const UserProfile& player)
                                                              { _with.Bowl.Dress(player); }))
{
    _with.Bowl.SetupBowlVisuals(Shared::PetTypeOf(_with.Profiles.PlayerUserProfile())); // until a guest comes
}

void NurtureVisuals::SetNurtureMode()
{
    _with.Yard.SetNurtureMode();
}

void NurtureVisuals::SetNurtureBowlPet(std::int64_t userId, int previousFoodAmount, int foodAmount)
{
    const auto owner = _with.Profiles.FindUserProfile(userId);
    const bool isKnown = owner->CurrentValue().has_value();
    // Drops the wait for a connection left by an earlier call, which would otherwise bring back
    // the former owner later.
    _connected = {};
    if (!isKnown && !_with.Connection.IsConnected())
    {
        // The retry passes the new amount twice: a change from 3 to 5 comes back as 5 and 5, so no
        // increase is left to show by then.
        _connected = _with.Connection.OnConnected.Connect(
            [this, userId, foodAmount] { SetNurtureBowlPet(userId, foodAmount, foodAmount); });
        return;
    }
    if (isKnown)
        _with.Bowl.SetupNurture(*owner->CurrentValue(), previousFoodAmount, foodAmount);
    // The server may tell who it is, or how it looks now.
    _ownerKnown = owner->Then(
        [this, isKnown, foodAmount](std::int64_t, const std::optional<UserProfile>& known)
        {
            if (!known)
                return;
            // The bowl was already set up with its amounts above, so a later answer changes the
            // looks alone and leaves the food as it is.
            if (isKnown)
                return _with.Bowl.Dress(*known);
            // An answer that comes late doesn't start a feeding at an empty bowl or at one that
            // has been hidden meanwhile.
            if (foodAmount == 0 || !_with.Bowl.Owner().IsActive())
                return;
            _with.Bowl.SetupNurture(*known, foodAmount, foodAmount);
            _tasks.Start(_with.Bowl.PlayNurture(nullptr));
        });
}

Engine::Task<> NurtureVisuals::RunBowlIntro(Shared::Online::PetType petType)
{
    _with.Bowl.SetupBowlVisuals(petType);
    return _with.Bowl.TriggerBowIntro();
}

Engine::Task<> NurtureVisuals::PlayNurture(Engine::Completion<>* skip)
{
    return _with.Bowl.PlayNurture(skip);
}

Engine::Task<> NurtureVisuals::StopAsync()
{
    co_await _with.Stage.Clock.WaitUntilAsync([this] { return _with.Bowl.IsZeroState(); });
    Engine::Object& guest = _with.Bowl.Guest().Owner();
    // Running off moves the guest object itself, which the bowl uses again. Its place is put back
    // after HideGuest, so that the jump isn't seen.
    const Engine::Vec3f place = guest.LocalPosition;
    co_await _with.Yard.RunOff(guest, 0.8f);
    _with.Bowl.HideGuest();
    guest.LocalPosition = place;
}

Engine::Task<> NurtureVisuals::RunInAsync(std::int64_t finishedPetUserId)
{
    // Takes the profile at hand and doesn't wait for the server; without one the pet simply
    // doesn't run in.
    const auto owner = _with.Profiles.FindUserProfile(finishedPetUserId)->CurrentValue();
    if (!owner)
        co_return;
    const HomeView::PetRunIn runIn = _with.Yard.SetUpPetRunIn(*owner);
    if (!runIn.Pet)
        co_return;
    // The goal is the x of the pet's parent, and the pet rests once it has arrived there.
    co_await _with.Yard.RunTo(*runIn.Pet, runIn.Pet->Parent()->WorldPosition().x, 1);
    _with.Yard.Rest(*runIn.Pet);
}

void NurtureVisuals::HideNurtureBowl()
{
    _with.Bowl.Hide();
}

void NurtureVisuals::SetHomePetToNurtureStartPoint()
{
    _with.Yard.SetPetPositionToNurtureStartPoint();
}

Engine::Vec3f NurtureVisuals::GuestPosition() const
{
    return _with.Pets.PlaceOnInterface(_with.Bowl.Guest().Owner());
}

Engine::Task<> NurtureVisuals::GatheredHeartAnimation()
{
    return _with.Effects.GatheredLifeSequence(GuestPosition());
}

Engine::Task<> NurtureVisuals::TeachAsync()
{
    // Reported before the lesson is asked for, so the step counts even when no view comes back.
    _with.Funnel.TutorialFunnel(Shared::TutorialFunnelSteps::SaveEventInfoTutorial);
    if (auto* lesson = co_await _with.EventPopups.QueryTutorialView(FeatureId::NurtureEvent))
        co_await lesson->Show(false, StateLock::Tutorial);
}

Engine::Task<> NurtureVisuals::ExplainFirstFeedingAsync()
{
    if (auto* lesson = co_await _with.EventPopups.QueryTutorialView(FeatureId::FirstFeeding))
        co_await lesson->Show(false, StateLock::WorldEntry);
}

} // namespace Vorsk::World

/*
 * Ties the pets in the yard to their owners' profiles and to the player's taps. Start wires the
 * events; after that a tap on a guest shows the tag, while a tap on the tag, the toaster or the
 * player's own pet raises OnProfileClicked. A pet to be shown waits in _expected until its owner's
 * profile is there, which may first take a connection. Cheers and positions on the interface both
 * go through Find, which knows the player's pet as well as the visitors.
 */
#include "world/yard/YardPets.h"

#include "core/Debug.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "core/storage/Backend.h"
#include "engine/stage/BoxCollider.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"
#include "events/WorldEventManager.h"
#include "events/nurture/NurtureBowlView.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/pets/PetSequencer.h"
#include "people/pets/PetView.h"
#include "people/social/GroltToasterView.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/WorldUIController.h"
#include "world/yard/HomeSequenceHandler.h"
#include "world/yard/HomeView.h"
#include "world/yard/InspectPetView.h"

#include <chrono>
#include <string>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::PedestalColor;
using Shared::Online::PetType;
using Shared::Online::UserProfile;

void YardPets::Start()
{
    // The callbacks below capture `this`, so their connections are kept with the object.
    const auto follow = [this](Engine::Connection connection)
    { _connections.push_back(std::move(connection)); };
    follow(_with.Yard.OnPetClicked.Connect([this](std::int64_t userId) { HandlePetClicked(userId); }));
    follow(_with.Bowl.OnPetClicked.Connect([this](std::int64_t userId, Shared::PetView& pet)
                                           { HandleNurturePetClicked(userId, pet); }));
    follow(_with.Yard.OnPlayerPetClicked.Connect([this] { HandlePlayerPetClicked(); }));
    follow(_with.Yard.OnPetLeaves.Connect(
        [this](std::int64_t userId)
        {
            // Otherwise a wait for the connection, or a profile that comes late, could set up a
            // pet that has left.
            _expected.erase(userId);
            if (_with.Tag.CurrentUserId() == userId)
                _with.Tag.Hide();
        }));
    follow(_with.Grolter.OnProfileClicked.Connect([this](const UserProfile& by)
                                                  { OnProfileClicked.Raise(by); }));
    _with.Tag.Clicked = [this](std::int64_t userId)
    {
        if (const auto owner = _with.Profiles.FindUserProfile(userId)->CurrentValue())
            OnProfileClicked.Raise(*owner);
    };
}

bool YardPets::IsHome() const
{
    return _with.Navigation.CurrentScreenId() == MetaScreenId::Home;
}

PetType YardPets::OwnPetType() const
{
    return Shared::PetTypeOf(_with.Profiles.PlayerUserProfile());
}

void YardPets::ToggleUI(bool toggle)
{
    // During the end of content event the bowl stays away even when the interface returns.
    if (!toggle || _with.Events.IsParticipating(Shared::Online::EventId::EndOfContent))
    {
        // Added to the old value, so that hiding twice doesn't forget the bowl: the second time it
        // is no longer active, yet the flag stays true. The exchange below then brings it back
        // just once.
        _hidesBowl |= _with.Bowl.Owner().IsActiveSelf();
        _with.Bowl.Hide();
    }
    else if (std::exchange(_hidesBowl, false))
        _tasks.Start(_with.Bowl.PlayNurture(nullptr));
}

// Home may have opened before the connection.
Engine::Task<> YardPets::SetUpWithConnectionAsync(std::int64_t userId)
{
    co_await _with.Connection.OnConnected;
    // OnPetLeaves may have taken the guest off the list during the wait.
    if (_expected.contains(userId))
        SetupViewForCollectedPet(userId);
}

void YardPets::SetupViewForCollectedPet(std::int64_t userId)
{
    _expected.insert(userId);
    const auto search = _with.Profiles.FindUserProfile(userId);
    // With neither a profile nor a connection there is nothing to go by yet.
    // SetUpWithConnectionAsync calls this method again once connected.
    if (!search->CurrentValue() && !_with.Connection.IsConnected())
        return _tasks.Start(SetUpWithConnectionAsync(userId));
    // It may have left by the time that the server tells how it looks now.
    _connections.push_back(search->Then(
        [this](const std::int64_t& id, const std::optional<UserProfile>& owner)
        {
            // The first profile takes the id out of _expected and sets the pet up. Later ones
            // count only while the pet is in the yard, where they refresh its look.
            if (!owner)
                Debug::LogError("Fetched profile for user " + std::to_string(id) + " was null");
            else if (_expected.erase(id) != 0 || _with.Yard.GetPetView(id))
                _with.Yard.SetUpCollectedPet(*owner);
        }));
}

Engine::Task<> YardPets::NonPlayerPetArrivedAnimation(UserProfile owner)
{
    return _with.Yard.NonPlayerPetArriveAnimation(std::move(owner));
}

Engine::Task<> YardPets::NonPlayerPetLeave(std::int64_t userId)
{
    return _with.Yard.NonPlayerPetLeaveAnimation(userId, PetType::NotChosen, true);
}

Engine::Task<> YardPets::ShowRevenge(std::int64_t userId)
{
    const auto loser = _with.Profiles.FindUserProfile(userId)->CurrentValue();
    // Without a profile at hand an empty one stands in, so that the view is played all the same.
    return _with.Views.QuerySwipeView(SwipeType::Revenged).PlayRevenged(loser.value_or(UserProfile{}));
}

Engine::Task<> YardPets::ShowPetPlatforms(bool animate)
{
    return _with.Sequences.ShowPlatforms(true, animate);
}

// May be null, as for a visitor who has left, so both callers test it.
Engine::Object* YardPets::Find(std::int64_t userId) const
{
    return userId == _with.Profiles.LocalUserId() ? _with.Yard.GetPlayerPetView()
                                                  : _with.Yard.GetPetView(userId);
}

void YardPets::PlayPetHappyAnimation(std::int64_t userId, std::function<void(std::int64_t)> callback)
{
    // Without a pet the callback is dropped, not called, so nothing may depend on it coming.
    if (Engine::Object* pet = Find(userId))
        _tasks.Start(CheerAsync(*pet,
                                [callback = std::move(callback), userId]
                                {
                                    if (callback)
                                        callback(userId);
                                }));
}

// The callback comes 0.8 s into the cheer, and the whole takes 2.3 s.
Engine::Task<> YardPets::CheerAsync(Engine::Ref<Engine::Object> pet, std::function<void()> midway)
{
    auto& animator = pet->Get<Shared::PetAnimator>();
    pet->Get<Shared::PetSequencer>().StopDirector();
    animator.SetTrigger(Shared::PetAnimationTrigger::Cheer);
    // Has to come after the trigger, because the last step compares against it to see whether the
    // figure is still cheering.
    const auto cheer = animator.Figure->Current();
    co_await _with.Stage.Clock.DelayAsync(800ms);
    midway();
    co_await _with.Stage.Clock.DelayAsync(1500ms);
    if (animator.Figure->Current() == cheer) // it may be on its way by now
        animator.TriggerRandomMetaIdle();
}

Engine::Task<> YardPets::CheerAllAsync(std::int64_t ignorePetId)
{
    // `auto` makes a copy, as the loop waits between pets and the collection may change under it.
    // PlayPetHappyAnimation looks each id up again and so passes over who has left. With three
    // visitors and nobody ignored, cheers start at 0, 100 and 200 ms, and the player's pet follows
    // at 300 ms.
    const auto visitors = _with.Yard.CollectedPetsByUserId(); // some may leave meanwhile
    for (const auto& [userId, pet] : visitors)
        if (userId != ignorePetId)
        {
            PlayPetHappyAnimation(userId, {});
            co_await _with.Stage.Clock.DelayAsync(100ms);
        }
    const std::int64_t player = _with.Profiles.LocalUserId();
    if (player != ignorePetId && !_with.Sequences.IsLuringPlayerPet())
        PlayPetHappyAnimation(player, {});
}

Engine::Vec3f YardPets::PlaceOnInterface(const Engine::Object& pet) const
{
    const auto& body = pet.GetInTree<Engine::BoxCollider>();
    // Aims at the middle of the collider instead of the pet's origin. The point goes from the
    // collider's own space to the world, then through the camera to the screen, and last to the
    // canvas.
    const Engine::Vec3f middle = body.Owner().World().Point({body.Center.x, body.Center.y, 0});
    const Engine::Vec2f place = Engine::Canvas::FromScreen(_with.Stage.Screen, _with.Camera.ToScreen(middle));
    return {place.x, place.y, 0};
}

std::optional<Engine::Vec3f> YardPets::TryGetViewPositionFromId(std::int64_t userId) const
{
    const Engine::Object* pet = Find(userId);
    return pet ? std::optional(PlaceOnInterface(*pet)) : std::nullopt;
}

void YardPets::HandlePetClicked(std::int64_t userId)
{
    // Comes before the checks, so the tap is felt even when no tag opens.
    _with.Haptics.LightHaptic();
    Engine::Object* pet = _with.Yard.GetPetView(userId);
    const auto owner = _with.Profiles.FindUserProfile(userId)->CurrentValue();
    // The lines below rely on this check when they use the pet and owner->pet. An owner whose
    // profile isn't at hand is passed on as null.
    if (!IsHome() || !pet || !Shared::HasValidPet(owner ? &*owner : nullptr))
        return;
    // Teams go by the player's own type: a dog gets blue if the player has a dog, and red if he
    // has a cat.
    const bool isYourTeam = owner->pet->type == OwnPetType();
    _tasks.Start(_with.Tag.ShowAsync(PlaceOnInterface(*pet), pet->Get<Shared::PetView>(),
                                     isYourTeam ? PedestalColor::Blue : PedestalColor::Red, *owner,
                                     isYourTeam));
}

// The pet comes with the event, so no lookup in the yard is needed, unlike in HandlePetClicked.
void YardPets::HandleNurturePetClicked(std::int64_t userId, Shared::PetView& pet)
{
    _with.Haptics.LightHaptic();
    const auto owner = _with.Profiles.FindUserProfile(userId)->CurrentValue();
    if (IsHome() && Shared::HasValidPet(owner ? &*owner : nullptr))
        _tasks.Start(_with.Tag.ShowAsyncNoPillow(PlaceOnInterface(pet.Owner()), pet, *owner,
                                                 owner->pet->type == OwnPetType()));
}

void YardPets::HandlePlayerPetClicked()
{
    _with.Haptics.LightHaptic();
    if (!IsHome())
        return;
    // Types other than Cat, NotChosen included, get the dog's sound.
    _with.Audio.PlayEvent(OwnPetType() == PetType::Cat ? Audio::AudioEvents::PetSelectedHomeCat
                                                       : Audio::AudioEvents::PetSelectedHomeDog);
    _with.Yard.GetPlayerPetView()->Get<Shared::PetAnimator>().BeGladOnce();
    OnProfileClicked.Raise(_with.Profiles.PlayerUserProfile());
}

} // namespace Vorsk::World

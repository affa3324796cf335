#include "world/yard/YardPets.h"

#include "analytics/TutorialFunnelManager.h"
#include "core/Debug.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/stage/BoxCollider.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"
#include "events/EndOfContentManager.h"
#include "events/WorldEventManager.h"
#include "events/nurture/NurtureBowlView.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/start/PlayButtonView.h"
#include "online/IInboxManager.h"
#include "online/InboxRecords.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"
#include "people/pets/PetSequencer.h"
#include "people/pets/PetView.h"
#include "people/social/GroltToasterView.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/screen/WorldInputToggler.h"
#include "ui/tutorial/TutorialPanelView.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaTextTutorialPop.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/WorldUIController.h"
#include "world/yard/HomeSequenceHandler.h"
#include "world/yard/HomeView.h"
#include "world/yard/InspectPetView.h"

#include <chrono>
#include <memory>
#include <string>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::FeatureId;
using Shared::PedestalColor;
using Shared::Online::PetType;
using Shared::Online::UserProfile;

void YardPets::Start()
{
    const auto follow = [this](Engine::Connection connection)
    { _connections.push_back(std::move(connection)); };
    follow(_with.SaveLure.OnPlayerPetCaught.Connect([this](const UserProfile& by)
                                                    { return HandlePlayerPetLured(by); }));
    follow(_with.Yard.OnPetClicked.Connect([this](std::int64_t userId) { HandlePetClicked(userId); }));
    follow(_with.Bowl.OnPetClicked.Connect([this](std::int64_t userId, Shared::PetView& pet)
                                           { HandleNurturePetClicked(userId, pet); }));
    follow(_with.Yard.OnPlayerPetClicked.Connect([this] { HandlePlayerPetClicked(); }));
    follow(_with.Grolter.OnProfileClicked.Connect([this](const UserProfile& by)
                                                  { OnProfileClicked.Raise(by); }));
    _with.Tag.Clicked = [this](std::int64_t userId)
    {
        if (const auto owner = _with.Profiles.FindUserProfile(userId)->CurrentValue())
            OnProfileClicked.Raise(*owner);
    };
}

bool YardPets::IsInShow() const
{
    return _with.Events.IsParticipating(Shared::Online::EventId::EndOfContent);
}

bool YardPets::IsHome() const
{
    return _with.Navigation.CurrentScreenId() == MetaScreenId::Home;
}

PetType YardPets::OwnPetType() const
{
    const auto& pet = _with.Profiles.PlayerUserProfile().pet;
    return pet ? pet->type : PetType::NotChosen;
}

void YardPets::ToggleUI(bool toggle)
{
    const bool isInShow = IsInShow();
    if (!toggle)
        HideGrolter();
    if (!toggle || isInShow)
    {
        _hidesBowl |= _with.Bowl.Owner().IsActiveSelf();
        _with.Bowl.Hide();
    }
    else if (std::exchange(_hidesBowl, false))
        _tasks.Start(_with.Bowl.PlayNurture(nullptr));
    const bool isAway = isInShow ? _with.EndOfContent.IsPlayerPetLured()
                                 : _with.SaveLure.IsPlayerPetLured() && !_with.SaveLure.IsPlayerPetEating();
    if (!toggle || !isAway)
        return;
    _with.Yard.ShowPlayerPet(false);
    ShowGrolter(isInShow ? _with.EndOfContent.GetPlayerPetLuredId() : _with.SaveLure.GetPlayerPetLuredId(),
                false);
}

void YardPets::HideGrolter()
{
    _with.Grolter.Hide();
}

Engine::Task<> YardPets::ShowGrolterAsync(std::int64_t userId, bool animate)
{
    const auto by = co_await _with.Profiles.FindUserProfile(userId)->Result();
    if (!by)
        co_return;
    _with.Grolter.Setup(*by);
    co_await _with.Grolter.Show(animate);
}

Engine::Task<> YardPets::LureAsync(UserProfile by)
{
    const Shared::DeferredAction lock = _with.Input.DisableInput(Shared::StateLock::Home);
    if (Engine::Object* pet = _with.Yard.GetPlayerPetView(); pet && IsInShow())
    {
        co_await _with.Yard.PetEndOfContentLureAnimation(*pet, by.id);
        co_await _with.Stage.Clock.DelayAsync(200ms);
    }
    else if (pet)
        co_await _with.Scenes.PlayerPetLured(OwnPetType());
    _with.Yard.ShowPlayerPet(false);
    _with.Grolter.Setup(by);
    _with.Audio.PlayEvent(Audio::AudioEvents::NotificationWhoosh);
    co_await _with.Grolter.Show(true);
    OnPlayerPetLured.Raise();
    if (_with.TopArea.GoldenHeartActive())
        _with.TopArea.ToggleGoldenHeart(false, true, false);
    if (_with.Features.UnlocksAtCurrentLevel(FeatureId::FirstRescue))
        TeachRescue();
}

// Only the way to get the pet back stays bright.
void YardPets::TeachRescue()
{
    _tasks.Start(_with.Dimmer.EnableDimmer(false));
    _with.Funnel.TutorialFunnel(Shared::TutorialFunnelSteps::FirstSaveTutorial);
    auto& panel = _with.Tutorial.ShowTextTutorial(MetaTutorialTextKey::EnemyTeamGroltPet);
    for (Engine::Object* lifted : {&_with.PlayButton.Owner(), &panel.Owner(), &_with.Grolter.Owner()})
        _with.Dimmer.AttachAsChild(*lifted);
    _with.Grolter.DisableInput = true;
    _setsOut = _with.PlayButton.AddListenerOnce(
        [this]
        {
            _with.Dimmer.ForceDetachAll(); // its buttons stay on the screen
            _tasks.Start(_with.Dimmer.DisableDimmer(true));
            _with.Tutorial.CloseTutorialTextPop();
            _with.Grolter.DisableInput = false;
        });
}

Engine::Task<> YardPets::UpdateSaveLureAsync()
{
    const UserProfile& player = _with.Profiles.PlayerUserProfile();
    if (!_with.SaveLure.IsPlayerPetLured() && _with.Features.UnlocksAtCurrentLevel(FeatureId::FirstRescue))
    {
        if (!Shared::HasValidPet(&player))
            co_return;
        co_await _with.SaveLure.TriggerPlayerPetCaught(
            _with.Profiles.GetPlayerNemesisProfile(player.pet->type));
    }
    if (!_with.SaveLure.IsPlayerPetLureAvailable())
        co_return;
    for (const auto& [id, lure] : _with.Inbox.Messages<Shared::Online::PetLuredMessage>())
    {
        const bool isNews = !_with.Inbox.HasSeenMessage(id);
        if (isNews) // the server may not hear that it is to be deleted
            _with.Inbox.MarkMessageAsSeen(id);
        _tasks.Start(_with.Inbox.DeleteMessage(id));
        if (!isNews)
            continue;
        const auto by = co_await _with.Profiles.FindUserProfile(lure.byUserId)->Result();
        if (by && !_with.Progression.EndOfContent())
            co_await _with.SaveLure.TriggerPlayerPetCaught(*by);
        co_return; // others wait for the next visit
    }
}

Engine::Task<> YardPets::ComeHomeAsync()
{
    Engine::Object* pet = _with.Yard.GetPlayerPetView();
    if (!pet)
        co_return;
    HideGrolter();
    pet->SetActive(true);
    _with.Audio.PlayEvent(Audio::AudioEvents::PetArriveMeta);
    co_await pet->Get<Shared::PetSequencer>().PlaySavedSequence(OwnPetType());
}

void YardPets::SetupViewForCollectedPet(std::int64_t userId)
{
    // It may have left by the time that the server tells how it looks now.
    const auto isPlaced = std::make_shared<bool>(false);
    _connections.push_back(_with.Profiles.FindUserProfile(userId)->Then(
        [this, isPlaced](const std::int64_t& id, const std::optional<UserProfile>& owner)
        {
            if (!owner)
                Debug::LogError("Fetched profile for user " + std::to_string(id) + " was null");
            else if (!std::exchange(*isPlaced, true) || _with.Yard.GetPetView(id))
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
    return _with.Screens.QuerySwipeView(SwipeType::Revenged).PlayRevenged(loser.value_or(UserProfile{}));
}

Engine::Task<> YardPets::ShowPetPlatforms(bool animate)
{
    return _with.Scenes.ShowPlatforms(true, animate);
}

Engine::Object* YardPets::Find(std::int64_t userId) const
{
    return userId == _with.Profiles.LocalUserId() ? _with.Yard.GetPlayerPetView()
                                                  : _with.Yard.GetPetView(userId);
}

void YardPets::PlayPetHappyAnimation(std::int64_t userId, std::function<void(std::int64_t)> callback)
{
    if (Engine::Object* pet = Find(userId))
        _tasks.Start(CheerAsync(*pet,
                                [callback = std::move(callback), userId]
                                {
                                    if (callback)
                                        callback(userId);
                                }));
}

Engine::Task<> YardPets::CheerAsync(Engine::Ref<Engine::Object> pet, std::function<void()> midway)
{
    pet->Get<Shared::PetSequencer>().StopDirector();
    pet->Get<Shared::PetAnimator>().SetTrigger(Shared::PetAnimationTrigger::Cheer);
    co_await _with.Stage.Clock.DelayAsync(800ms);
    midway();
    co_await _with.Stage.Clock.DelayAsync(1500ms);
    pet->Get<Shared::PetAnimator>().TriggerRandomMetaIdle();
}

Engine::Task<> YardPets::CheerAllAsync(std::int64_t ignorePetId)
{
    const auto nothing = [] {};
    const auto visitors = _with.Yard.CollectedPetsByUserId(); // some may leave meanwhile
    for (const auto& [userId, pet] : visitors)
        if (userId != ignorePetId)
        {
            _tasks.Start(CheerAsync(pet, nothing));
            co_await _with.Stage.Clock.DelayAsync(100ms);
        }
    Engine::Object* own = _with.Yard.GetPlayerPetView();
    if (own && ignorePetId != _with.Profiles.LocalUserId())
        _tasks.Start(CheerAsync(*own, nothing));
}

Engine::Vec3f YardPets::PlaceOnInterface(const Engine::Object& pet) const
{
    const auto& body = pet.GetInTree<Engine::BoxCollider>();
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
    _with.Haptics.LightHaptic();
    Engine::Object* pet = _with.Yard.GetPetView(userId);
    const auto owner = _with.Profiles.FindUserProfile(userId)->CurrentValue();
    if (!IsHome() || !pet || !Shared::HasValidPet(owner ? &*owner : nullptr))
        return;
    const bool isYourTeam = owner->pet->type == OwnPetType();
    _tasks.Start(_with.Tag.ShowAsync(PlaceOnInterface(*pet), pet->Get<Shared::PetView>(),
                                     isYourTeam ? PedestalColor::Blue : PedestalColor::Red, *owner,
                                     isYourTeam));
}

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
    _with.Audio.PlayEvent(OwnPetType() == PetType::Cat ? Audio::AudioEvents::PetSelectedHomeCat
                                                       : Audio::AudioEvents::PetSelectedHomeDog);
    _with.Yard.GetPlayerPetView()->Get<Shared::PetAnimator>().BeGladOnce();
    OnProfileClicked.Raise(_with.Profiles.PlayerUserProfile());
}

} // namespace Vorsk::World

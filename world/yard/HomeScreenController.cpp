#include "world/yard/HomeScreenController.h"

#include "core/storage/Storage.h"
#include "economy/ICurrencyInventory.h"
#include "engine/stage/Stage.h"
#include "events/EndOfContentManager.h"
#include "events/EventIdExtensions.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventBarView.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/start/PlayButtonView.h"
#include "levels/start/PlayPopupController.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"
#include "people/cards/AvatarContainerView.h"
#include "people/pets/PetAnimator.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/EndOfContentBarView.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/NavBarView.h"
#include "world/screens/WorldUIController.h"
#include "world/unlocks/ForeshadowBarView.h"
#include "world/unlocks/ForeshadowManager.h"
#include "world/yard/HomeScreenView.h"
#include "world/yard/HomeSequenceHandler.h"
#include "world/yard/HomeView.h"
#include "world/yard/IEventIcons.h"
#include "world/yard/WorldGeometryContainer.h"
#include "world/yard/YardPets.h"

#include <chrono>
#include <string>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::FeatureId;
using Shared::Online::EventId;
using Shared::Online::UserProfile;

namespace
{

Engine::Task<> TellEndAsync(Engine::Task<> work, std::shared_ptr<Engine::Completion<>> end)
{
    co_await work.WhenDone();
    end->Complete();
}

} // namespace

void HomeScreenController::Start()
{
    _with.Scenes.SetupCallbacks(
        {.ToggleUI = [this](bool toggle) { ToggleHomeUI(toggle, true, false); },
         .ToggleAvatarToaster = [this](const UserProfile& target, bool toggle)
         { _with.Home.ToggleAvatarToaster(target, _with.Profiles.PlayerUserProfile(), toggle); },
         .ToggleEndOfContentVisuals =
             [this]
         {
             BringPetHome();
             ToggleEndOfContentVisuals();
         },
         .ToggleHomeVisuals =
             [this]
         {
             BringPetHome();
             SetUpPlayButton();
             _with.Yard.ToggleEnvironment(HomeScreenEnvironmentTypes::Default);
             ToggleNormalUI();
         }});
    if (IsInShow())
        ToggleEndOfContentVisuals();
    else
        _with.Yard.ToggleEnvironment(HomeScreenEnvironmentTypes::Default);
    if (!_with.Features.HasUnlocked(FeatureId::ForeshadowLadder, false))
        _tasks.Start(_with.ForeshadowBar.Hide(false));
    ShowOwnPet();
    FollowLevel();
    _with.Pets.Start();

    const auto follow = [this](Engine::Connection connection)
    { _connections.push_back(std::move(connection)); };
    follow(_with.Player.OnDataUpdated.Connect([this](const UserProfile&)
                                              { _tasks.Start(FollowPlayerAsync()); }));
    follow(_with.Progression.OnLevelProgressionUpdated.Connect([this] { FollowLevel(); }));
    follow(_with.Pets.OnPlayerPetLured.Connect([this] { SetUpPlayButton(); }));
    follow(_with.Inventory.CurrencyChanged.Connect(
        [this](Shared::Consumable consumable, std::int32_t amount, std::int32_t)
        { CurrencyChanged(consumable, amount); }));
    follow(_with.Navigation.OnNavigationFinished.Connect(
        [this](MetaScreenId screen)
        {
            if (screen == MetaScreenId::Home)
                _tasks.Start(RefreshMultiplierAsync());
        }));
}

bool HomeScreenController::IsInShow() const
{
    return _with.Events.IsParticipating(EventId::EndOfContent);
}

void HomeScreenController::ShowOwnPet()
{
    const UserProfile& player = _with.Profiles.PlayerUserProfile();
    _hasPet = Shared::HasValidPet(&player);
    _with.Geometry.HousePlaceholder->SetActive(!_hasPet);
    if (_hasPet)
        _with.Yard.Init(*player.pet);
    else
        _with.Yard.MoveOut();
}

// Who signs in late has another pet, or none. The house of one that was just made is about to unpack itself.
Engine::Task<> HomeScreenController::FollowPlayerAsync()
{
    if (!_hasPet)
        co_await _with.Stage.Clock.DelayAsync(1s);
    if (!_isUnpacking)
        ShowOwnPet();
}

Engine::Task<> HomeScreenController::UnlockHomeAsync()
{
    const auto& pet = _with.Profiles.PlayerUserProfile().pet;
    if (!pet)
        co_return;
    _isUnpacking = true;
    const Engine::Ref<Engine::Object> yard = _with.Geometry.Owner();
    const Shared::DeferredAction moveIn(
        [this, yard]
        {
            _isUnpacking = false;
            if (yard) // the player may have left home
                ShowOwnPet();
        });
    const auto type = pet->type;
    Engine::Object& figure =
        *(type == Shared::Online::PetType::Cat ? _with.Geometry.Cat : _with.Geometry.Dog).Pet;
    HomeView::SetPetColorAndPattern(figure, pet->colorId, pet->patternId);
    co_await _with.Stage.Clock.DelayAsync(100ms);
    co_await _with.Scenes.PlayPetHouseUnlocked(*pet);
    figure.Get<Shared::PetAnimator>().TriggerRandomMetaIdle();
}

void HomeScreenController::FollowLevel()
{
    SetUpPlayButton();
    _levelTask.End();
    _levelTask.Start(FollowLevelAsync());
}

Engine::Task<> HomeScreenController::FollowLevelAsync()
{
    _level.reset();
    if (_with.Progression.HasNextLevel())
        _level = co_await _with.Levels.LoadFromProgressionAsync(_with.Progression.CalculateCurrentLevel());
    SetUpPlayButton();
}

void HomeScreenController::SetUpPlayButton()
{
    _with.Home.SetupMultiplier(_with.PlayPopup.CollectMultiplier(1));
    const bool waitsForPet = !_hasPet && _with.Features.HasUnlocked(FeatureId::Pet, false);
    if (!waitsForPet && _with.EndOfContent.IsInEndOfContent() && !_with.Progression.HasNextLevel())
        return _with.Home.SetupDifficulty(Switcher::LevelDifficulty::Normal, {}, true);
    _with.Home.PlayButton().mainText->String = {
        .Key = "PlayPopup_Level", .Arguments = {std::to_string(_with.Progression.CurrentLevel())}};
    if (!waitsForPet && _level && _level->Config)
        _with.Home.SetupDifficulty(_level->Config->GetDifficultyFromTags(), *_level->Config, IsInShow());
}

// A gold rush ends before the player's eyes.
void HomeScreenController::CurrencyChanged(Shared::Consumable consumable, std::int32_t amount)
{
    if (consumable == Shared::Consumable::SocialBooster2 && amount == 0 &&
        _with.Navigation.CurrentScreenId() == MetaScreenId::Home)
        _tasks.Start(_with.Home.DecreaseMultiplier(_with.PlayPopup.CollectMultiplier(1)));
}

Engine::Task<> HomeScreenController::RefreshMultiplierAsync()
{
    const int current = _with.PlayPopup.CollectMultiplier(1);
    const int shown = _with.Home.ShownMultiplier();
    if (shown > current)
        co_await _with.Home.DecreaseMultiplier(current);
    else if (shown < current)
    {
        co_await _with.Effects.MultiplierSequence(current);
        _with.Home.SetupMultiplier(current);
    }
}

void HomeScreenController::ToggleHomeUI(bool toggle, bool animate, bool contextCompletedLevel)
{
    const bool isInShow = IsInShow();
    const auto toggleView = [&](Shared::AnimatedView& view, bool isShown)
    { _tasks.Start(isShown ? view.Show(animate) : view.Hide(animate)); };
    if (toggle)
        _with.TopArea.Show(animate);
    else
        _with.TopArea.Hide(animate);
    toggleView(_with.NavBar, toggle);
    toggleView(_with.ForeshadowBar, toggle && !isInShow &&
                                        _with.Features.HasUnlocked(FeatureId::ForeshadowLadder, false) &&
                                        _with.Foreshadow.CalculateCurrentFeature(false));
    toggleView(_with.EndOfContentBar, toggle && isInShow);
    if (toggle && isInShow)
    {
        _with.Avatar.SetStyle(Shared::UIStyleSetup::Pet); // a new face has taken it off
        _with.EndOfContentBar.UpdateBar(contextCompletedLevel);
    }
    _with.Pets.ToggleUI(toggle);
    FollowUI(toggle ? _with.Home.Show(animate) : _with.Home.Hide(animate));
    if (toggle)
        _with.EventIcons.Show();
    else
        _with.EventIcons.Hide();
}

void HomeScreenController::FollowUI(Engine::Task<> change)
{
    _uiChange = std::make_shared<Engine::Completion<>>();
    _tasks.Start(TellEndAsync(std::move(change), _uiChange));
}

Engine::Task<> HomeScreenController::UIAnimatingTask() const
{
    if (const auto change = _uiChange)
        co_await *change;
}

void HomeScreenController::ToggleNormalUI()
{
    _with.NavBar.SetupNormalSkin();
    _with.Avatar.SetStyle(Shared::UIStyleSetup::Normal);
    _with.Settings.SetupNormalSkin();
}

void HomeScreenController::ToggleEndOfContentVisuals()
{
    FollowLevel();
    _with.Yard.ToggleEnvironment(HomeScreenEnvironmentTypes::EndOfContent);
    _with.NavBar.SetupEndOfContentSkin();
    _with.Settings.SetupEndOfContentSkin();
}

Engine::Task<> HomeScreenController::PlayEndOfContentTransition()
{
    co_await _with.Scenes.PlayEndOfContentTransition();
    co_await _with.Stage.Clock.DelayAsync(1s);
}

Engine::Task<> HomeScreenController::PlayFromEocToHomeTransition()
{
    co_await _with.Scenes.PlayFromEocToHomeTransition();
    co_await _with.Stage.Clock.DelayAsync(1s);
}

// Behind the curtain, whoever has it.
void HomeScreenController::BringPetHome()
{
    if (!_with.SaveLure.IsPlayerPetLured())
        return;
    if (const std::optional<UserProfile> target = _with.SaveLure.FindPetSaveTarget())
        _with.SaveLure.TrySavePet(*target, _with.PlayPopup.CollectMultiplier(1));
    _with.Yard.ShowPlayerPet(true);
}

Engine::Task<>
HomeScreenController::QuickGameWonSequence(std::vector<Shared::Reward> rewards,
                                           Engine::OrderedMap<EventId, std::int32_t> collectables,
                                           std::vector<Shared::ConsumableAmount> currencies)
{
    std::vector<WorldEffectSequencer::EventSummary> events;
    for (const auto& [id, amount] : collectables)
    {
        const auto event = _with.Events.GetWorldEvent(id);
        const auto state = _with.Events.GetWorldEventState(id);
        if (amount <= 0 || !event || !state)
            continue;
        Shared::BaseEventIconView* bar = id == EventId::EndOfContent
                                             ? _with.EventIcons.GetEventIconView(FeatureId::EndOfContent)
                                             : _with.Views.QueryEventView(id);
        events.push_back({*event, *state, dynamic_cast<Shared::EventBarView*>(bar), amount});
    }
    return _with.Effects.QuickGameWonSequence(std::move(rewards), std::move(events), std::move(currencies));
}

void HomeScreenController::TriggerForeshadowBarGlow(bool trigger)
{
    _with.ForeshadowBar.Glow(trigger);
}

void HomeScreenController::ShowEventIconOnFeatureUnlock(FeatureId id)
{
    EventId event = Shared::ToWorldEventId(id);
    Shared::EventBarView* bar = _with.Views.QueryEventView(event);
    switch (event)
    {
    case EventId::Nurture:
        if (IsInShow())
            return;
        break;
    case EventId::HatOfPossibility: // or the event that takes turns with it
        if (!IsRunning(event))
            event = EventId::BombBlast;
        if (!IsRunning(event))
            return;
        break;
    case EventId::AgilityRace:
    case EventId::EnduranceRace:
        if (!_with.Events.IsParticipating(event))
            return;
        break;
    default:
        return;
    }
    const auto known = _with.Events.GetWorldEvent(event);
    const auto state = _with.Events.GetWorldEventState(event);
    if (!bar || !known || !state)
        return;
    bar->SetBarData(*known, *state, true, false);
    if (event == EventId::Nurture)
        bar->SetExpiration(state->End());
    _tasks.Start(bar->Show(true));
}

bool HomeScreenController::IsRunning(EventId event) const
{
    const auto state = _with.Events.GetWorldEventState(event);
    return state && !state->Finished();
}

} // namespace Vorsk::World

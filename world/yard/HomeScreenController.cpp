/*
 * Decides which parts of the home interface are visible and which of two looks they wear, asking
 * IsInShow afresh where it matters. Start hands callbacks to the sequences, sets the first look
 * and subscribes to changes in player, progress and unlocks. ToggleHomeUI then switches the parts
 * together, starting their animations in _tasks without waiting; _uiChange lets UIAnimatingTask
 * wait for the home screen's own part.
 */
#include "world/yard/HomeScreenController.h"

#include "core/storage/Storage.h"
#include "engine/stage/Stage.h"
#include "events/WorldEventManager.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "people/IUserProfileManager.h"
#include "people/cards/AvatarContainerView.h"
#include "world/screens/EndOfContentBarView.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/NavBarView.h"
#include "world/unlocks/ForeshadowBarView.h"
#include "world/unlocks/ForeshadowManager.h"
#include "world/yard/HomeScreenView.h"
#include "world/yard/HomeSequenceHandler.h"
#include "world/yard/HomeView.h"
#include "world/yard/IEventIcons.h"
#include "world/yard/LuredPet.h"
#include "world/yard/NextLevelButton.h"
#include "world/yard/OwnHouse.h"
#include "world/yard/YardPets.h"

#include <chrono>
#include <utility>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::FeatureId;

namespace
{

// Shares ownership of the completion, so it can still be completed after FollowUI has put a newer
// one into _uiChange.
Engine::Task<> TellEndAsync(Engine::Task<> work, std::shared_ptr<Engine::Completion<>> end)
{
    co_await work.WhenDone();
    end->Complete();
}

} // namespace

void HomeScreenController::Start()
{
    // A sequence that toggles the interface passes false for contextCompletedLevel, so the steps
    // of the show don't count it as a won level.
    _with.Sequences.SetupCallbacks(
        {.ToggleUI = [this](bool toggle) { ToggleHomeUI(toggle, true, false); },
         .ToggleAvatarToaster = [this](const Shared::Online::UserProfile& target, bool toggle)
         { _with.HomeScreen.ToggleAvatarToaster(target, _with.Profiles.PlayerUserProfile(), toggle); },
         .ToggleEndOfContentVisuals =
             [this]
         {
             _with.House.BringPetHome();
             ToggleEndOfContentVisuals();
         },
         .ToggleHomeVisuals =
             [this]
         {
             _with.House.BringPetHome();
             _with.NextLevel.SetUpPlayButton();
             _with.ForeshadowBar.SetFeature(_with.Foreshadow.CalculateCurrentFeature(false));
             _with.Yard.ToggleEnvironment(HomeScreenEnvironmentTypes::Default);
             ToggleNormalUI();
         }});
    if (IsInShow())
        ToggleEndOfContentVisuals();
    else
        _with.Yard.ToggleEnvironment(HomeScreenEnvironmentTypes::Default);
    // Hidden without animation while the feature is locked. FollowLevel can bring it in later,
    // once the unlock arrives.
    if (!_with.Features.HasUnlocked(FeatureId::ForeshadowLadder, false))
        _tasks.Start(_with.ForeshadowBar.Hide(false));
    _with.House.Start();
    _with.NextLevel.Start();
    _with.Pets.Start();
    _with.OwnPet.Start();
    _petLured = _with.OwnPet.OnPlayerPetLured.Connect([this] { _with.NextLevel.SetUpPlayButton(); });
    _playerKnown = _with.Player.OnDataUpdated.Connect([this](const Shared::Online::UserProfile& player)
                                                      { ShowFaceOf(player); });
    // Progress and unlocks are reported separately, and either can be the last thing the bar was
    // waiting for, so both lead to the same check.
    _progressed = _with.Progression.OnLevelProgressionUpdated.Connect([this] { FollowLevel(); });
    _released = _with.Features.OnUnlocksUpdated.Connect([this] { FollowLevel(); });
}

// The server may know another one.
void HomeScreenController::ShowFaceOf(const Shared::Online::UserProfile& player)
{
    // The new face comes first, because it takes off the pet style that the next lines put back
    // on.
    _with.TopArea.Show(player);
    if (IsInShow())
        _with.Avatar.SetStyle(Shared::UIStyleSetup::Pet);
}

bool HomeScreenController::IsInShow() const
{
    return _with.Events.IsParticipating(Shared::Online::EventId::EndOfContent);
}

// Needs something left to announce as well: with all features open CalculateCurrentFeature gives
// nothing, and the bar stays away.
bool HomeScreenController::HasForeshadowBar() const
{
    return !IsInShow() && _with.Features.HasUnlocked(FeatureId::ForeshadowLadder, false) &&
           _with.Foreshadow.CalculateCurrentFeature(false);
}

// Nor may this device know how far the player is, or which levels are new.
void HomeScreenController::FollowLevel()
{
    // This can bring the bar in but doesn't take it away. The check for an active bar keeps
    // repeated updates from starting its entrance again.
    if (_hasUI && !_with.ForeshadowBar.Owner().IsActive() && HasForeshadowBar())
        _tasks.Start(_with.ForeshadowBar.Show(true));
}

void HomeScreenController::ToggleHomeUI(bool toggle, bool animate, bool contextCompletedLevel)
{
    // Noted first, since FollowLevel must not show the bar while the rest of the interface is
    // hidden.
    _hasUI = toggle;
    const bool isInShow = IsInShow();
    const auto toggleView = [&](Shared::AnimatedView& view, bool isShown)
    { _tasks.Start(isShown ? view.Show(animate) : view.Hide(animate)); };
    if (toggle)
        _with.TopArea.Show(animate);
    else
        _with.TopArea.Hide(animate);
    toggleView(_with.NavBar, toggle);
    // The two bars exclude each other through isInShow, so switching the interface on also hides
    // the one that doesn't belong.
    toggleView(_with.ForeshadowBar, toggle && HasForeshadowBar());
    toggleView(_with.EndOfContentBar, toggle && isInShow);
    if (toggle && isInShow)
    {
        _with.Avatar.SetStyle(Shared::UIStyleSetup::Pet); // a new face has taken it off
        _with.EndOfContentBar.UpdateBar(contextCompletedLevel);
    }
    _with.Pets.ToggleUI(toggle);
    _with.OwnPet.ToggleUI(toggle);
    // Of the animations started here, this is the one UIAnimatingTask waits for; the bars may
    // still be moving when it ends.
    FollowUI(toggle ? _with.HomeScreen.Show(animate) : _with.HomeScreen.Hide(animate));
    if (toggle)
        _with.EventIcons.Show();
    else
        _with.EventIcons.Hide();
}

void HomeScreenController::FollowUI(Engine::Task<> change)
{
    // A new completion for this change. Whoever waits for the one before keeps a share of it and
    // is woken when that change ends.
    _uiChange = std::make_shared<Engine::Completion<>>();
    _tasks.Start(TellEndAsync(std::move(change), _uiChange));
}

Engine::Task<> HomeScreenController::UIAnimatingTask() const
{
    // The local copy keeps the completion alive while waiting, even if another change replaces
    // _uiChange. Before the first change there is none, and the task ends at once.
    if (const auto change = _uiChange)
        co_await *change;
}

void HomeScreenController::ToggleNormalUI()
{
    _with.NavBar.SetupNormalSkin();
    _with.Avatar.SetStyle(Shared::UIStyleSetup::Normal);
    _with.Settings.SetupNormalSkin();
}

// Leaves the face alone: its pet style is set by ShowFaceOf and ToggleHomeUI.
void HomeScreenController::ToggleEndOfContentVisuals()
{
    _with.NextLevel.FollowLevel();
    _with.Yard.ToggleEnvironment(HomeScreenEnvironmentTypes::EndOfContent);
    _with.NavBar.SetupEndOfContentSkin();
    _with.Settings.SetupEndOfContentSkin();
}

// The caller gets control back one second after the sequence has ended.
Engine::Task<> HomeScreenController::PlayEndOfContentTransition()
{
    co_await _with.Sequences.PlayEndOfContentTransition();
    co_await _with.Stage.Clock.DelayAsync(1s);
}

Engine::Task<> HomeScreenController::PlayFromEocToHomeTransition()
{
    co_await _with.Sequences.PlayFromEocToHomeTransition();
    co_await _with.Stage.Clock.DelayAsync(1s);
}

void HomeScreenController::TriggerForeshadowBarGlow(bool trigger)
{
    _with.ForeshadowBar.Glow(trigger);
}

} // namespace Vorsk::World

#include "world/WorldEntryPoint.h"

#include "analytics/TutorialFunnelManager.h"
#include "analytics/outside/CrashReportService.h"
#include "core/Attempt.h"
#include "economy/store/TimedOfferManger.h"
#include "engine/base/Guard.h"
#include "engine/stage/Stage.h"
#include "events/CollectionManager.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "people/AlertManager.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"
#include "people/UserStatsManager.h"
#include "scenes/PluginPrefabLoader.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/FirstFaceFlow.h"
#include "world/FirstPetFlow.h"
#include "world/GameWonFlow.h"
#include "world/HomeMusic.h"
#include "world/Promotions.h"
#include "world/QueuedEventPopups.h"
#include "world/UnlockFlow.h"
#include "world/WorldScreenController.h"
#include "world/plugins/EventManager.h"
#include "world/plugins/ShowGround.h"
#include "world/plugins/WorldPluginManager.h"
#include "world/plugins/WorldRewardDelivery.h"
#include "world/unlocks/HomeLessons.h"
#include "world/yard/HomeScreenController.h"
#include "world/yard/IntroAnimation.h"
#include "world/yard/LuresWhileAway.h"

#include <chrono>
#include <optional>
#include <string>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::FeatureId;
using Shared::GameToWorldContext;
using Shared::StateLock;
using Shared::TutorialFunnelSteps;

namespace
{

// As long as the cover waits for events that the server has to tell of. Later ones join the open home.
constexpr auto patience = 1500ms;

} // namespace

Engine::Task<> WorldEntryPoint::StartAsync()
{
    _tasks.Start(ArriveAsync());
    co_return;
}

Engine::Task<> WorldEntryPoint::ArriveAsync()
{
    const GameToWorldContext& level = _with.Collection.Level();
    std::optional<Shared::DeferredAction> lock(_with.Input.DisableInput(StateLock::WorldEntry));
    const bool makesPet = _with.Features.HasUnlocked(FeatureId::Pet, false) &&
                          !Shared::HasValidPet(&_with.Profiles.PlayerUserProfile());
    Engine::Guard([this] { _with.Collection.DepositPostGame(_with.HandedOver); });
    Engine::Guard([&] { _with.Lessons.Begin(level.CompletedLevel); });
    Engine::Guard([this] { _with.TimedOffers.UpdateAllOffers(Shared::CalledFromData::World); });
    Engine::Guard([this] { _with.Home.Start(); });
    Engine::Guard([&] { _with.Screens.Start(level); });
    Engine::Guard([&] { _with.Home.ToggleHomeUI(!makesPet, !makesPet, level.CompletedLevel); });

    co_await Attempt(_with.Music.PlayAsync());
    if (_with.Progression.CurrentLevel() <= IntroAnimationController::IntroAnimationLevel)
        co_await Attempt(ShowIntroAsync());
    if (makesPet)
    {
        _with.TutorialFunnel.TutorialFunnel(TutorialFunnelSteps::PetCreatorStart);
        _tasks.Start(_with.FirstPet.ShowPetCreatorAsync());
    }
    co_await Attempt(OpenCoverAsync(level));
    if (level.CompletedLevel)
        co_await Attempt(_with.GameWon.PlayAsync(level, _with.Home.UIAnimatingTask()));
    else
        co_await Attempt(_with.Home.UIAnimatingTask());
    if (!makesPet)
        co_await Attempt(_with.Unlocks.PlayAsync());
    co_await Attempt(ShowNewsAsync());
    lock.reset();

    co_await Attempt(_with.Plugins.OnPostEventHandout(level));
    _with.Screens.ShowCompensation();
    co_await Attempt(_with.Promotions.ShowAsync(level));
    _with.QueuedEvents.Begin();
}

// How the house came into the yard.
Engine::Task<> WorldEntryPoint::ShowIntroAsync()
{
    _with.TutorialFunnel.TutorialFunnel(TutorialFunnelSteps::PetCutSceneStart);
    co_await _with.Intro.PlayIntroAnimation(_with.Cover);
    _with.TutorialFunnel.TutorialFunnel(TutorialFunnelSteps::PetCutSceneEnd);
}

Engine::Task<> WorldEntryPoint::OpenCoverAsync(const GameToWorldContext& level)
{
    const std::int32_t current = _with.Progression.CurrentLevel();
    _with.CrashReports.SetCustomKey("level", std::to_string(current));
    _with.CrashReports.SetCustomKey(
        "duration", std::to_string(std::chrono::duration<double>(_with.Stage.RealClock.Now()).count()));
    co_await Engine::WhenAny(_tasks,
                             {Attempt(JoinEventsAsync(level)), _with.Stage.Clock.DelayAsync(patience)});
    if (current == 2 && level.CompletedLevel)
        Engine::Guard([this] { NoteFirstRescue(); });
    co_await _with.Cover.FadeOutAsync(0);
}

// That of the first level, whose pet isn't booked with it.
void WorldEntryPoint::NoteFirstRescue()
{
    _with.Alerts.AddAlert(Shared::AlertType::PetSaved, _with.Profiles.LocalUserId(),
                          _with.Profiles.GetOnboardingDummyProfile().id, 0);
    _with.Stats.IncrementPlayerStat(Shared::Online::Statistic::PetsSaved, 1);
}

Engine::Task<> WorldEntryPoint::JoinEventsAsync(const GameToWorldContext& level)
{
    _with.ShowGround.LeaveForNewLevels();
    co_await _with.PluginLoader.Load(Shared::PluginType::World, _with.World);
    co_await _with.Plugins.OnUpdate(level);
    _with.EventManager.QueueUnlisted();
}

Engine::Task<> WorldEntryPoint::ShowNewsAsync()
{
    co_await Attempt(_with.ShowGround.CelebrateAsync());
    co_await Attempt(_with.RewardDelivery.DeliverRewards({}));
    co_await Attempt(_with.Lures.UpdateSaveLureState());
    if (_with.Features.UnlocksAtCurrentLevel(FeatureId::ForeshadowLadder))
        _with.Home.TriggerForeshadowBarGlow(true);
    const Shared::Online::UserProfile& player = _with.Profiles.PlayerUserProfile();
    if (_with.Features.HasUnlocked(FeatureId::Avatar, false) && Shared::HasValidPet(&player) &&
        !Shared::HasSetupProfile(&player))
    {
        const auto open = _with.Input.EnableInput(StateLock::WorldEntry);
        co_await _with.FirstFace.ShowAvatarEditorAsync();
    }
}

} // namespace Vorsk::World

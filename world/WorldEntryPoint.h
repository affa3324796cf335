#pragma once

#include "economy/GameToWorldContext.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/TaskScope.h"

namespace Engine
{
class Object;
class Stage;
} // namespace Engine

namespace Vorsk::CrashReporting
{
class ICrashReportService;
}

namespace Vorsk::Shared
{
class AlertManager;
class CollectionManager;
class IFeatureUnlockManager;
class ILevelProgressionManager;
class IUserProfileManager;
class LoadingScreen;
class PluginPrefabLoader;
class TimedOfferManger;
class TutorialFunnelManager;
class UserStatsManager;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class EventManager;
class FirstFaceFlow;
class FirstPetFlow;
class GameWonFlow;
class HomeLessons;
class HomeMusic;
class HomeScreenController;
class IntroAnimationController;
class LuresWhileAway;
class Promotions;
class QueuedEventPopups;
class ShowGround;
class UnlockFlow;
class WorldPluginManager;
class WorldRewardDelivery;
class WorldScreenController;

// What happens when the player comes home, in its order. What the last level has brought is booked first;
// the rest only shows it. A step that fails is left out, so that nobody stays behind the cover.
class WorldEntryPoint final : public Engine::IAsyncStartable
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        const Shared::GameToWorldContext& HandedOver;
        Shared::CollectionManager& Collection;
        Shared::TimedOfferManger& TimedOffers;
        HomeLessons& Lessons;
        UnlockFlow& Unlocks;
        HomeScreenController& Home;
        LuresWhileAway& Lures;
        WorldScreenController& Screens;
        Shared::WorldInputToggler& Input;
        IntroAnimationController& Intro;
        FirstPetFlow& FirstPet;
        FirstFaceFlow& FirstFace;
        GameWonFlow& GameWon;
        Shared::LoadingScreen& Cover;
        const Shared::ILevelProgressionManager& Progression;
        const Shared::IFeatureUnlockManager& Features;
        Shared::IUserProfileManager& Profiles;
        Shared::TutorialFunnelManager& TutorialFunnel;
        CrashReporting::ICrashReportService& CrashReports;
        Shared::PluginPrefabLoader& PluginLoader;
        WorldPluginManager& Plugins;
        EventManager& EventManager;
        WorldRewardDelivery& RewardDelivery;
        ShowGround& ShowGround;
        Shared::AlertManager& Alerts;
        Shared::UserStatsManager& Stats;
        HomeMusic& Music;
        World::Promotions& Promotions;
        QueuedEventPopups& QueuedEvents;
        Engine::Object& World;
    };

    explicit WorldEntryPoint(const Parties& parties)
        : _with(parties)
    {
    }

    Engine::Task<> StartAsync() override;
    // Wherever that is.
    void Leave() { _tasks.End(); }

private:
    Engine::Task<> ArriveAsync();
    Engine::Task<> ShowIntroAsync();
    Engine::Task<> OpenCoverAsync(const Shared::GameToWorldContext& level);
    void NoteFirstRescue();
    Engine::Task<> JoinEventsAsync(const Shared::GameToWorldContext& level);
    Engine::Task<> ShowNewsAsync();

    const Parties _with;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World

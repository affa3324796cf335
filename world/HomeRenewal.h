#pragma once

#include "engine/base/DateTime.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "online/EventId.h"

#include <memory>

namespace Engine
{
class Stage;
}

namespace Vorsk::Core
{
class IDateTimeProvider;
struct SharedEngineCallbacks;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{
class EndOfContentManager;
class GrandShow;
class ILevelProgressionManager;
class ISceneLoader;
class LoadingScreen;
class OnlineEventManager;
class WorldInputToggler;
class WorldMissionManager;
struct GameToWorldContext;

namespace Online
{
class IConnectionHandler;
struct OnlineEnvironment;
} // namespace Online
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeScreenView;
class MetaNavigationController;
class QueuedEventPopups;
class WorldPluginManager;
class SocialGifts;

// Home shows the events and missions of the moment in which it opened. When the player comes back to the game
// later than they last, home opens anew; so it does at midnight for who looks on, and when a connection
// brings the show, or new levels, to who has won every level.
class HomeRenewal final : public Engine::IStartable
{
public:
    struct Parties
    {
        Engine::Stage& Stage;
        const Core::SharedEngineCallbacks& Callbacks;
        const Core::IDateTimeProvider& Dates;
        const Shared::Online::OnlineEnvironment& Environment;
        const Shared::Online::IConnectionHandler& Connection;
        const Shared::OnlineEventManager& OnlineEvents;
        const Shared::WorldMissionManager& Missions;
        const Shared::ILevelProgressionManager& Progression;
        Shared::EndOfContentManager& EndOfContent;
        const Shared::GrandShow& Show;
        const Shared::WorldInputToggler& Input;
        const HomeScreenView& HomeScreen;
        const MetaNavigationController& Navigation;
        const QueuedEventPopups& Popups;
        const WorldPluginManager& Plugins;
        const SocialGifts& Gifts;
        Shared::LoadingScreen& Cover;
        Shared::ISceneLoader& Scenes;
    };

    explicit HomeRenewal(const Parties& parties)
        : _with(parties)
    {
    }

    void Start() override;

private:
    bool IsOutdated() const;
    bool HasTurned(Shared::Online::EventId event) const;
    bool IsPlayerBusy() const;
    Engine::Task<> SeekLevelsAsync(bool wasInShow);
    Engine::Task<> AwaitMidnightAsync();
    void Renew(std::shared_ptr<Shared::GameToWorldContext> context = nullptr);
    Engine::Task<> BeginAnewAsync(std::shared_ptr<Shared::GameToWorldContext> context);

    const Parties _with;
    Engine::DateTime _opened;
    Engine::Connection _cameBack;
    Engine::Connection _connected;
    Engine::TaskScope _midnight;
    Engine::TaskScope _search;
    Engine::TaskScope _renewal;
};

} // namespace Vorsk::World

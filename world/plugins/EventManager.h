#pragma once

#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "events/races/IOnlineRaceLeaderboard.h"
#include "online/EventId.h"

#include <optional>

namespace Engine
{
class Stage;
}

namespace Vorsk::Core
{
class IDateTimeProvider;
class VorskHaptics;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{
namespace Online
{
class IConnectionHandler;
class QueuedActionService;
} // namespace Online
class CollectionManager;
class ErrorPopupView;
class EventPopups;
class GenericEventJoinView;
class OnlineEventManager;
class WorldInputToggler;
struct AgilityRaceManager;
struct EnduranceRaceManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeScreenView;
class WorldPluginManager;
class WorldRewardDelivery;

// The player's way through an event of the server that ends with a leaderboard: to join it, to see how it
// stands, to take the result and to try again.
class EventManager
{
public:
    struct Parties
    {
        const WorldPluginManager& Plugins;
        Shared::OnlineEventManager& OnlineEvents;
        Shared::EventPopups& EventPopups;
        Shared::GenericEventJoinView& JoinPopup;
        Shared::CollectionManager& Collection;
        HomeScreenView& HomeScreen;
        WorldRewardDelivery& RewardDelivery;
        Shared::ErrorPopupView& Errors;
        Shared::WorldInputToggler& Input;
        Shared::AgilityRaceManager& AgilityRace;
        Shared::EnduranceRaceManager& EnduranceRace;
        const Shared::Online::IConnectionHandler& Connection;
        Shared::Online::QueuedActionService& Queue;
        const Core::IDateTimeProvider& Dates;
        Core::VorskHaptics& Haptics;
        Engine::Stage& Stage;
    };

    explicit EventManager(const Parties& parties)
        : _with(parties)
    {
    }

    // Shows the event's leaderboard, which may lead on into a level.
    Engine::Task<Shared::EventExitType> OpenLeaderboardAsync(Shared::Online::EventId event, bool isFirstTime);
    // Shows the leaderboard, or the popup for joining to whoever hasn't joined. Ends when the player has left
    // it, and has what it has brought.
    Engine::Task<Shared::EventExitType> OpenRaceLadderEvent(Shared::Online::EventId eventIdType,
                                                            Shared::IOnlineRaceLeaderboard& leaderboard,
                                                            bool firstShow, bool allowSocialBoosters);
    // Takes the result of an event that is over, and hands out what it has brought. False when it must wait
    // for another time.
    Engine::Task<bool> RacePostViewCleanUp(Shared::Online::EventId eventIdType,
                                           const Shared::IOnlineRaceLeaderboard& lead, bool triesAgain);

    // The same without a leaderboard, and without a word when it must wait.
    Engine::Task<bool> TakeResultAsync(Shared::Online::EventId event, bool triesAgain = false);
    // The server may have dropped an event whose result waits for the player.
    void QueueUnlisted();

    // What the button of the popup for joining does. True once the player is in, unless he has closed the
    // popup meanwhile.
    Engine::Task<bool> JoinAsync(Shared::Online::EventId event);

    // How it stands. When its time is up, the server is asked for the end, if it answers soon.
    Engine::Task<std::optional<Shared::Online::WorldEventInstanceEntry>>
    FindInstanceAsync(Shared::Online::EventId event);
    // Tells the views of a race how long it is, and which stage.
    void SetupConfig(Shared::Online::EventId race);

private:
    // Keeps an open leaderboard up to date.
    Engine::Task<> FollowAsync(Shared::Online::EventId event, Shared::Online::WorldEventInstanceEntry shown,
                               Shared::IOnlineRaceLeaderboard& leaderboard);
    // Who comes back to the game may tap before it stands.
    Engine::Task<> AwaitConnectionAsync();
    // If the server answers soon.
    Engine::Task<> RefreshAsync(Shared::Online::EventId event);

    const Parties _with;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World

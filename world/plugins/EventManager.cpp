#include "world/plugins/EventManager.h"

#include "core/DateTimeProvider.h"
#include "core/VorskHaptics.h"
#include "core/storage/Backend.h"
#include "engine/base/Completion.h"
#include "engine/stage/Stage.h"
#include "events/CollectionManager.h"
#include "events/EventPrizes.h"
#include "events/OnlineEventManager.h"
#include "events/RaceManagers.h"
#include "events/ladder/GenericEventJoinView.h"
#include "events/show/EndOfContentCeremonyView.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/plugins/WorldRewardDelivery.h"

#include <chrono>
#include <optional>
#include <utility>
#include <vector>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::EventExitType;
using Shared::IOnlineRaceLeaderboard;
using Shared::OnlineEventInfo;
using Shared::Online::EventId;
using Instance = Shared::Online::WorldEventInstanceEntry;

Engine::Task<EventExitType> EventManager::OpenRaceLadderEvent(EventId eventIdType,
                                                              IOnlineRaceLeaderboard& leaderboard,
                                                              bool firstShow, bool allowSocialBoosters)
{
    _with.Haptics.LightHaptic();
    SetupConfig(eventIdType);
    const std::optional<Instance> group = _with.Events.Status(eventIdType);
    if (!group)
    {
        _with.JoinPopup.Show(eventIdType);
        co_return EventExitType::None;
    }
    const auto open = _with.Input.EnableInput(Shared::StateLock::WorldEntry);
    const EventExitType exit = co_await leaderboard.Show(*group, firstShow, allowSocialBoosters);
    if (exit == EventExitType::Failed || !Shared::DoseEventNeedCleanup(*group, _with.Dates.UtcNow()))
        co_return exit;

    const bool isClaimed = co_await RacePostViewCleanUp(eventIdType, leaderboard);
    if (exit != EventExitType::TryAgainWanted)
        co_return isClaimed ? EventExitType::DidClaimOrExit : exit;
    if (isClaimed && co_await _with.Events.Join(eventIdType))
        co_return co_await OpenRaceLadderEvent(eventIdType, leaderboard, true, false);
    leaderboard.Hide();
    co_return isClaimed ? EventExitType::DidClaimOrExit : exit;
}

Engine::Task<bool> EventManager::RacePostViewCleanUp(EventId eventIdType, const IOnlineRaceLeaderboard& lead)
{
    if (lead.DidUseSocialBoosters())
        co_return false; // he is still in it
    co_await AwaitConnectionAsync();
    std::int64_t place = 0; // in the standings that were paid, which may be newer than those shown
    const Engine::Connection taken = _with.Events.OnResultTaken.Connect(
        [&](EventId event, const Instance& result, std::int32_t)
        {
            if (event == eventIdType)
                place = Shared::EventPrizes::PlaceOf(result, _with.User.UserId());
        });
    if (!co_await _with.Events.Claim(eventIdType))
        co_return false;
    if (!_with.Collection.Rewards.contains(eventIdType))
        co_return true;
    _with.Haptics.MediumHaptic();
    if (eventIdType == EventId::EndOfContent)
        co_await HandleEndOfContentCleanUp(place);
    else
        co_await _with.Rewards.DeliverRewards(Engine::Completion<>());
    co_return true;
}

Engine::Task<> EventManager::HandleEndOfContentCleanUp(std::int64_t placement)
{
    const std::vector<Shared::Reward> prizes = _with.Collection.Rewards.at(EventId::EndOfContent);
    _with.Collection.Rewards.erase(EventId::EndOfContent);
    const auto ceremony = co_await _with.Popups.LoadAsync<Shared::EndOfContentCeremonyView>();
    for (const Shared::Reward& prize : prizes)
        co_await ceremony->StartPanel(prize, static_cast<std::int32_t>(placement));
}

Engine::Task<> EventManager::AwaitConnectionAsync()
{
    Engine::FrameClock& clock = _with.Stage.Clock;
    for (const auto end = clock.Now() + 2s; !_with.Connection.IsConnected() && clock.Now() < end;)
        co_await clock.NextFrame();
}

Engine::Task<bool> EventManager::JoinAsync(EventId event)
{
    Shared::GenericEventJoinView& popup = _with.JoinPopup;
    popup.SetupWaitingForGroup();
    if (!_with.Connection.IsConnected())
        co_await _with.Connection.Connect();
    const bool hasJoined = (co_await _with.Events.Join(event)).has_value();
    if (!popup.WaitingForGroup(event))
        co_return false;
    if (!hasJoined)
    {
        popup.SetupConnectionFailure();
        co_await _with.Stage.Clock.DelayAsync(1s);
    }
    if (!popup.WaitingForGroup(event))
        co_return false; // he has closed it, and may have opened another event's
    popup.Hide();
    if (!hasJoined)
        popup.Show(event);
    co_return hasJoined;
}

void EventManager::SetupConfig(EventId race)
{
    const std::optional<OnlineEventInfo> offer = _with.Events.GetNextAvailableEvent(race);
    if (offer && race == EventId::AgilityRace)
        _with.AgilityRace.SetupConfig(*offer);
    if (offer && race == EventId::EnduranceRace)
        _with.EnduranceRace.SetupConfig(*offer);
}

} // namespace Vorsk::World

#include "events/EventPrizes.h"

#include "core/KeyValueStore.h"
#include "events/CollectionManager.h"
#include "events/GrandShow.h"
#include "events/OnlineEventManager.h"

#include <algorithm>
#include <vector>

namespace Vorsk::Shared
{

using Online::EventId;
using Instance = Online::WorldEventInstanceEntry;

EventPrizes::EventPrizes(OnlineEventManager& events, GrandShow& show, CollectionManager& collection,
                         ICurrencyInventory& inventory, const RewardDataController& payouts,
                         const Online::ICurrentUser& user, Core::IKeyValueStore& preferences)
    : _show(show)
    , _collection(collection)
    , _inventory(inventory)
    , _payouts(payouts)
    , _user(user)
    , _preferences(preferences)
    , _taken(events.OnResultTaken.Connect(
          [this](EventId event, const Instance& result, std::int32_t tier)
          {
              Pay(event, result, tier);
              _tasks.Start(_preferences.SaveAtOnceAsync());
          }))
    , _roundBegan(events.OnRoundBegan.Connect([this] { _show.BeginRound(); }))
{
}

void EventPrizes::Pay(EventId event, const Instance& result, std::int32_t tier)
{
    const std::int64_t place = PlaceOf(result, _user.UserId());
    switch (event)
    {
    case EventId::EndOfContent:
        return _show.EndRound(place);
    case EventId::AgilityRace:
        if (result.didWin)
            PayHurdles(tier);
        return;
    case EventId::EnduranceRace:
        if (result.didWin)
            PayLongRun(place);
        return;
    case EventId::Duel: // each one pays when it is won
    case EventId::HatOfPossibility:
    case EventId::BombBlast:
    case EventId::DailyMissions:
    case EventId::PetPlaytime:
    case EventId::Nurture:
    case EventId::None:
        return;
    }
}

void EventPrizes::PayHurdles(std::int32_t tier)
{
    const std::vector<OvrinPayoutId> prizes = RewardStructure::AgilityRaceWinReward();
    const std::int32_t last = static_cast<std::int32_t>(prizes.size()) - 1;
    Hand(EventId::AgilityRace, prizes[static_cast<std::size_t>(std::clamp(tier, 0, last))],
         "agility_race_event");
}

void EventPrizes::PayLongRun(std::int64_t place)
{
    const std::vector<OvrinPayoutId> prizes = RewardStructure::EnduranceRaceWinRewards();
    if (place >= 1 && place <= std::ssize(prizes))
        Hand(EventId::EnduranceRace, prizes[static_cast<std::size_t>(place - 1)], "endurance_race_event");
}

void EventPrizes::Hand(EventId event, OvrinPayoutId prize, const char* reason)
{
    const std::vector<Reward> rewards{_payouts.GetReward(prize)};
    Deposit(_inventory, rewards, reason);
    _collection.Rewards()[event] = rewards;
}

} // namespace Vorsk::Shared

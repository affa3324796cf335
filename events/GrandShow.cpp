/*
 * Books the player's rounds in the end-of-content event: entering, the prize for a place, and the
 * fresh start that follows. EndRound pays first and then starts anew; BeginRound does the fresh
 * start alone, for a player who takes part. A prize goes into the inventory at once, and is also
 * kept until TakePrize fetches it.
 */
#include "events/GrandShow.h"

#include "economy/ICurrencyInventory.h"
#include "events/EndOfContentManager.h"
#include "events/WorldEventManager.h"
#include "people/UserStatsManager.h"

#include <cstddef>
#include <span>
#include <vector>

namespace Vorsk::Shared
{

using Online::EventId;
using Online::Statistic;

namespace
{

constexpr Statistic topPlaces[] = {Statistic::EoCTotalTop1, Statistic::EoCTotalTop2, Statistic::EoCTotalTop3};

} // namespace

bool GrandShow::HasEntered() const
{
    return _with.Events.IsParticipating(EventId::EndOfContent);
}

bool GrandShow::Enter()
{
    if (!_with.Events.TryJoinEvent(EventId::EndOfContent))
        return false;
    _with.Events.SeenPopup(EventId::EndOfContent);
    _with.Stats.IncrementPlayerStat(Statistic::EoCQualified, 1);
    _with.EndOfContent.ResetCaughtPets();
    return true;
}

void GrandShow::Leave()
{
    _with.Events.CleanUpEvent(EventId::EndOfContent);
}

void GrandShow::EndRound(std::int64_t place)
{
    PayPlace(place);
    StartAnew();
}

void GrandShow::BeginRound()
{
    if (HasEntered())
        StartAnew();
}

void GrandShow::StartAnew()
{
    // The clean-up gives up the old part, as in Leave, so it has to come before joining again.
    _with.EndOfContent.ResetCaughtPets();
    _with.Events.CleanUpEvent(EventId::EndOfContent);
    _with.Events.TryJoinEvent(EventId::EndOfContent);
    _with.Events.SaveParticipation();
}

void GrandShow::PayPlace(std::int64_t place)
{
    const std::vector<OvrinPayoutId> prizes = RewardStructure::EndOfContentLeaderboardReward();
    if (place < 1 || place > std::ssize(prizes))
        return;
    const auto index = static_cast<std::size_t>(place - 1);
    // Place 3 gives index 2 and raises EoCTotalTop3; place 4 gives index 3, past the table, and
    // raises no statistic.
    if (index < std::size(topPlaces))
        _with.Stats.IncrementPlayerStat(topPlaces[index], 1);
    const Reward& prize = _with.Payouts.GetReward(prizes[index]);
    Deposit(_with.Inventory, std::span(&prize, 1), "eoc_event");
    *_prize = PlacePrize{prize, static_cast<std::int32_t>(place)};
}

} // namespace Vorsk::Shared

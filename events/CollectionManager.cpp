/*
 * Turns a won level into deposits, event progress and the gains that can be asked for afterwards.
 * DepositPostGame clears the gains of the level before, takes the waiting level out of its store,
 * pays it and books it; Arriving and GainOf then read what has been noted. PayWaitingLevel may pay
 * the same level earlier, and the level's own IsPaid flag keeps its currencies from being
 * deposited twice.
 */
#include "events/CollectionManager.h"

#include "core/KeyValueStore.h"
#include "economy/ICurrencyInventory.h"
#include "events/CollectEvents.h"
#include "events/WorldEventManager.h"
#include "events/WorldMissionManager.h"
#include "levels/FeatureUnlockManager.h"

#include <utility>

namespace Vorsk::Shared
{

using Online::EventId;

CollectionManager::CollectionManager(const Parties& parties)
    : _with(parties)
    , _rewards(parties.User)
{
    LoadOrReset(_with.WonLevel);
}

void CollectionManager::PayWaitingLevel()
{
    if (_with.WonLevel.Data().Empty)
        return;
    Pay(_with.WonLevel.Data());
    // Stores the flag that Pay has set, so that the level, which still waits to be booked, isn't
    // paid again after a restart.
    _with.WonLevel.Save();
}

void CollectionManager::Pay(GameToWorldContext& level)
{
    // Sets the flag and tells what it was before: the first call goes on, a later one for the same
    // level ends here.
    if (std::exchange(level.IsPaid, true))
        return;
    for (const auto& [consumable, amount] : level.GatheredCurrencies)
        _with.Inventory.Deposit(consumable, amount * level.Multiplier, "level_completed");
}

// All of it happens in one frame, so it is saved together or not at all.
const GameToWorldContext& CollectionManager::DepositPostGame(const GameToWorldContext& handedOver)
{
    _gatheredCurrencies.clear();
    EventGains.clear();
    _yardGain = {};
    _showGain = {};
    _with.NurtureYard.EndPeriod(); // what was won counts in the next one
    _with.Events.UpdateParticipations();
    _with.Missions.Open();

    // Leaves a fresh level in the store, which Book saves, so the same one isn't booked again.
    _level = std::exchange(_with.WonLevel.Data(), {});
    // With no level waiting, the one handed over is only returned, neither paid nor booked.
    if (_level.Empty)
        _level = handedOver;
    else
    {
        Pay(_level);
        Book(_level);
    }
    _with.Contests.Close();
    return _level;
}

void CollectionManager::Book(const GameToWorldContext& level)
{
    _with.WonLevel.Save();
    // Only noted for Arriving, as Pay makes the deposit: 10 gathered with a multiplier of 2 are
    // noted as 20.
    for (const auto& [consumable, amount] : level.GatheredCurrencies)
        _gatheredCurrencies.emplace_back(consumable, amount * level.Multiplier);
    // Must come before everything that adds to EventGains, because it assigns: run later, it would
    // set the gain of EndOfContent back to 0 for a player who takes part in it.
    CountEventGains(level);
    if (_with.Features.HasUnlocked(FeatureId::DailyMissions, false))
        _with.Missions.Collected(level);
    for (const CollectEvent& event : CollectEvents())
        if (EventGains.contains(event.Id) && _with.Features.HasUnlocked(FeatureId::CollectEvent, false))
            Collect(event.Id, EventGains[event.Id], event.PrizeReason);

    _yardGain = _with.NurtureYard.Settle(level);
    // The meal counts for the event only when the pet has finished eating and the player takes
    // part, which UpdateNurtureEventState relies on as it reads the event's state without a check.
    if (const auto& fed = _yardGain.ProgressedPet;
        fed && fed->FinishedEating() && _with.Events.IsParticipating(EventId::Nurture))
        _yardGain.Meal = UpdateNurtureEventState(fed->EatenFoodAmount);

    _showGain = _with.Contests.Win(level);
    if (_showGain.Points > 0)
    {
        EventGains[EventId::EndOfContent] += _showGain.Points;
        Collect(EventId::EndOfContent, _showGain.Points, "eoc_event");
    }
    if (level.WonDuel)
        Collect(EventId::Duel, 1, "duel_event");
    if (level.CompletedLevel && _with.Features.UnlocksAtCurrentLevel(FeatureId::Neighbor1))
        _with.Inventory.Deposit(Consumable::SocialCoin, 1, "none"); // for the player's first gift
    _with.Events.SaveParticipation();
    _tasks.Start(_with.Preferences.SaveAtOnceAsync());
}

std::int32_t CollectionManager::GainOf(EventId event) const
{
    const auto gain = EventGains.find(event);
    // Looked up with find, since the brackets of a map would add an entry and can't be used in a
    // const method.
    return gain == EventGains.end() ? 0 : gain->second;
}

void CollectionManager::CountEventGains(const GameToWorldContext& level)
{
    for (const EventParticipation& participation : _with.Events.GetParticipation())
    {
        const CollectEvent* event = FindCollectEvent(participation.WorldEventId);
        // 7 items with a multiplier of 2 give 14. A finished event, or one that isn't in the
        // table, still gets an entry, of 0.
        EventGains[participation.WorldEventId] =
            event && !participation.Finished ? level.Collected(event->Item) * level.Multiplier : 0;
    }
}

CollectData CollectionManager::UpdateNurtureEventState(std::int32_t roundsEaten)
{
    // A copy, because Collect below may move the event on, and the result compares the reward
    // level before with the one after.
    const WorldEventState before = *_with.Events.GetWorldEventState(EventId::Nurture);
    const std::int32_t amount = roundsEaten * NurtureRewardMultiplier;
    EventGains[EventId::Nurture] = before.Finished() ? 0 : amount;
    Collect(EventId::Nurture, amount, "nurture_event");
    return {.PreviousRewardLevel = before.RewardLevel(),
            .CurrentRewardLevel = _with.Events.GetWorldEventState(EventId::Nurture)->RewardLevel(),
            .CollectedAmount = amount,
            .WasFinished = before.Finished()};
}

void CollectionManager::Collect(EventId event, std::int32_t amount, const char* reason)
{
    std::vector<Reward> reached = _with.Events.Collect(event, amount, false);
    if (reached.empty())
        return;
    // The deposit reads the rewards, so it comes before they are moved away. The assignment
    // replaces what was noted for this event earlier.
    Deposit(_with.Inventory, reached, reason);
    Rewards()[event] = std::move(reached);
}

std::int32_t CollectionManager::Arriving(Consumable consumable) const
{
    std::int32_t amount = 0;
    const auto add = [&](const std::vector<ConsumableAmount>& amounts)
    {
        for (const ConsumableAmount& arrived : amounts)
            if (arrived.Consumable == consumable)
                amount += arrived.Amount;
    };
    add(_gatheredCurrencies);
    // Rewards reached in events count as well: 20 gathered and a reward of 50 of the same
    // consumable make 70.
    for (const auto& [event, rewards] : *_rewards)
        for (const Reward& reward : rewards)
            add(reward.CurrencyAmounts);
    return amount;
}

} // namespace Vorsk::Shared

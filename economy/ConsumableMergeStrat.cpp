#include "economy/ConsumableMergeStrat.h"

#include "economy/Consumables.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <utility>

namespace Vorsk::Shared
{

namespace
{

std::int64_t CountOf(const SentConsumables::Items& items, Consumable consumable)
{
    const auto found = items.find(consumable);
    return found == items.end() ? 0 : found->second;
}

void Subtract(SentConsumables::Items& from, const SentConsumables::Items& what)
{
    for (const auto& [consumable, amount] : what)
        if ((from[consumable] -= amount) == 0)
            from.erase(consumable);
}

} // namespace

void RemoveSent(SyncConsumablesInventory& delta, const Online::ConsumablesInventory& sent)
{
    Subtract(delta.items, sent.items);
    Subtract(delta.temporalItems, sent.temporalItems);
}

Online::ConsumablesInventory ConsumableMergeStrat::Merge(const Online::ConsumablesInventory& local,
                                                         const Online::ConsumablesInventory& remote) const
{
    SettleUnanswered(remote.items);
    TakeBackSeeds(remote.items);
    if (!_sent.Data().isUnanswered)
        _sent.Data().serverItems = remote.items;
    _delta.Save();
    _sent.Save();

    Online::ConsumablesInventory merged = remote;
    for (const auto& [consumable, amount] : _delta.Data().items)
        merged.items[consumable] =
            std::clamp<std::int64_t>(merged.items[consumable] + amount, 0, MaxAmount(consumable));
    for (const auto& [consumable, expiry] : local.temporalItems)
        merged.temporalItems[consumable] = std::max(merged.temporalItems[consumable], expiry);

    // A device whose clock was set forward must not bring years of lives with it.
    const std::int64_t limit = (_clock.UtcNow() + std::chrono::hours(36)).UnixMilliseconds();
    for (auto& [consumable, expiry] : merged.temporalItems)
        expiry = std::min(expiry, limit);
    return merged;
}

// The game was killed, or the connection broke, between a sending and its answer. Another device may have
// changed the same items meanwhile; then the nearer explanation holds.
void ConsumableMergeStrat::SettleUnanswered(const SentConsumables::Items& server) const
{
    SentConsumables& sent = _sent.Data();
    if (!sent.isUnanswered)
        return;
    std::int64_t distanceIfTaken = 0;
    std::int64_t distanceIfLost = 0;
    for (const auto& [consumable, amount] : sent.sent.items)
    {
        const std::int64_t change = CountOf(server, consumable) - CountOf(sent.serverItems, consumable);
        distanceIfTaken += std::abs(change - amount);
        distanceIfLost += std::abs(change);
    }
    const bool isTaken = distanceIfTaken < distanceIfLost;
    if (isTaken)
        RemoveSent(_delta.Data(), sent.sent);
    else if (sent.isUnderWay) // it may still arrive
        return;
    sent.isUnanswered = false;
    sent.sent = {};
}

void ConsumableMergeStrat::TakeBackSeeds(const SentConsumables::Items& server) const
{
    for (const Consumable consumable : std::exchange(_sent.Data().seeded, {}))
        if (server.contains(consumable))
            Subtract(_delta.Data().items, {{consumable, DefaultAmount(consumable)}});
}

} // namespace Vorsk::Shared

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

using Items = decltype(Online::ConsumablesInventory::items);

std::int64_t CountOf(const Items& items, Consumable consumable)
{
    const auto found = items.find(consumable);
    return found == items.end() ? 0 : found->second;
}

void Subtract(Items& from, const Items& what)
{
    for (const auto& [consumable, amount] : what)
        if ((from[consumable] -= amount) == 0)
            from.erase(consumable);
}

} // namespace

void RemoveSent(SyncConsumablesInventory& delta, const Online::ConsumablesInventory& sent)
{
    Subtract(delta.items, sent.items);
    for (const auto& [consumable, time] : sent.temporalItems)
    {
        // An end that has moved since stays one: the rest of it would count from another moment.
        std::int64_t& unsent = delta.temporalItems[consumable];
        if (!SyncConsumablesInventory::IsEnd(unsent) || unsent == time)
            unsent -= time;
        if (unsent == 0)
            delta.temporalItems.erase(consumable);
    }
}

Online::ConsumablesInventory ConsumableMergeStrat::Merge(const Online::ConsumablesInventory& local,
                                                         const Online::ConsumablesInventory& remote) const
{
    SettleUnanswered(remote);
    TakeBackSeeds(remote);
    if (!_sent.Data().isUnanswered)
        _sent.Data().server = remote;
    _delta.Save();
    _sent.Save();

    Online::ConsumablesInventory merged = remote;
    for (const auto& [consumable, amount] : _delta.Data().items)
        merged.items[consumable] =
            std::clamp<std::int64_t>(merged.items[consumable] + amount, 0, MaxAmount(consumable));
    for (const auto& [consumable, time] : _delta.Data().temporalItems)
    {
        std::int64_t& expiry = merged.temporalItems[consumable];
        expiry = SyncConsumablesInventory::IsEnd(time) ? std::max(expiry, time) : expiry + time;
    }
    for (const auto& [consumable, expiry] : local.temporalItems)
        merged.temporalItems[consumable] = std::max(merged.temporalItems[consumable], expiry);

    // A device whose clock was set forward must not bring years of lives with it.
    const std::int64_t limit = (_clock.UtcNow() + std::chrono::hours(36)).UnixMilliseconds();
    for (auto& [consumable, expiry] : merged.temporalItems)
        expiry = std::min(expiry, limit);
    return merged;
}

// The game was killed, or the connection broke, between a sending and its answer. Another device may have
// changed the same items meanwhile; then the explanation holds that is nearer for most of them.
void ConsumableMergeStrat::SettleUnanswered(const Online::ConsumablesInventory& server) const
{
    SentConsumables& sent = _sent.Data();
    if (!sent.isUnanswered)
        return;
    int votes = 0;
    const auto judge = [&votes](std::int64_t change, std::int64_t expected)
    {
        const std::int64_t lead = std::abs(change) - std::abs(change - expected);
        votes += (lead > 0) - (lead < 0);
    };
    for (const auto& [consumable, amount] : sent.sent.items)
        judge(CountOf(server.items, consumable) - CountOf(sent.server.items, consumable), amount);
    for (const auto& [consumable, time] : sent.sent.temporalItems)
    {
        const std::int64_t before = CountOf(sent.server.temporalItems, consumable);
        judge(CountOf(server.temporalItems, consumable) - before,
              SyncConsumablesInventory::IsEnd(time) ? std::max<std::int64_t>(time - before, 0) : time);
    }
    if (votes > 0)
        RemoveSent(_delta.Data(), sent.sent);
    else if (sent.isUnderWay) // it may still arrive
        return;
    sent.isUnanswered = false;
    sent.sent = {};
}

void ConsumableMergeStrat::TakeBackSeeds(const Online::ConsumablesInventory& server) const
{
    for (const Consumable consumable : std::exchange(_sent.Data().seeded, {}))
        if (server.items.contains(consumable))
            Subtract(_delta.Data().items, {{consumable, DefaultAmount(consumable)}});
}

} // namespace Vorsk::Shared

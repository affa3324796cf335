#include "economy/UnsentConsumables.h"

#include "core/DateTimeProvider.h"
#include "core/LostTime.h"
#include "core/Random.h"
#include "economy/Consumables.h"
#include "engine/base/Application.h"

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

// Lives from friends stand in a list of their own, so the wallet's count of them is free for these digits: 13
// of 4 bits each, which a server may also keep as floating point. 0 is nobody's, 1 stands after a device's
// first sending, then it goes up to 15 and back to 2.
constexpr Consumable sendings = Consumable::GatheredLife;
constexpr int places = 13;

constexpr std::chrono::milliseconds longestWay = std::chrono::seconds(10);
// Whoever tells an older wallet for longer than this has no other: it was restored from a backup.
constexpr std::chrono::milliseconds longestLag = std::chrono::hours(1);

// Nobody owns endless lives for longer. A server that knows of more was told by a device whose clock was
// ahead.
constexpr std::chrono::days longestTime{30};
// What neither the server has given nor anybody won or bought here counts for so much.
constexpr std::chrono::hours unprovenTime{36};

int DigitAt(const Online::ConsumablesInventory& wallet, int place)
{
    return static_cast<int>(CountOf(wallet.items, sendings) >> (4 * place) & 15);
}

// Towards a server that doesn't keep the count: has the wallet changed by just what was sent?
bool FitsWithoutCount(const SentConsumables& sent, const Online::ConsumablesInventory& wallet)
{
    return CountOf(wallet.items, sendings) == 0 && !sent.sent.items.empty() &&
           std::ranges::all_of(sent.sent.items,
                               [&](const auto& item)
                               {
                                   const auto& [consumable, amount] = item;
                                   return CountOf(wallet.items, consumable) ==
                                          CountOf(sent.server.items, consumable) + amount;
                               });
}

int Next(int digit)
{
    return digit == 15 ? 2 : digit + 1;
}

// Two devices that begin in the same moment shouldn't choose the same.
int ChoosePlace(const Online::ConsumablesInventory& wallet, Core::RandomSource& random)
{
    const int first = Core::PickIndex(random, places);
    for (int i = 0; i < places; ++i)
        if (const int place = (first + i) % places; DigitAt(wallet, place) == 0)
            return place;
    return first; // of a device that is hopefully gone
}

} // namespace

UnsentConsumables::UnsentConsumables(IMutableStorage<SyncConsumablesInventory>& delta,
                                     IMutableStorage<SentConsumables>& sent,
                                     const Core::IDateTimeProvider& clock, Core::RandomSource& random,
                                     const Engine::IApplication& application)
    : _delta(delta)
    , _sent(sent)
    , _clock(clock)
    , _random(random)
    , _application(application)
{
    LoadOrReset(_delta);
    LoadOrReset(_sent);
    _sent.Data().restored = _delta.Data();
}

bool UnsentConsumables::IsEmpty() const
{
    return _delta.Data().items.empty() && _delta.Data().temporalItems.empty();
}

bool UnsentConsumables::Has(Consumable consumable) const
{
    return _delta.Data().items.contains(consumable);
}

void UnsentConsumables::Add(Consumable consumable, std::int64_t amount)
{
    std::int64_t& unsent = _delta.Data().items[consumable];
    unsent = std::min(unsent + amount, MaxAmount(consumable));
    _delta.Save();
}

void UnsentConsumables::Spend(Consumable consumable, std::int64_t amount)
{
    const std::int64_t unsent = _delta.Data().items[consumable] -= amount;
    auto& needed = _sent.Data().needed;
    needed.insert_or_assign(consumable,
                            needed.contains(consumable) ? std::max(needed.at(consumable), -unsent) : -unsent);
    _delta.Save();
    _sent.Save();
}

void UnsentConsumables::AddTime(Consumable consumable, std::int64_t milliseconds)
{
    _delta.Data().temporalItems[consumable] += milliseconds;
    _delta.Save();
}

void UnsentConsumables::StartTime(Consumable consumable, std::int64_t milliseconds)
{
    const std::int64_t now = _clock.UtcNow().UnixMilliseconds();
    _delta.Data().temporalItems[consumable] = now + milliseconds;
    _delta.Save();
    _sent.Data().begun.insert_or_assign(consumable, now);
    _sent.Save();
}

std::int64_t UnsentConsumables::BeganAt(Consumable consumable, std::int64_t end) const
{
    const auto& begun = std::as_const(_sent).Data().begun;
    const auto found = begun.find(consumable);
    return found == begun.end() ? std::min(end, _clock.UtcNow().UnixMilliseconds()) : found->second;
}

void UnsentConsumables::Seed(Consumable consumable)
{
    _sent.Data().seeded.push_back(consumable);
    _sent.Save();
    Add(consumable, DefaultAmount(consumable));
}

// The server answers several questions at once, and a later answer may overtake an earlier one. Endless lives
// take two sendings in a row.
bool UnsentConsumables::IsOutdated(const Online::ConsumablesInventory& server) const
{
    const SentConsumables& sent = _sent.Data();
    const int digit = DigitAt(server, std::max(sent.place, 0)); // 0 where the server keeps no count
    const std::int64_t age = std::abs(_clock.UtcNow().UnixMilliseconds() - sent.sentAt);
    const bool isBehind = Next(digit) == sent.digit || Next(Next(digit)) == sent.digit;
    return sent.place >= 0 && digit > 0 && isBehind && age < longestLag.count();
}

Online::ConsumablesInventory UnsentConsumables::Merge(const Online::ConsumablesInventory& local,
                                                      const Online::ConsumablesInventory& server)
{
    if (IsOutdated(server))
        return local;
    Settle(server);
    LeaveOthersPlace();
    TakeBackSeeds(server);
    SentConsumables& sent = _sent.Data();
    sent.server = server;
    sent.isServerFresh = true;

    Online::ConsumablesInventory merged = server;
    merged.items.erase(sendings);
    for (auto& [consumable, count] : merged.items)
        count = std::max<std::int64_t>(count, 0);
    for (auto& [consumable, unsent] : _delta.Data().items)
    {
        std::int64_t& count = merged.items[consumable];
        // Spent here, and on another device too: the player owes nothing for it.
        if (const auto needed = sent.needed.find(consumable);
            needed != sent.needed.end() && needed->second > count)
            unsent += std::exchange(needed->second, count) - count;
        count = std::clamp<std::int64_t>(count + unsent, 0, MaxAmount(consumable));
    }
    Times known = local.temporalItems;
    for (auto& [consumable, time] : _delta.Data().temporalItems)
    {
        std::int64_t& expiry = merged.temporalItems[consumable];
        const std::int64_t noted = time;
        expiry = Prolong(consumable, time, expiry);
        if (time < noted) // while the clock was ahead
            known[consumable] -= noted - time;
    }
    _delta.Save();
    _sent.Save();
    if (Core::HasLostTime(_clock))
    {
        // Nothing tells which of the server's hours have run out long ago.
        merged.temporalItems = local.temporalItems;
        return merged;
    }
    MergeTimes(merged.temporalItems, known);
    // The server keeps what has run out, and nobody is to hear of it again.
    for (const auto& [consumable, expiry] : server.temporalItems)
        if (merged.temporalItems.at(consumable) <= _clock.UtcNow().UnixMilliseconds())
            merged.temporalItems.erase(consumable);
    return merged;
}

// A device whose clock was set forward must not bring years of lives with it.
void UnsentConsumables::MergeTimes(Times& merged, const Times& local) const
{
    const auto in = [now = _clock.UtcNow().UnixMilliseconds()](std::chrono::milliseconds time)
    { return now + time.count(); };
    for (auto& [consumable, expiry] : merged)
        if (expiry > in(longestTime))
            expiry = in(unprovenTime);
    for (const auto& [consumable, expiry] : local)
        merged[consumable] = std::max(merged[consumable], std::min(expiry, in(unprovenTime)));
}

// What began here while another device's time ran, begins when that ends: no hour is lost to the other. A
// moment still to come was noted while the clock was ahead.
std::int64_t UnsentConsumables::Prolong(Consumable consumable, std::int64_t& unsent, std::int64_t serversEnd)
{
    if (!SyncConsumablesInventory::IsEnd(unsent))
        return serversEnd + unsent;
    const std::int64_t began = BeganAt(consumable, unsent);
    const std::int64_t now = Core::HasLostTime(_clock) ? began : _clock.UtcNow().UnixMilliseconds();
    const std::int64_t begins = std::max(serversEnd, std::min(began, now));
    _sent.Data().begun.insert_or_assign(consumable, begins);
    return unsent += begins - began;
}

// The game was killed, or the connection broke, between a sending and its answer.
void UnsentConsumables::Settle(const Online::ConsumablesInventory& server)
{
    SentConsumables& sent = _sent.Data();
    const Online::ConsumablesInventory restored = std::exchange(sent.restored, {});
    const int digit = DigitAt(server, std::max(sent.place, 0));
    if (sent.place >= 0 && digit != sent.digit)
    {
        if (sent.isUnanswered && digit == Next(sent.digit))
            Remove(sent.sent);
        else if (sent.digit > 1 && digit > 1 && Next(digit) != sent.digit)
            Remove(restored); // sent while the disk was full, so it still held it
        else
            sent.place = -1; // the wallet began anew, or another device chose the same place
        sent.digit = digit;
    }
    else if (sent.isUnanswered && FitsWithoutCount(sent, server))
        Remove(sent.sent);
    else
        return; // it may still arrive, or this copy is older
    sent.isUnanswered = false;
    sent.sent = {};
}

// The device that the backup is from may go on counting there, and what it sends isn't what was unsent here.
// Older versions didn't note whose place it is.
void UnsentConsumables::LeaveOthersPlace()
{
    SentConsumables& sent = _sent.Data();
    const std::string device = _application.DeviceId();
    if (sent.device != device)
        sent.place = -1;
    sent.device = device;
}

void UnsentConsumables::Remove(const Online::ConsumablesInventory& sent)
{
    SyncConsumablesInventory& delta = _delta.Data();
    auto& needed = _sent.Data().needed;
    std::erase_if(_sent.Data().seeded,
                  [&sent](Consumable consumable) { return sent.items.contains(consumable); });
    for (const auto& [consumable, amount] : sent.items)
    {
        if ((delta.items[consumable] -= amount) == 0)
        {
            delta.items.erase(consumable);
            needed.erase(consumable);
        }
        else if (needed.contains(consumable))
            needed.at(consumable) += amount;
    }
    for (const auto& [consumable, time] : sent.temporalItems)
        RemoveTime(consumable, time);
}

void UnsentConsumables::RemoveTime(Consumable consumable, std::int64_t sent)
{
    const auto isEnd = SyncConsumablesInventory::IsEnd;
    std::int64_t& unsent = _delta.Data().temporalItems[consumable];
    // As long as the server's clock runs, the rest is added to it. Or else it begins there once more.
    const bool isRunning = isEnd(sent) && sent > _clock.UtcNow().UnixMilliseconds();
    if (unsent == sent || (isEnd(unsent) ? isRunning : !isEnd(sent)))
        unsent -= sent;
    if (!isEnd(unsent))
        _sent.Data().begun.erase(consumable);
    if (unsent == 0)
        _delta.Data().temporalItems.erase(consumable);
}

void UnsentConsumables::TakeBackSeeds(const Online::ConsumablesInventory& server)
{
    const std::vector<Consumable> seeded = _sent.Data().seeded;
    for (const Consumable consumable : seeded)
        if (server.items.contains(consumable))
            Remove({.items = {{consumable, DefaultAmount(consumable)}}});
}

std::optional<Online::ConsumablesInventory> UnsentConsumables::BeginSending()
{
    SentConsumables& sent = _sent.Data();
    // After a broken connection the last one may still arrive, and both would count.
    const std::int64_t now = _clock.UtcNow().UnixMilliseconds();
    const bool isOnItsWay = sent.isUnanswered && std::abs(now - sent.sentAt) < longestWay.count();
    if (!sent.isServerFresh || isOnItsWay)
        return {};
    // Debts from before a device asked what there is.
    for (const auto& [consumable, count] : sent.server.items)
        if (count < 0)
            _delta.Data().items[consumable] -= count;
    if (sent.place < 0)
    {
        sent.place = ChoosePlace(sent.server, _random);
        sent.digit = DigitAt(sent.server, sent.place);
    }
    BeginTimes(now);
    sent.sentAt = now;
    sent.isUnanswered = sent.isUnderWay = true;
    _delta.Save();
    _sent.Save();

    Online::ConsumablesInventory request = sent.sent;
    const std::int64_t step = Next(sent.digit) - sent.digit;
    request.items.insert_or_assign(sendings, step * (std::int64_t{1} << (4 * sent.place)));
    return request;
}

// The server takes the later one of two ends, but adds all lengths. So that two devices can begin in the same
// moment, each only sets the clock going, and adds the rest when it runs.
void UnsentConsumables::BeginTimes(std::int64_t now)
{
    auto& begun = _sent.Data().begun;
    for (auto& [consumable, time] : _delta.Data().temporalItems)
        if (const std::int64_t began = BeganAt(consumable, time);
            SyncConsumablesInventory::IsEnd(time) && began > now) // it runs already
        {
            time -= began;
            begun.erase(consumable);
        }
    _sent.Data().sent = _delta.Data();
    for (auto& [consumable, time] : _sent.Data().sent.temporalItems)
        if (SyncConsumablesInventory::IsEnd(time))
            time = std::min(time, now + longestWay.count());
}

void UnsentConsumables::EndSending(bool hasArrived, bool isInDoubt)
{
    SentConsumables& sent = _sent.Data();
    sent.isUnderWay = false;
    // What the server has refused must not be taken for arrived when another device counts in the same place.
    if (!hasArrived && !isInDoubt)
        sent.isUnanswered = false;
    // A copy that came meanwhile may have told already.
    if (!hasArrived || !std::exchange(sent.isUnanswered, false))
        return;
    Remove(sent.sent);
    sent.digit = Next(sent.digit);
    _delta.Save();
    _sent.Save();
}

} // namespace Vorsk::Shared

#pragma once

#include "core/storage/Storage.h"
#include "economy/Consumables.h"
#include "economy/InventoryRecords.h"

#include <cstdint>
#include <optional>

namespace Engine
{
class IApplication;
}

namespace Vorsk::Core
{
class IDateTimeProvider;
class RandomSource;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{

// What has changed here and the server doesn't know yet, and how it becomes one with what the server has.
//
// The server adds whatever it is sent, from every device of the player. So once another device has changed
// the same coins, no sum tells any more whether a sending without an answer has arrived. Each device
// therefore counts its sendings in the wallet itself, in a digit of its own of a count that the game has no
// use for.
class UnsentConsumables
{
public:
    UnsentConsumables(IMutableStorage<SyncConsumablesInventory>& delta,
                      IMutableStorage<SentConsumables>& sent, const Core::IDateTimeProvider& clock,
                      Core::RandomSource& random, const Engine::IApplication& application);

    bool IsEmpty() const;
    bool Has(Consumable consumable) const;

    void Add(Consumable consumable, std::int64_t amount);
    void Spend(Consumable consumable, std::int64_t amount);
    // The longer one runs already and is only added to.
    void AddTime(Consumable consumable, std::int64_t milliseconds);
    void StartTime(Consumable consumable, std::int64_t milliseconds);
    // For a new player, not for one who comes back on a new device.
    void Seed(Consumable consumable);

    // What the player owns, now that the server has told what it has.
    Online::ConsumablesInventory Merge(const Online::ConsumablesInventory& local,
                                       const Online::ConsumablesInventory& server);

    // What to send; nothing unless the server has told its copy since the last question, or while an earlier
    // sending may still arrive. It stays unsent until the server has taken it.
    void AskServer() { _sent.Data().isServerFresh = false; }
    std::optional<Online::ConsumablesInventory> BeginSending();
    // False once another player has signed in: then this is his wallet.
    bool IsSending() const { return _sent.Data().isUnderWay; }
    void EndSending(bool hasArrived, bool isInDoubt);
    // Of what was sent to begin, the rest should follow at once.
    bool HasTime() const { return !_delta.Data().temporalItems.empty(); }

private:
    using Times = decltype(Online::ConsumablesInventory::temporalItems);

    bool IsOutdated(const Online::ConsumablesInventory& server) const;
    void Settle(const Online::ConsumablesInventory& server);
    void LeaveOthersPlace();
    void MergeTimes(Times& merged, const Times& local) const;
    std::int64_t BeganAt(Consumable consumable, std::int64_t end) const;
    std::int64_t Prolong(Consumable consumable, std::int64_t& unsent, std::int64_t serversEnd);
    void BeginTimes(std::int64_t now);
    void RemoveTime(Consumable consumable, std::int64_t sent);
    void TakeBackSeeds(const Online::ConsumablesInventory& server);
    void Remove(const Online::ConsumablesInventory& sent);

    IMutableStorage<SyncConsumablesInventory>& _delta;
    IMutableStorage<SentConsumables>& _sent;
    const Core::IDateTimeProvider& _clock;
    Core::RandomSource& _random;
    const Engine::IApplication& _application;
};

} // namespace Vorsk::Shared

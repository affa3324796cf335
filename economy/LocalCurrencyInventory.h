#pragma once

#include "core/storage/RetryTimer.h"
#include "core/storage/Storage.h"
#include "economy/ICurrencyInventory.h"
#include "economy/InventoryRecords.h"
#include "economy/UnsentConsumables.h"
#include "engine/base/Completion.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/TaskScope.h"

#include <chrono>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Dorvik::Events
{
class Shared;
}

namespace Vorsk::Shared
{

class ILevelProgressionManager;

namespace Online
{
class IConnectionHandler;
}

// The wallet: the balance, what of it the server doesn't know yet, and the clocks that stand still. Nobody
// else changes them.
class LocalCurrencyInventory final : public ICurrencyInventory, public Engine::IFixedTickable
{
public:
    struct Parties
    {
        IMutableStorage<Online::ConsumablesInventory>& Balance;
        UnsentConsumables& Unsent;
        IMutableStorage<InventoryPauseData>& Pauses;
        Online::IConnectionHandler& Connection;
        const Core::IDateTimeProvider& Dates;
        Engine::FrameClock& Clock;
        Dorvik::Events::Shared& Tracking;
        const ILevelProgressionManager& Progression;
    };

    explicit LocalCurrencyInventory(const Parties& parties);

    void Deposit(Consumable consumable, std::int32_t amount, const std::string& reason) override;
    void Deposit(const ConsumableAmount& amount, const std::string& reason) override;
    bool CanWithdraw(Consumable consumable, std::int32_t amount) const override;
    bool Withdraw(Consumable consumable, std::int32_t amount, const std::string& reason) override;
    std::int32_t Amount(Consumable consumable) const override;
    ConsumableAmount::TimeSpan TimeLeft(Consumable consumable) const override;
    bool PauseBuff(Consumable consumable) override;
    bool ResumeBuff(Consumable consumable) override;
    Engine::Task<bool> FlushDelta() override;
    Engine::Task<bool> FlushAtOnce() override;
    void Seed() override;

    void FixedTick() override;

private:
    static constexpr std::chrono::seconds FlushThrottle{30};

    void Tell(Consumable consumable, std::int32_t after, std::int32_t before);
    void OnServersCopy();
    Engine::Task<> SendDeltaAsync();
    Engine::Task<bool> TrySendAsync();
    void DepositTime(const ConsumableAmount& amount, const std::string& reason);
    void Track(Consumable consumable, const char* transactionType, const std::string& reason,
               std::int64_t amount, std::int64_t duration, std::int64_t after);
    std::int64_t Now() const;

    const Parties _with;

    std::optional<Engine::DateTime> _lastFlush;
    std::optional<Engine::Completion<bool>> _flush; // under way
    RetryTimer _retry;
    Engine::Connection _connected;
    Engine::Connection _updated;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared

/*
 * Tells how many purchases the player has made, as the sum of what the server has confirmed and
 * what still waits to be reported. The offer managers read it through the interface. The
 * implementation keeps both parts in storages that it doesn't own, so these must outlive it.
 */
#pragma once

#include "core/storage/Outbox.h"
#include "core/storage/Storage.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "online/ProgressRecords.h"
#include "online/SocialRecords.h"

#include <cstdint>
#include <vector>

namespace Engine
{
struct StoreProduct;
}

namespace Vorsk::Shared
{

namespace Online
{
class IConnectionHandler;
class ICurrentUser;
class IRPCHandler;
} // namespace Online

// How often the player has bought something.
class IPurchaseHistoryManager
{
public:
    virtual ~IPurchaseHistoryManager() = default;

    Engine::Event<> OnPurchaseHistoryUpdated;

    // The server has told since the game started.
    virtual bool HistoryLoaded() const = 0;
    virtual std::int64_t NumPurchases() const = 0;
    virtual void AddPurchase(const Engine::StoreProduct& product) = 0;
};

class PurchaseHistoryManager final : public IPurchaseHistoryManager, public Engine::IStartable
{
public:
    // What the server hasn't confirmed.
    using Unreported = IMutableStorage<std::vector<Online::PurchaseEntry>>;

    PurchaseHistoryManager(IMutableStorage<Online::PurchaseHistory>& storage, Unreported& unreported,
                           Online::IRPCHandler& rpcHandler, const Online::ICurrentUser& user,
                           Online::IConnectionHandler& connection, Engine::FrameClock& clock);

    void Start() override;
    bool HistoryLoaded() const override { return _historyLoaded; }
    std::int64_t NumPurchases() const override
    {
        // With 3 confirmed and 2 waiting this is 5, so a purchase counts even before the server
        // has confirmed it.
        return _storage.Data().numPurchases + static_cast<std::int64_t>(_unreported.Data().size());
    }
    void AddPurchase(const Engine::StoreProduct& product) override;

private:
    // Taken by value, because the coroutine needs its own copy while it waits for the answer.
    Engine::Task<bool> ReportAsync(Online::PurchaseEntry purchase);

    IMutableStorage<Online::PurchaseHistory>& _storage;
    // The same storage that _reports works on.
    Unreported& _unreported;
    Online::IRPCHandler& _rpcHandler;
    const Online::ICurrentUser& _user;
    // Not stored, so every run begins with false.
    bool _historyLoaded = false;
    Engine::Connection _updated;
    // Declared last, so that it is destroyed before the members its callback uses.
    Outbox<Online::PurchaseEntry> _reports;
};

} // namespace Vorsk::Shared

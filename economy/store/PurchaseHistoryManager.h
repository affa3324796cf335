#pragma once

#include "core/storage/Storage.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "online/ProgressRecords.h"
#include "online/SocialRecords.h"

#include <cstdint>

namespace Engine
{
struct StoreProduct;
}

namespace Vorsk::Shared
{

namespace Online
{
class IRPCHandler;
}

// How often the player has bought something.
class IPurchaseHistoryManager
{
public:
    virtual ~IPurchaseHistoryManager() = default;

    Engine::Event<> OnPurchaseHistoryUpdated;

    // The server has told since the game started.
    virtual bool HistoryLoaded() const = 0;
    virtual std::int64_t NumPurchases() const = 0;
    virtual Engine::Task<> AddPurchase(Engine::StoreProduct product) = 0;
};

class PurchaseHistoryManager final : public IPurchaseHistoryManager, public Engine::IStartable
{
public:
    PurchaseHistoryManager(IMutableStorage<Online::PurchaseHistory>& storage,
                           Online::IRPCHandler& rpcHandler);

    void Start() override;
    bool HistoryLoaded() const override { return _historyLoaded; }
    std::int64_t NumPurchases() const override { return _storage.Data().numPurchases; }
    Engine::Task<> AddPurchase(Engine::StoreProduct product) override;

private:
    IMutableStorage<Online::PurchaseHistory>& _storage;
    Online::IRPCHandler& _rpcHandler;
    bool _historyLoaded = false;
    Engine::Connection _updated;
};

} // namespace Vorsk::Shared

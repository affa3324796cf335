#include "economy/store/PurchaseHistoryManager.h"

#include "engine/base/Store.h"
#include "online/IRPCHandler.h"

namespace Vorsk::Shared
{

PurchaseHistoryManager::PurchaseHistoryManager(IMutableStorage<Online::PurchaseHistory>& storage,
                                               Online::IRPCHandler& rpcHandler)
    : _storage(storage)
    , _rpcHandler(rpcHandler)
{
}

void PurchaseHistoryManager::Start()
{
    _updated = _storage.OnDataUpdated.Connect(
        [this](const auto&)
        {
            _historyLoaded = true;
            OnPurchaseHistoryUpdated.Raise();
        });
    LoadOrReset(_storage);
}

// The next copy of the server replaces the count.
Engine::Task<> PurchaseHistoryManager::AddPurchase(Engine::StoreProduct product)
{
    ++_storage.Data().numPurchases;
    co_await _rpcHandler.StoreService.Purchase(
        {static_cast<float>(product.Price), product.CurrencyCode, product.Receipt});
}

} // namespace Vorsk::Shared

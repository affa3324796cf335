/*
 * Counts what the player has bought and reports it to the server. AddPurchase hands an entry to
 * the outbox, which sends it through ReportAsync; a confirmed one is added to the stored count.
 */
#include "economy/store/PurchaseHistoryManager.h"

#include "engine/base/Store.h"
#include "online/IRPCHandler.h"
#include "online/SamePlayer.h"

#include <utility>

namespace Vorsk::Shared
{

PurchaseHistoryManager::PurchaseHistoryManager(IMutableStorage<Online::PurchaseHistory>& storage,
                                               Unreported& unreported, Online::IRPCHandler& rpcHandler,
                                               const Online::ICurrentUser& user,
                                               Online::IConnectionHandler& connection,
                                               Engine::FrameClock& clock)
    : _storage(storage)
    , _unreported(unreported)
    , _rpcHandler(rpcHandler)
    , _user(user)
    , _reports(unreported, connection, user, clock,
               [this](Online::PurchaseEntry purchase) { return ReportAsync(std::move(purchase)); })
{
}

void PurchaseHistoryManager::Start()
{
    _updated = _storage.OnDataUpdated.Connect(
        [this](const auto&)
        {
            // Set before the event, so that a listener who asks HistoryLoaded gets true.
            _historyLoaded = true;
            OnPurchaseHistoryUpdated.Raise();
        });
    LoadOrReset(_storage);
}

void PurchaseHistoryManager::AddPurchase(const Engine::StoreProduct& product)
{
    _reports.Add({static_cast<float>(product.Price), product.CurrencyCode, product.Receipt});
}

// The server knows by the receipt what it has heard before.
Engine::Task<bool> PurchaseHistoryManager::ReportAsync(Online::PurchaseEntry purchase)
{
    const auto answer = co_await Online::ForSamePlayer(_user, _rpcHandler.StoreService.Purchase(purchase));
    // An error leaves the count as it is, and false tells the outbox that this purchase isn't
    // confirmed.
    if (answer.HasError())
        co_return false;
    // NumPurchases adds this count to the unreported entries. With 3 and 1 it gives 4, and still 4
    // once the entry is gone and the count has risen.
    ++_storage.Data().numPurchases; // until the server tells it
    _storage.Save();
    co_return true;
}

} // namespace Vorsk::Shared

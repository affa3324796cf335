#include "economy/store/PurchaseHistoryManager.h"

#include "engine/base/Store.h"
#include "online/IRPCHandler.h"
#include "online/SamePlayer.h"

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
    , _retry(connection, clock, [this] { Report(); })
{
    LoadOrReset(_unreported);
    _connected = connection.OnConnected.Connect([this] { Report(); });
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

void PurchaseHistoryManager::AddPurchase(const Engine::StoreProduct& product)
{
    _unreported.Data().push_back({static_cast<float>(product.Price), product.CurrencyCode, product.Receipt});
    _unreported.Save();
    Report();
}

void PurchaseHistoryManager::Report()
{
    if (!_isReporting)
        _tasks.Start(ReportAsync());
}

// The server knows by the receipt what it has heard before.
Engine::Task<> PurchaseHistoryManager::ReportAsync()
{
    _isReporting = true;
    while (!_unreported.Data().empty())
    {
        const auto answer = co_await Online::ForSamePlayer(
            _user, _rpcHandler.StoreService.Purchase(_unreported.Data().front()));
        if (answer.HasError())
        {
            _retry.Start();
            break;
        }
        _unreported.Data().erase(_unreported.Data().begin());
        _unreported.Save();
        ++_storage.Data().numPurchases; // until the server tells it
        _storage.Save();
    }
    _isReporting = false;
}

} // namespace Vorsk::Shared

#pragma once

#include "economy/store/ProductCatalogue.h"
#include "engine/base/Completion.h"
#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "engine/base/Store.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Core
{
class IDateTimeProvider;
class IKeyValueStore;
} // namespace Vorsk::Core

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{

class ICurrencyInventory;
class IPurchaseHistoryManager;

namespace Online
{
class IConnectionHandler;
class ICurrentUser;
struct OnlineSettings;
} // namespace Online

// A purchase that was begun: the store sells prices, so it can't tell which product was meant.
struct OvrinProductTransaction
{
    Vorsk::Shared::OvrinProductId OvrinProductId{};
    std::string ProductId; // of the store
    std::int64_t UserId = 0;
    Engine::DateTime Begun{}; // the earliest moment when nobody knows
};
BOOST_DESCRIBE_STRUCT(OvrinProductTransaction, (), (OvrinProductId, ProductId, UserId, Begun))

// The latest ones.
struct Purchases
{
    std::vector<OvrinProductTransaction> Pending; // also those that have failed, as they may be paid later
    // Transactions whose goods were given, or receipts without one. The store may tell of them again.
    std::vector<std::string> Delivered;
};
BOOST_DESCRIBE_STRUCT(Purchases, (), (Pending, Delivered))

// Sells the products of the catalogue through the platform's store. What was paid is given once, to the
// account that paid, whenever the game is killed and however often the store answers: the goods and the note
// that they were given are saved together, and only then does the store hear of it.
class OvrinIAPManager
{
public:
    struct Parties
    {
        const OvrinProductCatalogue& Catalogue;
        ICurrencyInventory& Inventory;
        Engine::IStore& Store;
        Core::IKeyValueStore& Preferences;
        const Online::ICurrentUser& User;
        Online::IConnectionHandler& Connection;
        IPurchaseHistoryManager& History;
        Dorvik::Events::Meta& Tracking;
        const Core::IDateTimeProvider& Dates;
        const Online::OnlineSettings& Settings;
        Engine::FrameClock& Clock;
    };

    explicit OvrinIAPManager(const Parties& parties);

    // Answers whether the store is ready, after everything that was paid in earlier runs has been given. Does
    // nothing once it is; callers at the same time share one attempt.
    Engine::Task<bool> Init();
    // For windows that open, which wait no longer than two seconds. Answers whether the store has answered.
    Engine::Task<bool> InitSoon();

    // Answers whether the product was given. One purchase at a time; what is free can always be had.
    Engine::Task<bool> Purchase(const OvrinProduct& product);

    // What the store sells for this price; null while it isn't ready.
    const Engine::StoreProduct* FindStoreProduct(OvrinProductPrice price) const;

    // After every delivery.
    Engine::Event<const OvrinProduct&> OnSuccess;
    // A purchase can't begin because this one still waits to be paid. A parent may take days to allow it.
    Engine::Event<const OvrinProduct&> OnStillUnpaid;

private:
    Engine::Task<> OpenStoreAsync();
    Engine::Task<bool> DeliverAsync(Engine::StoreProduct paid);
    Engine::Task<> DeliverOpenPurchasesAsync();
    Engine::Task<> OnPaidAsync(Engine::StoreProduct paid);
    void OnFailed(Engine::StoreProduct product, Engine::PurchaseFailure reason);
    void ChangePlayer(std::int64_t player);
    void GivePayout(const OvrinProduct& product, const std::string& reason);
    bool MayBePaid(const OvrinProductTransaction& pending, const std::string& storeProductId) const;
    std::optional<std::size_t> FindPending(const std::string& storeProductId) const;
    void ForgetPending(const std::string& storeProductId);
    void TellOfUnpaid(const std::string& storeProductId);
    bool WasGiven(const Engine::StoreProduct& paid) const;
    // What it was for is lost with the game's data, and no other player waits for it.
    bool IsPaidAndForgotten(const Engine::StoreProduct& product) const;
    void EndPurchase(const std::string& storeProductId, bool isDelivered);
    void Track(const Engine::StoreProduct& product, OvrinProductId sku, int step, const char* name,
               std::string reason = {});
    void Save();

    const Parties _with;
    const std::string _storePackageId;

    std::int64_t _player; // whose wallet it is
    Purchases _purchases;
    std::set<std::string> _delivering; // as in Delivered
    bool _initialized = false;
    bool _wasOutOfReach = false;                             // and may be back with the connection
    std::optional<Engine::Completion<bool>> _initialisation; // under way

    struct RunningPurchase
    {
        std::string StoreProductId;
        Engine::Completion<bool> IsDelivered;
    };
    std::shared_ptr<RunningPurchase> _purchase;
    Engine::Connection _paid;
    Engine::Connection _failed;
    Engine::Connection _connected;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared

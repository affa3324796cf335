#pragma once

#include "core/storage/Storage.h"
#include "economy/store/ProductCatalogue.h"
#include "engine/base/DateTime.h"
#include "engine/base/Event.h"

#include <boost/describe/class.hpp>

#include <cstdint>

namespace Vorsk::Core
{
class IDateTimeProvider;
class LastKnownPlaySessionHandler;
} // namespace Vorsk::Core

namespace Vorsk::Shared
{

class ICurrencyInventory;
class ILevelProgressionManager;
class IPurchaseHistoryManager;

// An offer that runs out.
struct StoreOffer
{
    OvrinProductId ProductId{};
    Engine::DateTime Expires{};
    Engine::DateTime LastSeenPopup{};
    bool HasSeenPopup = false;
    std::int32_t PopupsShown = 0;
    std::int32_t Unused = 0; // bought, and still to be given

    bool IsExpired(const Engine::DateTime& now) const { return now > Expires; }
};
BOOST_DESCRIBE_STRUCT(StoreOffer, (), (ProductId, Expires, LastSeenPopup, HasSeenPopup, PopupsShown, Unused))

// One offer at a time, from a ladder of three: one ladder for players who never bought anything, one for
// those who did and are short of coins. What was bought closes the ladder for good.
class StoreOfferManager
{
public:
    StoreOfferManager(const ILevelProgressionManager& progression, const ICurrencyInventory& inventory,
                      IPurchaseHistoryManager& history, IMutableStorage<StoreOffer>& storage,
                      const Core::LastKnownPlaySessionHandler& sessions,
                      const Core::IDateTimeProvider& dateTimeProvider);

    // Starts the next offer when it is time. Null when none runs; after a purchase one without a product
    // does.
    const StoreOffer* GetCurrentOffer();
    void OfferPurchased();
    void DidShowPopupForOffer();

    Engine::Event<> OnStoreOfferUpdated;

private:
    void Refresh();

    const ILevelProgressionManager& _progression;
    const ICurrencyInventory& _inventory;
    IPurchaseHistoryManager& _history;
    IMutableStorage<StoreOffer>& _storage;
    const Core::LastKnownPlaySessionHandler& _sessions;
    const Core::IDateTimeProvider& _dateTimeProvider;
    Engine::Connection _historyUpdated;
};

} // namespace Vorsk::Shared

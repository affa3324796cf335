#pragma once

#include "economy/store/StoreOfferManager.h"

#include <vector>

namespace Vorsk::Shared
{

// Where an update comes from.
enum class CalledFromData : std::int32_t
{
    None = 0,
    Store = 1,
    World = 2,
    OutOfMoves = 3
};

// Offers for a moment: the bundle that rescues a level of a player who never bought anything and can't pay
// for more moves. It runs for a day, and then stays away for three.
class TimedOfferManger
{
public:
    TimedOfferManger(const ICurrencyInventory& inventory, const IPurchaseHistoryManager& history,
                     IMutableStorage<std::vector<StoreOffer>>& storage,
                     const Core::IDateTimeProvider& dateTimeProvider);

    void UpdateAllOffers(CalledFromData calledFromData);

    // These throw an IndexOutOfRangeError for a product that is never offered this way.
    bool CanShowBundle(OvrinProductId id) const;
    Engine::DateTime GetExpirationDate(OvrinProductId id) const;

    // Ends the offer of a product that was paid, whenever that was. Its moves are kept for a level.
    void OnDelivered(const OvrinProduct& product);
    // Whether there are some to give.
    bool TryUseRescueBundle();

private:
    void DisableRescueBundle();
    StoreOffer& Offer(OvrinProductId id) const;

    const ICurrencyInventory& _inventory;
    const IPurchaseHistoryManager& _history;
    IMutableStorage<std::vector<StoreOffer>>& _storage;
    const Core::IDateTimeProvider& _dateTimeProvider;
};

} // namespace Vorsk::Shared

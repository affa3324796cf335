/*
 * Runs the rescue bundle as an offer that lasts a day and then rests for three. UpdateAllOffers
 * starts it when a player without purchases is out of moves and short of coins, and ends it once
 * it has expired; a delivery ends it too and adds a bundle to use. One date serves both phases:
 * the product is set while the offer runs and None while it rests.
 */
#include "economy/store/TimedOfferManger.h"

#include "core/DateTimeProvider.h"
#include "core/LostTime.h"
#include "economy/ICurrencyInventory.h"
#include "economy/store/PurchaseHistoryManager.h"
#include "economy/store/StaggeredEgpSettings.h"
#include "engine/base/Errors.h"

#include <algorithm>
#include <array>
#include <chrono>

namespace Vorsk::Shared
{

namespace
{

// The stored offers are in this order.
constexpr std::array products = {OvrinProductId::RescueBundle1};

constexpr std::chrono::days duration{1};
// Longer than duration, so the limit in UpdateAllOffers doesn't cut a running offer short.
constexpr std::chrono::days pause{3};

} // namespace

TimedOfferManger::TimedOfferManger(const ICurrencyInventory& inventory,
                                   const IPurchaseHistoryManager& history,
                                   IMutableStorage<std::vector<StoreOffer>>& storage,
                                   const Core::IDateTimeProvider& dateTimeProvider)
    : _inventory(inventory)
    , _history(history)
    , _storage(storage)
    , _dateTimeProvider(dateTimeProvider)
{
    LoadOrReset(_storage);
}

// Const, yet it hands out a reference for writing and may itself extend and save the storage.
StoreOffer& TimedOfferManger::Offer(OvrinProductId id) const
{
    const auto place = static_cast<std::size_t>(std::ranges::find(products, id) - products.begin());
    if (place == products.size())
        throw Engine::IndexOutOfRangeError("The product is never offered for a time");
    // A new player has none yet, also when another one played here before.
    std::vector<StoreOffer>& offers = _storage.Data();
    if (offers.size() < products.size())
    {
        const auto epoch = Engine::DateTime::FromUnixMilliseconds(0);
        // An expiry in 1970 has long passed, so a new entry can start at once.
        offers.resize(products.size(), {.Expires = epoch, .LastSeenPopup = epoch});
        _storage.Save();
    }
    return offers[place];
}

void TimedOfferManger::UpdateAllOffers(CalledFromData calledFromData)
{
    if (Core::HasLostTime(_dateTimeProvider))
        return;
    const Engine::DateTime now = _dateTimeProvider.UtcNow();
    StoreOffer& rescue = Offer(OvrinProductId::RescueBundle1);
    rescue.Expires = std::min(rescue.Expires, now + pause); // a clock that was set back must not hold it up
    if (!rescue.IsExpired(now))
        return;
    // The first price for going on is 900 coins: with 899 the bundle is needed, with 900 it isn't.
    const bool isNeeded = calledFromData == CalledFromData::OutOfMoves && _history.NumPurchases() == 0 &&
                          !_inventory.CanWithdraw(Consumable::Coin, StaggeredEgpSettings::Get(0).Cost);
    // An offer that ran out gets its rest first, even if it is needed right now.
    if (rescue.ProductId == OvrinProductId::RescueBundle1)
        DisableRescueBundle();
    else if (isNeeded)
    {
        rescue.ProductId = OvrinProductId::RescueBundle1;
        rescue.Expires = now + duration;
        _storage.Save();
    }
}

bool TimedOfferManger::CanShowBundle(OvrinProductId id) const
{
    const StoreOffer& offer = Offer(id);
    // The date alone won't do, as it lies ahead during the rest too.
    return offer.ProductId != OvrinProductId::None && !offer.IsExpired(_dateTimeProvider.UtcNow());
}

Engine::DateTime TimedOfferManger::GetExpirationDate(OvrinProductId id) const
{
    // While the offer rests, this is the end of the rest.
    return Offer(id).Expires;
}

void TimedOfferManger::OnDelivered(const OvrinProduct& product)
{
    if (product.Id != OvrinProductId::RescueBundle1)
        return;
    // Saved by DisableRescueBundle, together with the end of the offer.
    ++Offer(product.Id).Unused;
    DisableRescueBundle();
}

bool TimedOfferManger::TryUseRescueBundle()
{
    StoreOffer& offer = Offer(OvrinProductId::RescueBundle1);
    if (offer.Unused <= 0)
        return false;
    --offer.Unused;
    _storage.Save();
    return true;
}

// It was bought, or has run out.
void TimedOfferManger::DisableRescueBundle()
{
    StoreOffer& offer = Offer(OvrinProductId::RescueBundle1);
    offer.ProductId = OvrinProductId::None;
    // Counted from now and not from the old expiry: an offer that ended on Monday and is noticed
    // on Wednesday rests until Saturday. Unused is left alone, so a bought bundle outlasts this.
    offer.Expires = _dateTimeProvider.UtcNow() + pause;
    _storage.Save();
}

} // namespace Vorsk::Shared

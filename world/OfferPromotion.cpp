/*
 * Opens at most one offer, once the store is ready and if the home screen is still free after that
 * wait. The chain of endless offers goes first, and returns before the store offer is looked at.
 */
#include "world/OfferPromotion.h"

#include "core/DateTimeProvider.h"
#include "economy/shop/EndlessOffersController.h"
#include "economy/shop/StoreOfferController.h"
#include "economy/store/EndlessOffersManager.h"
#include "economy/store/OvrinIAPManager.h"
#include "economy/store/StoreOfferManager.h"
#include "world/yard/HomeScreenView.h"

namespace Vorsk::World
{

Engine::Task<> OfferPromotion::ShowNewOfferAsync()
{
    if (!co_await _with.Store.InitSoon() || !_with.HomeScreen.IsFree())
        co_return;
    if (_with.EndlessOffers.CurrentOfferIndex() == 0 && !_with.EndlessOffers.HasShowedPopup() &&
        _with.EndlessOffers.CanShowIcon())
    {
        // Noted before it opens, so a later call falls through to the store offer.
        _with.EndlessOffers.DidShowPopup();
        co_return _with.ChainController.OnEventIconClicked();
    }
    constexpr int showings = 2;
    const Shared::StoreOffer* offer = _with.StoreOffers.GetCurrentOffer();
    // An offer shown 0 or 1 times opens, one shown twice does not.
    if (offer && offer->ProductId != Shared::OvrinProductId::None &&
        !offer->IsExpired(_with.Dates.UtcNow()) && offer->PopupsShown < showings)
        _with.OfferController.ShowOffer();
}

} // namespace Vorsk::World

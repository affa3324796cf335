#include "world/OfferPromotion.h"

#include "core/DateTimeProvider.h"
#include "economy/shop/EndlessOffersController.h"
#include "economy/shop/StoreOfferController.h"
#include "economy/store/EndlessOffersManager.h"
#include "economy/store/StoreOfferManager.h"

namespace Vorsk::World
{

void OfferPromotion::ShowNewOffer()
{
    if (_chain.CurrentOfferIndex() == 0 && !_chain.HasShowedPopup() && _chain.CanShowIcon())
    {
        _chain.DidShowPopup();
        return _chainController.OnEventIconClicked();
    }
    constexpr int showings = 2;
    const Shared::StoreOffer* offer = _offers.GetCurrentOffer();
    if (offer && offer->ProductId != Shared::OvrinProductId::None && !offer->IsExpired(_dates.UtcNow()) &&
        offer->PopupsShown < showings)
        _offerController.OnOfferEventIconClicked();
}

} // namespace Vorsk::World

#pragma once

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{
class EndlessOffersController;
class EndlessOffersManager;
class StoreOfferController;
class StoreOfferManager;

// An offer that is new shows itself when the game is opened. At most one does.
class OfferPromotion
{
public:
    OfferPromotion(EndlessOffersManager& chain, EndlessOffersController& chainController,
                   StoreOfferManager& offers, StoreOfferController& offerController,
                   const Core::IDateTimeProvider& dates)
        : _chain(chain)
        , _chainController(chainController)
        , _offers(offers)
        , _offerController(offerController)
        , _dates(dates)
    {
    }

    void ShowNewOffer();

private:
    EndlessOffersManager& _chain;
    EndlessOffersController& _chainController;
    StoreOfferManager& _offers;
    StoreOfferController& _offerController;
    const Core::IDateTimeProvider& _dates;
};

} // namespace Vorsk::Shared

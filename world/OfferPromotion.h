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
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// An offer that is new shows itself when the game is opened. At most one does.
class OfferPromotion
{
public:
    OfferPromotion(Shared::EndlessOffersManager& chain, Shared::EndlessOffersController& chainController,
                   Shared::StoreOfferManager& offers, Shared::StoreOfferController& offerController,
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
    Shared::EndlessOffersManager& _chain;
    Shared::EndlessOffersController& _chainController;
    Shared::StoreOfferManager& _offers;
    Shared::StoreOfferController& _offerController;
    const Core::IDateTimeProvider& _dates;
};

} // namespace Vorsk::World

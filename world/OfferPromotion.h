#pragma once

#include "engine/base/Task.h"

namespace Vorsk::Core
{
class IDateTimeProvider;
}

namespace Vorsk::Shared
{
class EndlessOffersController;
class EndlessOffersManager;
class OvrinIAPManager;
class StoreOfferController;
class StoreOfferManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeScreenView;

// An offer that is new shows itself when the game is opened. At most one does.
class OfferPromotion
{
public:
    struct Parties
    {
        Shared::OvrinIAPManager& Store;
        Shared::EndlessOffersManager& EndlessOffers;
        Shared::EndlessOffersController& ChainController;
        Shared::StoreOfferManager& StoreOffers;
        Shared::StoreOfferController& OfferController;
        const HomeScreenView& HomeScreen;
        const Core::IDateTimeProvider& Dates;
    };

    explicit OfferPromotion(const Parties& parties)
        : _with(parties)
    {
    }

    // Ends when the offer is open. A store that takes long, or a player who has begun something, gets none.
    Engine::Task<> ShowNewOfferAsync();

private:
    const Parties _with;
};

} // namespace Vorsk::World

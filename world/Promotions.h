#pragma once

#include "engine/base/Task.h"

namespace Vorsk::Shared
{
class IFeatureUnlockManager;
class ILevelProgressionManager;
struct GameToWorldContext;

namespace Online
{
class IConnectionHandler;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class EventPromoterController;
class EventStartPromotion;
class HomeScreenView;
class OfferPromotion;
class RateUsManager;

// What the game would like to tell who has come home: an event after a won level, else an offer, and that he
// might rate it.
class Promotions
{
public:
    Promotions(const Shared::IFeatureUnlockManager& features,
               const Shared::ILevelProgressionManager& progression, EventStartPromotion& eventStarts,
               EventPromoterController& events, OfferPromotion& offers, RateUsManager& rateUs,
               const HomeScreenView& home, const Shared::Online::IConnectionHandler& connection)
        : _features(features)
        , _progression(progression)
        , _eventStarts(eventStarts)
        , _events(events)
        , _offers(offers)
        , _rateUs(rateUs)
        , _home(home)
        , _connection(connection)
    {
    }

    Engine::Task<> ShowAsync(const Shared::GameToWorldContext& level);

private:
    Engine::Task<> PromoteAsync(const Shared::GameToWorldContext& level);

    const Shared::IFeatureUnlockManager& _features;
    const Shared::ILevelProgressionManager& _progression;
    EventStartPromotion& _eventStarts;
    EventPromoterController& _events;
    OfferPromotion& _offers;
    RateUsManager& _rateUs;
    const HomeScreenView& _home;
    const Shared::Online::IConnectionHandler& _connection;
};

} // namespace Vorsk::World

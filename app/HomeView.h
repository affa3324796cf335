#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "levelstart/LifeBarView.h"
#include "levelstart/PlayButtonView.h"
#include "people/pets/PetClick.h"
#include "shop/EndlessOffersView.h"
#include "shop/ShopOfferPopupView.h"
#include "ui/views/CoinCounterView.h"
#include "ui/views/EventIconView.h"

#include <boost/describe/class.hpp>

#include <cstdint>

namespace Vorsk::Shared
{

// The yard in front of the house: what the player owns, and the way into the next level.
class HomeView : public Engine::Component
{
public:
    Engine::Ref<LifeBarView> Lives;
    Engine::Ref<CoinCounterView> Coins;
    Engine::Ref<PlayButtonView> Play;
    Engine::Ref<PetClick> Pet; // where it stands
    Engine::Ref<OfferEventIconView> StoreOfferIcon;
    Engine::Ref<ShopOfferPopupView> StoreOffer;
    Engine::Ref<OfferEventIconView> EndlessOffersIcon;
    Engine::Ref<EndlessOffersView> EndlessOffers;

    // The number runs to a new one.
    void ShowCoins(std::int32_t coins);

    void OnUpdate() override;

private:
    std::int32_t _coins = -1;
    float _shownCoins = 0;
};
BOOST_DESCRIBE_STRUCT(HomeView, (),
                      (Lives, Coins, Play, Pet, StoreOfferIcon, StoreOffer, EndlessOffersIcon, EndlessOffers))

} // namespace Vorsk::Shared

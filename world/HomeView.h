#pragma once

#include "economy/shop/EndlessOffersView.h"
#include "economy/shop/ShopOfferPopupView.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Tween.h"
#include "levels/start/LifeBarView.h"
#include "levels/start/PlayButtonView.h"
#include "people/pets/PetClick.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/views/CoinCounterView.h"
#include "ui/views/EventIconView.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <optional>

namespace Vorsk::Audio
{
class IAudioService;
}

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
    Engine::Ref<CanvasEffectPlayer> Effects;

    // The number runs to a new one.
    void ShowCoins(std::int32_t coins);
    // So many are only on their way home: the counter leaves them out until they have flown to it.
    void ExpectCoins(std::int32_t coins) { _expectedCoins = coins; }
    Engine::Task<> BringCoinsAsync();

    void Construct(Audio::IAudioService& audio) { _audio = &audio; }
    void OnUpdate() override;

private:
    float CoinsAtHome() const;
    void LandCoin();

    Audio::IAudioService* _audio = nullptr;
    std::optional<Engine::Tween> _punch; // of the counter
    int _flyingCoins = 0;
    std::int32_t _expectedCoins = 0; // each that flies stands for some of them
    std::int32_t _coins = -1;
    float _shownCoins = 0;
};
BOOST_DESCRIBE_STRUCT(HomeView, (),
                      (Lives, Coins, Play, Pet, StoreOfferIcon, StoreOffer, EndlessOffersIcon, EndlessOffers,
                       Effects))

} // namespace Vorsk::Shared

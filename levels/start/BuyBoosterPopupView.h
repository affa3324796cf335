#pragma once

#include "economy/CoinPrices.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Localization.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

#include <array>
#include <cstdint>

namespace Vorsk::Dorvik::Events
{
class Meta;
}

namespace Vorsk::Shared
{

class ICurrencyInventory;
class IShopController;
class PlayPopupView;
class Popup;
struct UISpriteLookup;

// Sells three of a booster for coins, before a level and in it: levelstart/BuyBoosterPopup.
class BuyBoosterPopupView : public Engine::Component
{
public:
    static constexpr std::int32_t Amount = 3;

    Engine::Ref<ButtonView> purchaseButton;
    Engine::Ref<ButtonView> closeButton;
    Engine::Ref<Engine::Text> priceLabel;
    Engine::Ref<Engine::Image> boosterToBuyImage;
    Engine::Ref<Engine::LocalizedText> boosterToBuyImageText;

    // Set it before the popup is shown.
    Consumable BoosterToBuy = Consumable::PreGameBooster1;
    // After a purchase, when the popup has gone. Each showing begins without listeners: connect after Show,
    // or in what awaits it.
    Engine::Event<Consumable> BoosterBuyCompleted;

    // Ends when it is hidden.
    Engine::Task<> Show(bool animate);
    void Hide();

    void Construct(ICurrencyInventory& inventory, PlayPopupView& playPopup, IShopController& shopController,
                   const UISpriteLookup& sprites, Dorvik::Events::Meta& meta);
    void OnCreate() override;

private:
    void Buy();
    void Track(const char* interaction);

    ICurrencyInventory* _inventory = nullptr;
    PlayPopupView* _playPopup = nullptr;
    IShopController* _shopController = nullptr;
    const UISpriteLookup* _sprites = nullptr;
    Dorvik::Events::Meta* _meta = nullptr;
    Engine::Ref<Popup> _popup;
    std::int32_t _price = CoinPrices::GetBoosters(BoosterToBuy);
    std::array<Engine::Connection, 2> _clicks;
};
BOOST_DESCRIBE_STRUCT(BuyBoosterPopupView, (),
                      (purchaseButton, closeButton, priceLabel, boosterToBuyImage, boosterToBuyImageText))

} // namespace Vorsk::Shared

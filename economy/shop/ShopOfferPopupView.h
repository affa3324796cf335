#pragma once

#include "economy/store/ProductCatalogue.h"
#include "engine/base/DateTime.h"
#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "online/PlayerRecords.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/CountdownText.h"
#include "ui/views/RewardItemView.h"

#include <boost/describe/class.hpp>

#include <array>
#include <optional>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

class OvrinProductViewFactory;
class PetFactory;

struct ShopOfferPopupViewLayout
{
    Engine::Ref<Engine::Text> coinAmountText;
    std::vector<Engine::Ref<RewardItemView>> rewardItemViews;
};
BOOST_DESCRIBE_STRUCT(ShopOfferPopupViewLayout, (), (coinAmountText, rewardItemViews))

// The offer of the moment, with the player's pet beside it: shop/OfferPopup.
class ShopOfferPopupView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> petContainer;
    Engine::Ref<Engine::Text> titleText;
    Engine::Ref<ButtonView> closeButton;
    Engine::Ref<CountdownText> countdownText;
    std::vector<ShopOfferPopupViewLayout> layouts; // the second one for more than four things
    Engine::Ref<Engine::Text> discountLabel;
    Engine::Ref<ButtonView> purchaseButton;

    Engine::Event<const OvrinProduct&> OnPurchaseClicked;

    // The same product again changes nothing.
    void Setup(const OvrinProduct& product, Engine::DateTime expires,
               const std::optional<Online::PlayerPet>& playerPet);
    // Which may have got another coat since.
    void DressPet(const Online::PlayerPet& playerPet);
    void SetPrice(const std::string& text) { purchaseButton->SetButtonLabel(text); }
    void Show();
    void Hide();

    void Construct(const PetFactory& pets, const OvrinProductViewFactory& products)
    {
        _pets = &pets;
        _products = &products;
    }
    void OnCreate() override;

private:
    const PetFactory* _pets = nullptr;
    const OvrinProductViewFactory* _products = nullptr;
    const OvrinProduct* _product = nullptr;
    Engine::Ref<Engine::Object> _pet;
    std::array<Engine::Connection, 2> _clicks;
};
BOOST_DESCRIBE_STRUCT(ShopOfferPopupView, (),
                      (petContainer, titleText, closeButton, countdownText, layouts, discountLabel,
                       purchaseButton))

} // namespace Vorsk::Shared

#include "economy/shop/ShopOfferPopupView.h"

#include "economy/shop/OvrinProductViewFactory.h"
#include "engine/stage/Object.h"
#include "people/pets/PetFactory.h"
#include "ui/popups/Popup.h"
#include "ui/screen/ExtensionMethods.h"

namespace Vorsk::Shared
{

namespace
{

constexpr std::size_t mostThingsInSmallLayout = 4;

} // namespace

void ShopOfferPopupView::OnCreate()
{
    _clicks = {closeButton->AddListener([this] { Hide(); }),
               purchaseButton->AddListener([this] { OnPurchaseClicked.Raise(*_product); })};
}

void ShopOfferPopupView::Setup(const OvrinProduct& product, Engine::DateTime expires,
                               const std::optional<Online::PlayerPet>& playerPet)
{
    if (_product && _product->Id == product.Id)
        return;
    _product = &product;
    if (_pet)
        _pet->Destroy();
    if (Engine::Object* pet = playerPet ? _pets->GetUIPet(*playerPet, petContainer->Owner()) : nullptr)
    {
        pet->Get<Engine::Rect>().Stretch();
        _pet = *pet;
    }
    discountLabel->Owner().Parent()->SetActive(false);
    countdownText->SetExpireDateTime(expires);
    titleText->Content = _products->GetName(product);

    const std::size_t chosen = product.Payout.size() > mostThingsInSmallLayout ? 1 : 0;
    for (std::size_t layout = 0; layout < layouts.size(); ++layout)
        layouts[layout].coinAmountText->Owner().Parent()->SetActive(layout == chosen);
    const ShopOfferPopupViewLayout& layout = layouts[chosen];
    layout.coinAmountText->Content = WithThousandsApart(CoinsOf(product));
    for (const auto& item : layout.rewardItemViews)
        item->Owner().SetActive(false);
    std::size_t index = 0;
    for (const ConsumableAmount& amount : product.Payout)
        if (amount.Consumable != Consumable::Coin)
        {
            RewardItemView& item = *layout.rewardItemViews[index++];
            item.Owner().SetActive(true);
            _products->Icons().CreateIcon(item, amount);
        }
}

void ShopOfferPopupView::DressPet(const Online::PlayerPet& playerPet)
{
    if (_pet)
        _pet->Get<PetColorPattern>().SetColorAndPattern(playerPet.colorId, playerPet.patternId);
}

void ShopOfferPopupView::Show()
{
    Owner().Get<Popup>().Show();
}

void ShopOfferPopupView::Hide()
{
    Owner().Get<Popup>().Hide();
}

} // namespace Vorsk::Shared

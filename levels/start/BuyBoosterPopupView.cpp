/*
 * Sells a fixed number of one booster for coins in a popup. Show reads BoosterToBuy for the price,
 * the picture and the name; Buy then compares the balance with that price, moves boosters and
 * coins, and hides the popup. For a booster that isn't used inside a level it also updates the
 * play popup and brings it back. The purchase is announced at the very end.
 */
#include "levels/start/BuyBoosterPopupView.h"

#include "analytics/events/Meta.h"
#include "economy/ICurrencyInventory.h"
#include "engine/stage/Object.h"
#include "levels/start/PlayPopupView.h"
#include "ui/popups/Popup.h"
#include "ui/screen/ExtensionMethods.h"
#include "ui/screen/Navigation.h"

#include <algorithm>

namespace Vorsk::Shared
{

namespace
{

constexpr const char* reason = "buy_pregamebooster";

const char* GetNameKey(Consumable booster)
{
    switch (booster)
    {
    case Consumable::InGameBooster1:
        return "Name_InGameBooster1";
    case Consumable::InGameBooster2:
        return "Name_InGameBooster2";
    case Consumable::InGameBooster3:
        return "Name_InGameBooster3";
    case Consumable::InGameBooster4:
        return "Name_InGameBooster4";
    case Consumable::PreGameBooster1:
        return "Name_PreGameBooster1Description";
    case Consumable::PreGameBooster2:
        return "Name_PreGameBooster2Description";
    // Whatever has no case above gets the name of the third pre-game booster, so a new consumable
    // needs a case of its own.
    default:
        return "Name_PreGameBooster3Description";
    }
}

} // namespace

void BuyBoosterPopupView::Construct(ICurrencyInventory& inventory, PlayPopupView& playPopup,
                                    IShopController& shopController, const UISpriteLookup& sprites,
                                    Dorvik::Events::Meta& meta)
{
    _inventory = &inventory;
    _playPopup = &playPopup;
    _shopController = &shopController;
    _sprites = &sprites;
    _meta = &meta;
}

void BuyBoosterPopupView::OnCreate()
{
    _popup = Owner().Get<Popup>();
    _clicks = {purchaseButton->AddListener([this] { Buy(); }), closeButton->AddListener(
                                                                   [this]
                                                                   {
                                                                       Track("Closed");
                                                                       Hide();
                                                                   })};
}

void BuyBoosterPopupView::Track(const char* interaction)
{
    _meta->UiInteraction("BuyPreGameBoosterPopup", interaction);
}

Engine::Task<> BuyBoosterPopupView::Show(bool)
{
    // Kept for Buy, so that the coins taken match the price on the label.
    _price = CoinPrices::GetBoosters(BoosterToBuy);
    Track("Opened");
    BoosterBuyCompleted.Clear();
    // A purchase in an earlier showing has left this true.
    _popup->StaysInTheWay = false;
    priceLabel->Content = WithThousandsApart(_price);
    boosterToBuyImage->Picture = _sprites->RequestSprite(BoosterToBuy);
    boosterToBuyImageText->String.Key = GetNameKey(BoosterToBuy);
    return _popup->ShowUntilHiddenAsync();
}

void BuyBoosterPopupView::Buy()
{
    // Without enough coins nothing is sold: the shop starts instead, and this popup isn't hidden
    // here.
    if (!_inventory->CanWithdraw(Consumable::Coin, _price))
        return _shopController->Start(true, true);
    // Copied first, because BoosterToBuy is public and may be set anew while the calls below run.
    const Consumable booster = BoosterToBuy;
    Track("Accepted");
    _inventory->Deposit(booster, Amount, reason);
    _inventory->Withdraw(Consumable::Coin, _price, reason);
    // Set before Hide, so that the popup already has it when it closes.
    _popup->StaysInTheWay = true;
    Hide();
    // Membership of the in-game group decides: InGameBooster1 skips this block, PreGameBooster1
    // enters it. The amount is read after the deposit, so it includes the boosters just bought.
    if (std::ranges::find(CurrencyGroup::InGameBoosters, booster) == CurrencyGroup::InGameBoosters.end())
    {
        _playPopup->SetBoosterAmount(booster, _inventory->Amount(booster));
        _playPopup->ShowFromPreLevelBooster();
    }
    // Raised last, so listeners find the coins and boosters already moved.
    BoosterBuyCompleted.Raise(booster);
}

void BuyBoosterPopupView::Hide()
{
    _popup->Hide();
}

} // namespace Vorsk::Shared

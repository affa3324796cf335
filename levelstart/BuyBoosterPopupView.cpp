/*
 * Sells a booster for coins in a popup. The caller sets BoosterToBuy and calls Show, which fills
 * in the offer and returns a task that lasts until the popup is hidden. A tap on the purchase
 * button leads to Buy, which books the trade, hides the popup, and raises BoosterBuyCompleted.
 * Without enough coins it opens the shop instead.
 */
#include "levelstart/BuyBoosterPopupView.h"

#include "analytics/events/Meta.h"
#include "economy/ICurrencyInventory.h"
#include "engine/stage/Object.h"
#include "levelstart/PlayPopupView.h"
#include "ui/popups/Popup.h"
#include "ui/screen/Navigation.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>

namespace Vorsk::Shared
{

namespace
{

constexpr const char* reason = "buy_pregamebooster";

struct BoosterOffer
{
    Consumable Booster;
    // In coins, for the whole purchase: Buy takes it once and gives Amount boosters.
    std::int32_t Price;
    const char* NameKey;
};
constexpr BoosterOffer offers[] = {{Consumable::InGameBooster1, 1900, "Name_InGameBooster1"},
                                   {Consumable::InGameBooster2, 3900, "Name_InGameBooster2"},
                                   {Consumable::InGameBooster3, 3900, "Name_InGameBooster3"},
                                   {Consumable::InGameBooster4, 1900, "Name_InGameBooster4"},
                                   {Consumable::PreGameBooster1, 900, "Name_PreGameBooster1Description"},
                                   {Consumable::PreGameBooster2, 1500, "Name_PreGameBooster2Description"},
                                   {Consumable::PreGameBooster3, 1900, "Name_PreGameBooster3Description"}};

// Throws for a booster that has no row in the table, so whatever is put on sale needs one.
const BoosterOffer& FindOffer(Consumable booster)
{
    const auto* const found = std::ranges::find(offers, booster, &BoosterOffer::Booster);
    if (found == std::end(offers))
        throw Engine::ArgumentError("This booster can't be bought.");
    return *found;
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
    // Looked up first, so that an unknown booster throws before anything on the popup has changed.
    const BoosterOffer& offer = FindOffer(BoosterToBuy);
    purchaseButton->SelfButton().SetEnabled(false);
    Track("Opened");
    BoosterBuyCompleted.Clear();
    _price = offer.Price;
    priceLabel->Content = std::to_string(_price);
    boosterToBuyImage->Picture = _sprites->RequestSprite(BoosterToBuy);
    boosterToBuyImageText->String.Key = offer.NameKey;
    // Ends a wait left over from an earlier showing, which could otherwise enable the button too
    // soon.
    _opening.End();
    _opening.Start(AcceptClicksSoonAsync());
    return _popup->ShowUntilHiddenAsync();
}

// The tap that has opened it must not buy.
Engine::Task<> BuyBoosterPopupView::AcceptClicksSoonAsync()
{
    co_await Clock().DelayAsync(std::chrono::milliseconds(250));
    purchaseButton->SelfButton().SetEnabled(true);
}

void BuyBoosterPopupView::Buy()
{
    // With 800 coins and a price of 900 the shop starts and nothing is booked. The popup isn't
    // hidden here and its button stays enabled, so the player can try again.
    if (!_inventory->CanWithdraw(Consumable::Coin, _price))
        return _shopController->Start(true, true);
    // Copied, so that the steps below agree on one booster even if a listener or the play popup
    // sets BoosterToBuy anew.
    const Consumable booster = BoosterToBuy;
    Track("Accepted");
    _inventory->Deposit(booster, Amount, reason);
    _inventory->Withdraw(Consumable::Coin, _price, reason);
    Hide();
    // Boosters outside the in-game group are chosen in the play popup, so it gets the new amount
    // before it is shown again.
    if (std::ranges::find(CurrencyGroup::InGameBoosters, booster) == CurrencyGroup::InGameBoosters.end())
    {
        _playPopup->SetBoosterAmount(booster, _inventory->Amount(booster));
        _playPopup->ShowFromPreLevelBooster();
    }
    // Raised last: listeners find the booster in the inventory and this popup hidden.
    BoosterBuyCompleted.Raise(booster);
}

void BuyBoosterPopupView::Hide()
{
    // Without this, the wait could enable the button again on a hidden popup when closed within
    // 250 milliseconds.
    _opening.End();
    purchaseButton->SelfButton().SetEnabled(false);
    _popup->Hide();
}

} // namespace Vorsk::Shared

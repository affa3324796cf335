/*
 * Shows an amount of coins, set directly or taken from a wallet, and sends a touch on to the shop.
 */
#include "ui/views/CoinCounterView.h"

#include "economy/ICurrencyInventory.h"
#include "ui/screen/ExtensionMethods.h"

namespace Vorsk::Shared
{

namespace
{

constexpr int shopPage = 0;

} // namespace

void CoinCounterView::UpdateCoinLabel(int label)
{
    _lastSetAmount = label;
    amount->Content = WithThousandsApart(label);
}

Engine::Connection CoinCounterView::Follow(const ICurrencyInventory& wallet)
{
    // The event tells only of changes, so the present amount is written first.
    UpdateCoinLabel(wallet.Amount(Consumable::Coin));
    // The handler uses this view, so the caller must drop the connection before the view dies.
    return wallet.CurrencyChanged.Connect(
        [this](Consumable consumable, std::int32_t owned, std::int32_t)
        {
            if (consumable == Consumable::Coin)
                UpdateCoinLabel(owned);
        });
}

void CoinCounterView::OnStart()
{
    _clicked = button->AddListener(
        [this]
        {
            // Where navigation is not possible, the shop is started through its controller
            // instead.
            if (_navigation->CanNavigate())
                _navigation->NativeNavigate(shopPage);
            else
                _shopController->Start(false, true);
        });
}

} // namespace Vorsk::Shared

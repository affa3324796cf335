#include "economy/shop/EndlessOffersController.h"

#include "economy/shop/EndlessOffersView.h"
#include "economy/shop/IRewardShow.h"
#include "economy/shop/ShopController.h"
#include "economy/store/EndlessOffersManager.h"
#include "economy/store/OvrinIAPManager.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"
#include "ui/popups/OpenPopups.h"
#include "ui/screen/UIUtils.h"
#include "ui/views/EventIconView.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Shared
{

EndlessOffersController::EndlessOffersController(OfferEventIconView& icon, EndlessOffersView& view,
                                                 EndlessOffersManager& offers, OvrinIAPManager& iapManager,
                                                 ShopController& shopController, Engine::Stage& stage,
                                                 std::vector<IRewardShow*> rewards)
    : _icon(icon)
    , _view(view)
    , _offers(offers)
    , _iapManager(iapManager)
    , _shopController(shopController)
    , _stage(stage)
    , _rewards(std::move(rewards))
{
}

void EndlessOffersController::Start()
{
    _offers.Init();
    _icon.SetExpiration(_offers.GetEndTime());
    _icon.SetDiscount(0);
    _isOpen = _offers.CanShowIcon();
    if (!_isOpen)
        _tasks.Start(_icon.Hide(false));
    _connections = {_icon.OnClicked.Connect([this] { OnEventIconClicked(); }),
                    _view.OnBuyPressed.Connect([this] { return PurchaseCurrentOfferIndex(); }),
                    _view.OnClosePressed.Connect([this] { return _tasks.Run(HandOutAsync()); }),
                    // A step may be paid when nobody waits for it any more.
                    _iapManager.OnSuccess.Connect([this](const OvrinProduct&) { _view.Refresh(); })};
}

// The chain's day is over.
void EndlessOffersController::Tick()
{
    if (!_isOpen || _offers.CanShowIcon())
        return;
    _isOpen = false;
    _tasks.Start(_icon.Hide(true));
    _view.Close();
}

void EndlessOffersController::OnEventIconClicked()
{
    _tasks.Start(OpenAsync());
}

Engine::Task<> EndlessOffersController::OpenAsync()
{
    const bool hasPrices = co_await _iapManager.InitSoon();
    if (IsPlayerBusy(_stage.Root())) // meanwhile
        co_return;
    const Engine::Task<> shown = _view.Show();
    if (!hasPrices && co_await _iapManager.Init())
        _view.Refresh();
}

Engine::Task<bool> EndlessOffersController::PurchaseCurrentOfferIndex()
{
    const OvrinProduct* product = _offers.FetchOffer(0);
    if (!product || !co_await _shopController.OnBuyClickedNoCallback(*product))
        co_return false;
    for (const ConsumableAmount& amount : product->Payout)
        Remember(amount);
    if (!_view.IsShown()) // a second finger has closed it
        _tasks.Start(HandOutAsync());
    co_return true;
}

// Numbers of the same thing are shown as one.
void EndlessOffersController::Remember(const ConsumableAmount& amount)
{
    const auto same =
        std::ranges::find(_sessionPurchasedItems, amount.Consumable, &ConsumableAmount::Consumable);
    if (amount.Duration == amount.Duration.zero() && same != _sessionPurchasedItems.end())
        *same = {amount.Consumable, same->Amount + amount.Amount};
    else
        _sessionPurchasedItems.push_back(amount);
}

Engine::Task<> EndlessOffersController::HandOutAsync()
{
    const std::vector<ConsumableAmount> bought = std::exchange(_sessionPurchasedItems, {});
    if (!bought.empty() && !_rewards.empty())
        co_await _rewards.back()->RewardSequence(
            bought, GetRewardSpawnPoints(Engine::Canvas::FromScreen(_stage.Screen, _stage.Screen.Size),
                                         static_cast<int>(bought.size())));
}

} // namespace Vorsk::Shared

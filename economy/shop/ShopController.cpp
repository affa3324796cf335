#include "economy/shop/ShopController.h"

#include "economy/shop/ShopScreenStatusPopupHolder.h"
#include "economy/shop/ShopScreenView.h"
#include "economy/store/EndlessOffersManager.h"
#include "economy/store/OvrinIAPManager.h"
#include "economy/store/StoreOfferManager.h"
#include "economy/store/TimedOfferManger.h"
#include "people/IUserProfileManager.h"
#include "ui/lookups/LocalizationUtil.h"

namespace Vorsk::Shared
{

ShopController::ShopController(const OvrinProductCatalogue& catalogue, OvrinIAPManager& iapManager,
                               const FindShopScreen& findShopScreen, StoreOfferManager& offers,
                               EndlessOffersManager& endlessOffers, TimedOfferManger& timedOffers,
                               ShopScreenStatusPopupHolder& status, ShopScreenPopupView& popup,
                               const LocalizationUtil& texts, const IUserProfileManager& profiles)
    : _catalogue(catalogue)
    , _iapManager(iapManager)
    , _findShopScreen(findShopScreen)
    , _offers(offers)
    , _endlessOffers(endlessOffers)
    , _timedOffers(timedOffers)
    , _status(status)
    , _popup(popup)
    , _texts(texts)
    , _profiles(profiles)
{
    _connections = {
        _iapManager.OnSuccess.Connect([this](const OvrinProduct& product) { OnDelivered(product); }),
        _status.loadingView->OnLeaveClicked.Connect([this] { _answer.Complete(Answer::Late); }),
        _popup.OnBuyClicked.Connect([this](const OvrinProduct& product) { OnBuyClicked(product); })};
}

ShopScreenView& ShopController::View() const
{
    return _view ? *_view : _popup;
}

void ShopController::Start(bool usePopup, bool closeOnSuccess)
{
    _view = usePopup ? nullptr : _findShopScreen();
    _closeOnSuccess = closeOnSuccess;
    ShopScreenView& view = View();
    view.Show();
    view.Start(OpenAsync(view));
}

// A view is filled once.
Engine::Task<> ShopController::OpenAsync(ShopScreenView& view)
{
    if (!co_await _iapManager.Init() || view.Populated())
        co_return;
    if (const StoreOffer* offer = _offers.GetCurrentOffer())
        if (const OvrinProduct* product = _catalogue.GetOvrinProduct(offer->ProductId))
            view.AddProductView(*product, offer->Expires);
    for (const OvrinProductCategory category : {OvrinProductCategory::BaseOffer, OvrinProductCategory::Base})
        for (const OvrinProduct* product : _catalogue.ByCategory(category))
            view.AddProductView(*product, {});
    if (&view != &_popup)
        _boughtOnPage =
            view.OnBuyClicked.Connect([this](const OvrinProduct& product) { OnBuyClicked(product); });
}

void ShopController::OnBuyClicked(const OvrinProduct& product)
{
    _tasks.Start(BuyAndCelebrateAsync(product));
}

// Those who ask may go with their scene; the purchase and its cover don't.
Engine::Task<bool> ShopController::OnBuyClickedNoCallback(const OvrinProduct& product)
{
    return _tasks.Run(PurchaseAsync(product));
}

Engine::Task<bool> ShopController::OnBuyClickedAsync(const OvrinProduct& product)
{
    return _tasks.Run(PurchaseAndTellAsync(product));
}

// Waits for the store, or for a player who has waited long enough.
Engine::Task<bool> ShopController::PurchaseAsync(const OvrinProduct& product)
{
    // Two fingers may press two prices at once.
    if (_bought)
        co_return false;
    if (_iapManager.IsPurchasing())
    {
        _tasks.Start(_status.pendingView->Show());
        co_return false;
    }
    _bought = &product;
    _answer = {};
    _status.loadingView->Show(_profiles.PlayerUserProfile().pet);
    _tasks.Start(PayAsync(product));
    const Answer answer = co_await _answer;
    _status.loadingView->Hide();
    _bought = nullptr;
    if (answer != Answer::Given)
        _tasks.Start((answer == Answer::Late ? _status.pendingView : _status.failView)->Show());
    co_return answer == Answer::Given;
}

// Goes on when the player leaves.
Engine::Task<> ShopController::PayAsync(const OvrinProduct& product)
{
    Engine::Task<bool> purchase = _iapManager.Purchase(product);
    co_await purchase.WhenDone();
    const bool isGiven = !purchase.HasFailed() && co_await std::move(purchase);
    _answer.Complete(isGiven ? Answer::Given : Answer::Refused);
}

Engine::Task<bool> ShopController::PurchaseAndTellAsync(const OvrinProduct& product)
{
    if (!co_await PurchaseAsync(product))
        co_return false;
    co_await _status.successView->Show();
    if (_closeOnSuccess)
        View().Hide();
    co_return true;
}

Engine::Task<> ShopController::BuyAndCelebrateAsync(const OvrinProduct& product)
{
    if (co_await PurchaseAndTellAsync(product))
        OnPurchaseFlowSuccess.Raise(product.Payout);
}

void ShopController::OnDelivered(const OvrinProduct& product)
{
    if (const StoreOffer* offer = _offers.GetCurrentOffer(); offer && offer->ProductId == product.Id)
    {
        View().RemoveProductView(product);
        _offers.OfferPurchased();
    }
    _endlessOffers.OnDelivered(product);
    _timedOffers.OnDelivered(product);
    if (&product != _bought)
        _tasks.Start(_status.successView->Show(Engine::LocalizedString{
            .Key = "Shop_PurchaseArrived", .Arguments = {_texts.GetSharedString(product.NameKey)}}));
}

} // namespace Vorsk::Shared

#include "economy/shop/ShopController.h"

#include "core/storage/Backend.h"
#include "economy/shop/ShopScreenStatusPopupHolder.h"
#include "economy/shop/ShopScreenView.h"
#include "economy/store/EndlessOffersManager.h"
#include "economy/store/OvrinIAPManager.h"
#include "economy/store/StoreOfferManager.h"
#include "economy/store/TimedOfferManger.h"
#include "engine/stage/Stage.h"
#include "people/IUserProfileManager.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/OpenPopups.h"

namespace Vorsk::Shared
{

ShopController::ShopController(const Parties& parties)
    : _with(parties)
{
    _connections = {
        _with.IapManager.OnSuccess.Connect([this](const OvrinProduct& product) { OnDelivered(product); }),
        _with.IapManager.OnStillUnpaid.Connect(
            [this](const OvrinProduct& product)
            {
                _unpaid = &product;
                _answer.Complete(Answer::Late);
            }),
        _with.Status.loadingView->OnLeaveClicked.Connect([this] { _answer.Complete(Answer::Late); }),
        _with.Popup.OnBuyClicked.Connect([this](const OvrinProduct& product) { OnBuyClicked(product); })};
}

ShopScreenView& ShopController::View() const
{
    return _isOnPage && _page ? *_page : _with.Popup;
}

void ShopController::Start(bool usePopup, bool closeOnSuccess)
{
    ShopScreenView* page = usePopup ? nullptr : _with.FindScreen();
    _isOnPage = page;
    if (page)
        _page = page;
    _closeOnSuccess = closeOnSuccess;
    ShopScreenView& view = View();
    view.Show();
    view.Start(OpenAsync(view));
}

// A view is filled once, also before the eyes of a player who finds the shop closed and then connects.
Engine::Task<> ShopController::OpenAsync(ShopScreenView& view)
{
    while (!co_await _with.IapManager.Init())
        co_await _with.Connection.OnConnected;
    if (view.Populated())
        co_return;
    if (const StoreOffer* offer = _with.StoreOffers.GetCurrentOffer())
        if (const OvrinProduct* product = _with.Catalogue.GetOvrinProduct(offer->ProductId))
            view.AddProductView(*product, offer->Expires);
    for (const OvrinProductCategory category : {OvrinProductCategory::BaseOffer, OvrinProductCategory::Base})
        for (const OvrinProduct* product : _with.Catalogue.ByCategory(category))
            view.AddProductView(*product, {});
    if (&view != &_with.Popup)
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
    _with.Status.loadingView->Show(_with.Profiles.PlayerUserProfile().pet);
    _bought = _unpaid = &product;
    _answer = {};
    _tasks.Start(PayAsync(product));
    const Answer answer = co_await _answer;
    _with.Status.loadingView->Hide();
    _bought = nullptr;
    if (answer == Answer::Late)
        _tasks.Start(_with.Status.pendingView->Show(Message("Shop_PurchasePending", *_unpaid)));
    else if (answer == Answer::Refused)
        _tasks.Start(_with.Status.failView->Show());
    co_return answer == Answer::Given;
}

// Goes on when the player leaves.
Engine::Task<> ShopController::PayAsync(const OvrinProduct& product)
{
    Engine::Task<bool> purchase = _with.IapManager.Purchase(product);
    co_await purchase.WhenDone();
    const bool isGiven = !purchase.HasFailed() && co_await std::move(purchase);
    _answer.Complete(isGiven ? Answer::Given : Answer::Refused);
}

Engine::Task<bool> ShopController::PurchaseAndTellAsync(const OvrinProduct& product)
{
    if (!co_await PurchaseAsync(product))
        co_return false;
    co_await TellOfSuccessAsync({});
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
    _with.EndlessOffers.OnDelivered(product);
    _with.TimedOffers.OnDelivered(product);
    if (product.Category == OvrinProductCategory::Conversion) // its card may outlast its time
    {
        _with.Popup.RemoveProductView(product);
        if (_page)
            _page->RemoveProductView(product);
    }
    if (const StoreOffer* offer = _with.StoreOffers.GetCurrentOffer();
        offer && offer->ProductId == product.Id)
        _with.StoreOffers.OfferPurchased();
    // To save it may take longer than the player waits, and nobody would tell him then.
    if (&product == _bought)
    {
        _answer.Complete(Answer::Given);
        return;
    }
    _late.push_back(&product);
    if (_telling.IsEmpty())
        _telling.Start(TellOfLateAsync());
}

Engine::LocalizedString ShopController::Message(const char* key, const OvrinProduct& product) const
{
    return {.Key = key, .Arguments = {_with.Texts.GetSharedString(product.NameKey)}};
}

// One after the other: an older purchase may arrive while the player waits for this one.
Engine::Task<> ShopController::TellOfSuccessAsync(std::optional<Engine::LocalizedString> message)
{
    StatusPopupView& popup = *_with.Status.successView;
    while (popup.Owner().IsActiveSelf() || !CanBeAnswered(popup.Stage().Root()))
        co_await popup.Clock().NextFrame();
    co_await popup.Show(std::move(message));
}

// Parents may allow several purchases at once.
Engine::Task<> ShopController::TellOfLateAsync()
{
    std::vector<ConsumableAmount> arrived;
    for (std::size_t i = 0; i < _late.size(); ++i)
    {
        const OvrinProduct& product = *_late[i];
        arrived.insert(arrived.end(), product.Payout.begin(), product.Payout.end());
        co_await TellOfSuccessAsync(Message("Shop_PurchaseArrived", product));
    }
    _late.clear();
    OnPurchaseFlowSuccess.Raise(arrived);
}

} // namespace Vorsk::Shared

#include "economy/shop/StoreOfferController.h"

#include "economy/shop/OvrinProductViewFactory.h"
#include "economy/shop/ShopController.h"
#include "economy/shop/ShopOfferPopupView.h"
#include "economy/store/OvrinIAPManager.h"
#include "economy/store/StoreOfferManager.h"
#include "engine/stage/Stage.h"
#include "people/IUserProfileManager.h"
#include "ui/popups/OpenPopups.h"
#include "ui/views/EventIconView.h"

namespace Vorsk::Shared
{

StoreOfferController::StoreOfferController(OfferEventIconView& icon, ShopOfferPopupView& popup,
                                           StoreOfferManager& offers, const OvrinProductCatalogue& catalogue,
                                           OvrinIAPManager& iapManager,
                                           const OvrinProductViewFactory& products,
                                           ShopController& shopController,
                                           const IUserProfileManager& profiles)
    : _icon(icon)
    , _popup(popup)
    , _offers(offers)
    , _catalogue(catalogue)
    , _iapManager(iapManager)
    , _products(products)
    , _shopController(shopController)
    , _profiles(profiles)
{
}

void StoreOfferController::Start()
{
    _connections = {_offers.OnStoreOfferUpdated.Connect([this] { SetUpOfferView(); }),
                    _icon.OnClicked.Connect([this] { _tasks.Start(AnswerIconAsync()); }),
                    _popup.OnPurchaseClicked.Connect([this](const OvrinProduct& product)
                                                     { _shopController.OnBuyClicked(product); }),
                    _shopController.OnPurchaseFlowSuccess.Connect([this](const auto&) { _popup.Hide(); })};
    SetUpOfferView();
}

// The offer's time is up. The next one may begin at once.
void StoreOfferController::Tick()
{
    if (!_isIconShown || _icon.expirationText->ExpireTimeSpan() >= Engine::DateTime::Duration())
        return;
    _popup.Hide();
    SetUpOfferView();
}

void StoreOfferController::SetUpOfferView()
{
    const StoreOffer* offer = _offers.GetCurrentOffer();
    _isIconShown = offer && offer->ProductId != OvrinProductId::None;
    if (!_isIconShown)
    {
        _popup.Hide(); // it may have been paid late
        return _tasks.Start(_icon.Hide(false));
    }
    _icon.SetExpiration(offer->Expires);
    _icon.SetDiscount(0);
    _tasks.Start(_icon.Show(true));
}

Engine::Task<> StoreOfferController::AnswerIconAsync()
{
    co_await _iapManager.InitSoon();
    if (IsPlayerBusy(_popup.Stage().Root())) // meanwhile
        co_return;
    if (!TryShow())
        _shopController.Start(true, false); // which says that it is closed
}

bool StoreOfferController::TryShow()
{
    const StoreOffer* offer = _offers.GetCurrentOffer();
    const OvrinProduct* product = offer ? _catalogue.GetOvrinProduct(offer->ProductId) : nullptr;
    if (!product || !_iapManager.FindStoreProduct(product->ProductPrice))
        return false;
    const auto& pet = _profiles.PlayerUserProfile().pet;
    _popup.Setup(*product, offer->Expires, pet);
    if (pet)
        _popup.DressPet(*pet);
    _popup.SetPrice(_products.GetPriceText(*product));
    _popup.Show();
    _offers.DidShowPopupForOffer();
    return true;
}

} // namespace Vorsk::Shared

#include "world/OfferPromotion.h"

#include "core/DateTimeProvider.h"
#include "economy/shop/EndlessOffersController.h"
#include "economy/shop/StoreOfferController.h"
#include "economy/store/EndlessOffersManager.h"
#include "economy/store/OvrinIAPManager.h"
#include "economy/store/StoreOfferManager.h"
#include "engine/base/WaitAtMost.h"
#include "engine/stage/Stage.h"
#include "world/yard/HomeScreenView.h"

#include <chrono>

namespace Vorsk::World
{

using namespace std::chrono_literals;

Engine::Task<> OfferPromotion::ShowNewOfferAsync()
{
    const Engine::Task<bool> store = _with.Store.Init();
    const bool isOpen = co_await Engine::WaitAtMost(_with.Stage.Clock, 2s, [&] { return store.IsDone(); });
    if (!isOpen || !_with.HomeScreen.IsFree())
        co_return;
    if (_with.EndlessOffers.CurrentOfferIndex() == 0 && !_with.EndlessOffers.HasShowedPopup() &&
        _with.EndlessOffers.CanShowIcon())
    {
        _with.EndlessOffers.DidShowPopup();
        co_return _with.ChainController.OnEventIconClicked();
    }
    constexpr int showings = 2;
    const Shared::StoreOffer* offer = _with.StoreOffers.GetCurrentOffer();
    if (offer && offer->ProductId != Shared::OvrinProductId::None &&
        !offer->IsExpired(_with.Dates.UtcNow()) && offer->PopupsShown < showings)
        _with.OfferController.ShowOffer();
}

} // namespace Vorsk::World

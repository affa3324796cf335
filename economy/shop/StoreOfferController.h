#pragma once

#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"

#include <array>

namespace Vorsk::Shared
{

class IUserProfileManager;
class OfferEventIconView;
class OvrinIAPManager;
class OvrinProductCatalogue;
class OvrinProductViewFactory;
class ShopController;
class ShopOfferPopupView;
class StoreOfferManager;

// Leads from an icon of the home screen to the offer of the moment. It ends with its scene.
class StoreOfferController final : public Engine::IStartable, public Engine::ITickable
{
public:
    StoreOfferController(OfferEventIconView& icon, ShopOfferPopupView& popup, StoreOfferManager& offers,
                         const OvrinProductCatalogue& catalogue, OvrinIAPManager& iapManager,
                         const OvrinProductViewFactory& products, ShopController& shopController,
                         const IUserProfileManager& profiles);

    void Start() override;
    void Tick() override;

    // Unless the store doesn't sell it.
    void ShowOffer() { TryShow(); }

private:
    void SetUpOfferView();
    Engine::Task<> AnswerIconAsync();
    bool TryShow();

    OfferEventIconView& _icon;
    ShopOfferPopupView& _popup;
    StoreOfferManager& _offers;
    const OvrinProductCatalogue& _catalogue;
    OvrinIAPManager& _iapManager;
    const OvrinProductViewFactory& _products;
    ShopController& _shopController;
    const IUserProfileManager& _profiles;
    std::array<Engine::Connection, 4> _connections;
    bool _isIconShown = false;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared

#pragma once

#include "economy/Consumables.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <array>
#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{

class EndlessOffersManager;
class EndlessOffersView;
class IRewardShow;
class OfferEventIconView;
class OvrinIAPManager;
class ShopController;

// Leads from an icon of the home screen to the chain of offers, and sells them there. It ends with its scene.
class EndlessOffersController final : public Engine::IStartable, public Engine::ITickable
{
public:
    EndlessOffersController(OfferEventIconView& icon, EndlessOffersView& view, EndlessOffersManager& offers,
                            OvrinIAPManager& iapManager, ShopController& shopController, Engine::Stage& stage,
                            std::vector<IRewardShow*> rewards);

    void Start() override;
    void Tick() override;

    void OnEventIconClicked();
    // False when nothing was bought.
    Engine::Task<bool> PurchaseCurrentOfferIndex();

private:
    Engine::Task<> OpenAsync();
    Engine::Task<> HandOutAsync();
    void Remember(const ConsumableAmount& amount);

    OfferEventIconView& _icon;
    EndlessOffersView& _view;
    EndlessOffersManager& _offers;
    OvrinIAPManager& _iapManager;
    ShopController& _shopController;
    Engine::Stage& _stage;
    std::vector<IRewardShow*> _rewards;
    std::vector<ConsumableAmount> _sessionPurchasedItems; // since the view was opened
    bool _isOpen = false;                                 // home shows the icon
    std::array<Engine::Connection, 4> _connections;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared

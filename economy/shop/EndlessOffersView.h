#pragma once

#include "economy/shop/OfferPanelView.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "ui/controls/ButtonView.h"
#include "ui/views/ChestContentTab.h"
#include "ui/views/CountdownText.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{

class EndlessOffersManager;
class IRewardShow;
class OvrinProductViewFactory;
class Popup;

// The chain of offers of the day: shop/EndlessOffers. The one on sale is on top; what is bought makes room
// for the next.
class EndlessOffersView : public Engine::Component
{
public:
    Engine::Ref<ButtonView> closeButton;
    Engine::Asset<Engine::Template> offerPanelPrefab;
    std::vector<Engine::Ref<Engine::Rect>> offerPanelParents; // the places, that of the offer on sale first
    Engine::Ref<Engine::Rect> spawnPanel;
    Engine::Asset<Engine::Template> rewardItemViewPrefab;
    Engine::Ref<CountdownText> countdownText;
    Engine::Ref<ChestContentTab> chestContentTab;
    Engine::Ref<Engine::Object> AllTaken; // in place of a chain that was bought to its end
    Engine::Ref<CountdownText> NextChain; // tells when another one comes

    // Buys the offer on sale, and answers whether it was bought.
    Engine::Query<Engine::Task<bool>()> OnBuyPressed;
    Engine::Query<Engine::Task<>()> OnClosePressed;

    // Ends when the player has closed it.
    Engine::Task<> Show();
    bool IsShown() const;
    // As soon as nothing is being bought.
    void Close() { Start(CloseAsync()); }
    // Shows the chain as it is now, unless a purchase here is about to.
    void Refresh() { Start(FillAsync()); }

    void Construct(EndlessOffersManager& offers, const OvrinProductViewFactory& products,
                   std::vector<IRewardShow*> rewards);
    void OnCreate() override;

private:
    Engine::Task<> FillAsync();
    void BuyPressed();
    Engine::Task<> BuyAsync();
    Engine::Task<> ClaimAsync();
    Engine::Task<> MoveUpAsync();
    Engine::Task<> DelayEnableButton();
    Engine::Task<> CloseAsync();
    Engine::Task<> Hide();
    OfferPanelView* AddPanel(std::size_t slot);
    void ShowWhetherAllIsTaken();
    void ShowChest(const OfferPanelView& panel, const OvrinProduct& offer);

    EndlessOffersManager* _offers = nullptr;
    const OvrinProductViewFactory* _products = nullptr;
    std::vector<IRewardShow*> _rewards; // none while nobody hands out
    Engine::Ref<Popup> _popup;
    std::vector<Engine::Ref<OfferPanelView>> _offerPanels; // in the order of their places
    bool _hasInit = false;
    Engine::Connection _closed;
    Engine::TaskScope _purchase; // one at a time
};
BOOST_DESCRIBE_STRUCT(EndlessOffersView, (),
                      (closeButton, offerPanelPrefab, offerPanelParents, spawnPanel, rewardItemViewPrefab,
                       countdownText, chestContentTab, AllTaken, NextChain))

} // namespace Vorsk::Shared

#pragma once

#include "economy/Consumables.h"
#include "economy/store/ProductCatalogue.h"
#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/Localization.h"
#include "ui/screen/Navigation.h"

#include <array>
#include <functional>
#include <optional>
#include <vector>

namespace Vorsk::Shared
{

namespace Online
{
class IConnectionHandler;
}

class EndlessOffersManager;
class IUserProfileManager;
class LocalizationUtil;
class OvrinIAPManager;
class ShopScreenPopupView;
class ShopScreenStatusPopupHolder;
class ShopScreenView;
class StoreOfferManager;
class TimedOfferManger;

// The shop page, if the player is on it.
using FindShopScreen = std::function<ShopScreenView*()>;

// Shows the products, takes the player through a purchase and says how it ended. What was paid is given also
// when the store answers late, in this run or a later one; the player hears of it then.
class ShopController final : public IShopController
{
public:
    struct Parties
    {
        const OvrinProductCatalogue& Catalogue;
        OvrinIAPManager& IapManager;
        const FindShopScreen& FindScreen;
        StoreOfferManager& StoreOffers;
        EndlessOffersManager& EndlessOffers;
        TimedOfferManger& TimedOffers;
        ShopScreenStatusPopupHolder& Status;
        ShopScreenPopupView& Popup;
        const LocalizationUtil& Texts;
        const IUserProfileManager& Profiles;
        const Online::IConnectionHandler& Connection;
    };

    explicit ShopController(const Parties& parties);

    // On the page of the shop, if the player is there, or else over whatever is open.
    void Start(bool usePopup, bool closeOnSuccess) override;

    // Buys the product for the shop and for offers, which then celebrate what was bought.
    void OnBuyClicked(const OvrinProduct& product);
    // Answers whether it was bought, after the player has read so.
    Engine::Task<bool> OnBuyClickedAsync(const OvrinProduct& product);
    // For those who show a success themselves.
    Engine::Task<bool> OnBuyClickedNoCallback(const OvrinProduct& product);

    Engine::Event<const std::vector<ConsumableAmount>&> OnPurchaseFlowSuccess;

private:
    enum class Answer
    {
        Given,
        Refused,
        Late
    };

    Engine::Task<> OpenAsync(ShopScreenView& view);
    Engine::Task<bool> PurchaseAsync(const OvrinProduct& product);
    Engine::Task<bool> PurchaseAndTellAsync(const OvrinProduct& product);
    Engine::Task<> PayAsync(const OvrinProduct& product);
    Engine::Task<> BuyAndCelebrateAsync(const OvrinProduct& product);
    void OnDelivered(const OvrinProduct& product);
    Engine::LocalizedString Message(const char* key, const OvrinProduct& product) const;
    Engine::Task<> TellOfSuccessAsync(std::optional<Engine::LocalizedString> message);
    Engine::Task<> TellOfLateAsync();
    ShopScreenView& View() const;

    const Parties _with;
    Engine::Ref<ShopScreenView> _page; // that was opened last, while it is there
    bool _isOnPage = false;            // or in the popup
    bool _closeOnSuccess = false;
    const OvrinProduct* _bought = nullptr; // the player waits for it
    const OvrinProduct* _unpaid = nullptr; // it, or an older one that keeps it from being bought
    Engine::Completion<Answer> _answer;
    std::vector<const OvrinProduct*> _late; // delivered, and he hasn't read so
    std::array<Engine::Connection, 4> _connections;
    Engine::Connection _boughtOnPage;
    Engine::TaskScope _tasks;
    Engine::TaskScope _telling;
};

} // namespace Vorsk::Shared

#pragma once

#include "economy/store/ProductCatalogue.h"
#include "engine/base/EntryPoints.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "online/PlayerRecords.h"

#include <cstdint>
#include <set>
#include <vector>

namespace Engine
{
class Stage;
}

namespace Vorsk::Shared
{
class ICurrencyInventory;
class IUserProfileManager;
class OvrinProductViewFactory;
class ShopController;
class SocialContactView;
class SocialGiftManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class MetaNavigationController;
class MetaTopAreaController;
class NavBarView;
class OnlineCheck;
class SocialScreenController;
class WorldEffectSequencer;

// The player gives gifts, one for a friendship coin and one a day to each friend.
class SocialGiftSending final : public Engine::IStartable
{
public:
    struct Parties
    {
        SocialScreenController& Screen;
        Shared::SocialContactView& Contacts;
        Shared::SocialGiftManager& Gifts;
        Shared::ICurrencyInventory& Inventory;
        const Shared::IUserProfileManager& Profiles;
        const Shared::OvrinProductCatalogue& Products;
        const Shared::OvrinProductViewFactory& ProductCards;
        Shared::ShopController& Shop;
        MetaNavigationController& Navigation;
        NavBarView& NavBar;
        MetaTopAreaController& TopArea;
        WorldEffectSequencer& Effects;
        const OnlineCheck& Online;
        Engine::Stage& Stage;
    };

    explicit SocialGiftSending(const Parties& parties)
        : _with(parties)
    {
    }

    void Start() override;

private:
    bool IsOpen() const;
    void Open();
    void Close();
    // Friends come, leave and overtake each other while the player chooses.
    void RefreshFriends();
    void ShowHint() const;
    void OfferCoins();
    Engine::Task<> BuyCoinsAsync(const Shared::OvrinProduct& coins);
    Engine::Task<> SendAsync(Shared::Online::UserProfile player);
    Engine::Task<> DeliverAsync(std::int64_t userId);

    const Parties _with;
    std::vector<Engine::Connection> _connections;
    Engine::Connection _bought;
    std::set<std::int64_t> _onTheWay; // to whom a gift is
    Engine::TaskScope _sending;
    Engine::TaskScope _flying; // gifts; while there are any, the overlay stays open
};

} // namespace Vorsk::World

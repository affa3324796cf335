/*
 * Runs the mode of the contacts page in which the player gives gifts to friends. Open sets
 * Contacts.Mode to SendGift and lays the overlay over the list; that mode is the state by which
 * IsOpen, Close and RefreshFriends decide. A tap on a friend starts SendAsync in _sending, which
 * checks, sends, and hands the animation to _flying. Meanwhile _onTheWay holds the friend's id,
 * which stops a second gift and delays the sent mark until the first has landed.
 */
#include "world/social/SocialGiftSending.h"

#include "economy/ICurrencyInventory.h"
#include "economy/shop/OvrinProductView.h"
#include "economy/shop/OvrinProductViewFactory.h"
#include "economy/shop/ShopController.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Stage.h"
#include "people/IUserProfileManager.h"
#include "people/SocialGiftManager.h"
#include "people/UserProfileExtensions.h"
#include "people/social/SocialContactGiftView.h"
#include "people/social/SocialContactView.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/NavBarView.h"
#include "world/screens/OnlineCheck.h"
#include "world/social/SocialScreenController.h"

#include <algorithm>
#include <chrono>
#include <vector>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::Consumable;
using Shared::SocialContactViewMode;
using Shared::SocialScreenSlotView;
using Shared::Online::UserProfile;

void SocialGiftSending::Start()
{
    Shared::SocialContactGiftView& view = *_with.Contacts.sendGiftOverlay;
    const auto keep = [this](Engine::Connection connection)
    { _connections.push_back(std::move(connection)); };
    keep(_with.Contacts.OnSendGiftClicked.Connect([this] { Open(); }));
    keep(_with.Screen.OnFriendSlotsRefreshed.Connect([this] { RefreshFriends(); }));
    keep(view.OnFriendClicked.Connect([this](const UserProfile& player)
                                      { _sending.Start(SendAsync(player)); }));
    keep(view.closeButton->AddListener(
        [this]
        {
            if (_flying.IsEmpty())
                Close();
        }));
    // Unlike the close button, navigation does not wait for a flying gift. It may also start while
    // the overlay is closed, which Close notices and ignores.
    keep(_with.Navigation.OnNavigationStarted.Connect([this](MetaScreenId) { Close(); }));
}

bool SocialGiftSending::IsOpen() const
{
    return _with.Contacts.Mode == SocialContactViewMode::SendGift;
}

void SocialGiftSending::Open()
{
    // Has to come first: RefreshFriends does nothing while the mode is not SendGift.
    _with.Contacts.Mode = SocialContactViewMode::SendGift;
    RefreshFriends();
    OfferCoins();
    _with.Contacts.darkMask->SetActive(true);
    _with.Contacts.friendListContainer->Get<Engine::CanvasGroup>().Alpha = 0; // gifts have their own
    _with.Contacts.sendGiftOverlay->Owner().SetActive(true);
    _with.NavBar.Start(_with.NavBar.Hide(true));
}

void SocialGiftSending::Close()
{
    if (!IsOpen())
        return;
    _with.Contacts.Mode = SocialContactViewMode::Normal;
    _with.Contacts.darkMask->SetActive(false);
    _with.Contacts.friendListContainer->Get<Engine::CanvasGroup>().Alpha = 1;
    _with.Contacts.sendGiftOverlay->Owner().SetActive(false);
    _with.NavBar.Start(_with.NavBar.Show(true));
    _with.Screen.RefreshSocialGifts();
    _with.Screen.RefreshExtraLives();
}

void SocialGiftSending::RefreshFriends()
{
    if (!IsOpen())
        return;
    _with.Contacts.sendGiftOverlay->Arrange(_with.Screen.Profiles());
    int place = 0;
    for (const UserProfile& player : _with.Screen.Profiles())
    {
        SocialScreenSlotView& slot = _with.Contacts.sendGiftOverlay->SetFriend(
            place, _with.Contacts.FriendSlot(place).Rect(),
            Shared::TeamOf(_with.Profiles.PlayerUserProfile()), player);
        // A gift that is still flying may already count as sent for the manager. Such a friend is
        // in _onTheWay, so a refresh in mid-flight leaves the mark off, and DeliverAsync sets it
        // on landing.
        slot.ToggleSentState(!_with.Gifts.CanSendGift(player.id) && !_onTheWay.contains(player.id),
                             _with.Gifts.RemainingSendTime(player.id));
        ++place;
    }
    // By now place is the number of friends: with three of them the loop has filled 0 to 2 and
    // passes 3, the first place without a friend.
    _with.Contacts.sendGiftOverlay->ClearFriends(place);
    ShowHint();
}

// Who has no coin, or has given to all, would tap his friends in vain.
void SocialGiftSending::ShowHint() const
{
    const std::vector<UserProfile>& friends = _with.Screen.Profiles();
    const bool canGive = _with.Inventory.CanWithdraw(Consumable::SocialCoin, 1) &&
                         std::ranges::any_of(friends, [this](const UserProfile& player)
                                             { return _with.Gifts.CanSendGift(player.id); });
    // Without friends the hint stays, coins or not. With three friends and no coin canGive is
    // false, and it goes.
    _with.Contacts.sendGiftOverlay->hint->Owner().SetActive(friends.empty() || canGive);
}

void SocialGiftSending::OfferCoins()
{
    const Shared::OvrinProduct* coins =
        _with.Products.GetOvrinProduct(Shared::OvrinProductId::SocialGiftBffPackage1);
    // A catalogue without this package gives null, which counts as no offer, so the card below is
    // filled from a real product.
    const bool isOffered = coins && _with.Inventory.Amount(Consumable::SocialCoin) == 0;
    _with.Contacts.sendGiftOverlay->ToggleOffer(isOffered);
    if (!isOffered)
        return;
    Shared::OvrinProductView& card = *_with.Contacts.sendGiftOverlay->ovrinProductView;
    _with.ProductCards.FillView(card, *coins);
    // Kept apart from _connections, as this runs at each opening and the new connection takes the
    // place of the last. The handler holds a pointer into the catalogue, so the product must stay
    // where it is.
    _bought = card.OnBuyClicked.Connect([this, coins] { _sending.Start(BuyCoinsAsync(*coins)); });
}

// The reference is used again after the shop has answered, so the product has to outlive the
// purchase. If the answer is false, the offer stays up.
Engine::Task<> SocialGiftSending::BuyCoinsAsync(const Shared::OvrinProduct& coins)
{
    if (!co_await _with.Shop.OnBuyClickedAsync(coins))
        co_return;
    _with.Contacts.sendGiftOverlay->ToggleOffer(false);
    ShowHint();
    _with.TopArea.AddCoinsOf(coins.Payout);
}

// Takes the player by value, because the friend list may change while this waits.
Engine::Task<> SocialGiftSending::SendAsync(UserProfile player)
{
    if (!_with.Inventory.CanWithdraw(Consumable::SocialCoin, 1))
        co_return _with.Contacts.sendGiftOverlay->BounceSocialCoinLabel();
    // The id is inserted only if the friend may get a gift. A second tap during the first sending
    // finds it there, second is false, and the tap ends here.
    if (!_with.Gifts.CanSendGift(player.id) || !_onTheWay.insert(player.id).second)
        co_return;
    // Takes the mark away on whichever way out. It has to stand after the check above, or a
    // refused second tap would erase the mark of the first.
    const Shared::DeferredAction arrive([this, id = player.id] { _onTheWay.erase(id); });
    if (!co_await _with.Online.PassAsync())
        co_return;
    if (!co_await _with.Gifts.SendSocialGift(player.id))
        co_return _with.Online.SayItFailed();
    _with.Screen.RefreshSocialNotifications();
    ShowHint();
    // If the overlay was closed meanwhile, the gift is sent all the same but nothing flies.
    // Waiting for the flight keeps the mark in _onTheWay until it is over.
    if (IsOpen())
        co_await _flying.Run(DeliverAsync(player.id));
}

Engine::Task<> SocialGiftSending::DeliverAsync(std::int64_t userId)
{
    const Shared::SocialContactGiftView& view = *_with.Contacts.sendGiftOverlay;
    if (SocialScreenSlotView* slot = view.Find(userId))
    {
        slot->Express(Shared::AvatarViewAnimation::Happy3, true);
        co_await _with.Effects.GiftSequence(*view.giftRect, slot->Rect());
    }
    co_await _with.Stage.Clock.DelayAsync(350ms);
    // Looked up again, as the friends may have been rearranged during the waits and the earlier
    // slot may now show somebody else.
    if (SocialScreenSlotView* slot = view.Find(userId))
        slot->ToggleSentState(true, {});
}

} // namespace Vorsk::World

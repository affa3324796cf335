/*
 * Plays through giving friends a SocialCoin gift, and buying coins when none are left, by touching
 * the game's own screens and reading what they show. GiftSending meets its friends on
 * construction, and a test then befriends them before Open, which sets the wallet and waits for
 * their windows. FriendshipCoins instead empties the wallet, so that the gift button leads to an
 * offer. Steps move the game on, and whatever takes its time is awaited rather than checked at
 * once.
 */
#include "FriendsPage.h"
#include "economy/ICurrencyInventory.h"
#include "economy/shop/ShopScreenStatusPopupHolder.h"
#include "people/IUserProfileManager.h"
#include "people/SocialGiftManager.h"
#include "people/social/SocialContactGiftView.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/PagesOfHome.h"

#include <algorithm>

namespace Vorsk::World
{

class GiftSending : public FriendsPage
{
protected:
    // Leaves the gift view open with exactly this many coins, whatever the wallet held before,
    // since the old amount is withdrawn first. Befriend Bob, Cleo and Dora beforehand: it waits
    // for three windows.
    void Open(int coins)
    {
        ComeHome();
        auto& wallet = Game.Get<ICurrencyInventory>();
        wallet.Withdraw(Consumable::SocialCoin, wallet.Amount(Consumable::SocialCoin), "test");
        wallet.Deposit(Consumable::SocialCoin, coins, "test");
        GoTo(MetaScreenId::Social);
        ASSERT_TRUE(Game.StepUntil([this] { return Windows().size() == 3; }, 600));
        Game.Step(120);
        Tap(*Get<SocialContactView>().giftButton);
        ASSERT_TRUE(View().Owner().IsActive());
    }
    SocialContactGiftView& View() { return *Get<SocialContactView>().sendGiftOverlay; }
    void Give(std::int64_t id) { Game.Tap(*View().Find(id)->contactButton); }
    bool HasGift(std::int64_t id) { return View().Find(id)->giftSentState->IsActiveSelf(); }
    // The server's news would come at any moment, and a touch or a flying gift doesn't wait for them.
    void GetOn(std::int64_t id, std::int64_t level)
    {
        // Only a copy of the profile gets the new level, and raising the event is what tells the
        // page. The id must belong to a friend, because the search result is dereferenced as it
        // is.
        const auto& friends = Game.Get<IFriendManager>().FriendProfiles();
        Online::UserProfile player = *std::ranges::find(friends, id, &Online::UserProfile::id);
        player.level = level;
        Game.Get<IUserProfileManager>().OnUserProfileUpdated.Raise(player);
    }

    // Members are initialised before a test body runs, so these players already exist when
    // BeFriends needs them. The levels set their order: Bob, Cleo, Dora.
    const std::int64_t Bob = Meet("Bob", 30);
    const std::int64_t Cleo = Meet("Cleo", 20);
    const std::int64_t Dora = Meet("Dora", 10);
};

TEST_F(GiftSending, ReachesWhoWasTouchedThoughFriendsOvertakeEachOther)
{
    BeFriends({Bob, Cleo, Dora});
    Open(2);
    Game.Step(60);
    // Kept by address, to prove further down that Cleo still has the same window after the order
    // has changed.
    const SocialScreenSlotView& window = *View().Find(Cleo);
    const Engine::Vec2f place = Game.PixelOf(*window.contactButton);
    // Press and lift are sent separately, so that the order can change while the finger is down.
    Game.Root->Stage().Input.Press(0, place);
    Game.Step();
    GetOn(Dora, 99);
    Game.Step(2);
    EXPECT_GT(Game.PixelOf(*window.contactButton).x, place.x + 50) << "Dora lives above her now";
    // Lifted at the old place, though Cleo's button has moved more than 50 pixels to the right.
    // The gift must still go to her.
    Game.Root->Stage().Input.Lift(0, place);
    Game.Step();
    Game.TapInHaste(*window.contactButton);
    // Two coins were there and one is left, so the held touch and the hasty one together cost a
    // single gift.
    EXPECT_EQ(View().socialCoinLabel->Content, "1/20");
    const auto& sent = Game.Get<IMutableStorage<SocialGiftHistory>>();
    ASSERT_TRUE(Game.StepUntil([&] { return sent.Data().UnsentGifts.empty(); }, 300));
    // Level 100 would lift Cleo above Dora's 99, but her window must stay put as long as the gift
    // flies towards it.
    GetOn(Cleo, 100);
    Game.Step(2);
    EXPECT_EQ(View().Find(Cleo), &window) << "the gift is on its way there";
    // Closing is tried in mid-flight and must not take effect, as the check for the active view
    // below confirms.
    Tap(*View().closeButton, 1);
    EXPECT_TRUE(Game.StepUntil([this] { return HasGift(Cleo); }, 300));
    EXPECT_FALSE(HasGift(Bob) || HasGift(Dora));
    EXPECT_EQ(View().Find(Dora)->levelLabel->Content, "99");
    EXPECT_TRUE(View().Owner().IsActive()) << "a gift was flying";
    Game.Step(60);

    Give(Dora);
    EXPECT_TRUE(Game.StepUntil([this] { return HasGift(Dora); }, 300));
    EXPECT_EQ(View().socialCoinLabel->Content, "0/20");
    EXPECT_FALSE(View().hint->Owner().IsActive()) << "he is told to tap another friend";
    Give(Bob);
    Game.Step(120);
    EXPECT_FALSE(HasGift(Bob)) << "nothing is left to pay for it";

    // Nothing is flying any more, so the same button closes the view now.
    Tap(*View().closeButton);
    EXPECT_FALSE(View().Owner().IsActive());
    // With no coins left the gift button brings up the offer too, and Cleo's mark has outlasted
    // the closing.
    Tap(*Get<SocialContactView>().giftButton);
    EXPECT_TRUE(View().ovrinProductView->Owner().IsActive());
    EXPECT_TRUE(HasGift(Cleo));
}

TEST_F(GiftSending, ShowsWhoCanBeGivenTheNextOne)
{
    BeFriends({Bob, Cleo, Dora});
    Open(2);
    Give(Cleo);
    ASSERT_TRUE(Game.StepUntil([this] { return HasGift(Cleo); }, 300));
    Game.Step(60);
    Tap(*View().closeButton);
    // Stops ten seconds short of a day, so that the mark is still there on opening and has to
    // vanish while the view is being watched, without opening it again.
    Game.Clock.Advance(std::chrono::hours(24) - std::chrono::seconds(10));
    Tap(*Get<SocialContactView>().giftButton);
    EXPECT_TRUE(HasGift(Cleo));
    EXPECT_TRUE(Game.StepUntil([this] { return !HasGift(Cleo); }, 600));
    EXPECT_TRUE(View().Find(Cleo)->contactItemWrapper->IsActive());
}

// Both lists scroll by themselves.
TEST_F(GiftSending, ShowsNoOtherWindowsBehindTheirOwn)
{
    BeFriends({Bob, Cleo, Dora});
    Open(1);
    // The list behind is judged by its Alpha, which is 0 under the open gift view and 1 after
    // closing. The reference lets both checks read the current value.
    const auto& behind = Get<SocialContactView>().friendListContainer->Get<Engine::CanvasGroup>();
    EXPECT_EQ(behind.Alpha, 0);
    Tap(*View().closeButton);
    EXPECT_EQ(behind.Alpha, 1);
}

TEST_F(GiftSending, IsTaughtWithTheFirstCoin)
{
    BeFriends({Bob, Cleo});
    // Set before ComeHome, because from there on the test only waits for the tutorial to start by
    // itself and doesn't go to the page.
    Lessons.hasSeenSocialGiftTutorial = false;
    Game.Root->Stage().Screen.SafeMin.y = 30; // below lies the phone's own bar
    ComeHome();
    const SocialContactView& page = Get<SocialContactView>();
    // Measured before the tutorial shows its booster, to prove that the button doesn't shift when
    // that happens.
    const float place = page.giftButton->Owner().WorldPosition().y;
    ASSERT_TRUE(Game.StepUntil([&] { return page.tutorialBooster1->Owner().IsActive(); }, 1800));
    Game.Step(60);
    EXPECT_EQ(Windows().size(), 2U) << "nobody is missing";
    EXPECT_FLOAT_EQ(page.giftButton->Owner().WorldPosition().y, place);
    Tap(*page.giftButton, 90);
    ASSERT_TRUE(View().Owner().IsActive());
    Give(Cleo);
    ASSERT_TRUE(Game.StepUntil([this] { return HasGift(Cleo); }, 300));
    Game.Step(60);
    Tap(*View().closeButton, 120);
    // The lesson has to end where it began, with input unlocked and the bar back.
    EXPECT_EQ(Get<MetaNavigationController>().CurrentScreenId(), MetaScreenId::Home);
    EXPECT_FALSE(Get<WorldInputToggler>().IsAnythingLocked());
    EXPECT_TRUE(Get<NavBarView>().Owner().IsActive());
}

// Who plays without a server, and has neither friends nor friendship coins yet.
class FriendshipCoins : public PagesOfHome
{
protected:
    // Checks with EXPECT, since ASSERT returns from its function and can't be used in a
    // constructor.
    FriendshipCoins()
    {
        Game.Get<ILevelProgressionManager>().SetCurrentLevel(18);
        Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(nullptr));
        Game.Step(10);
        EXPECT_TRUE(Game.StepUntil([this] { return !Get<WorldInputToggler>().IsAnythingLocked(); }));
        auto& wallet = Game.Get<ICurrencyInventory>();
        // An empty wallet is what makes the gift button below lead to the offer.
        wallet.Withdraw(Consumable::SocialCoin, wallet.Amount(Consumable::SocialCoin), "test");
        Tap(Button(MetaScreenId::Social), 60);
        Tap(*Get<SocialContactView>().giftButton);
    }

    const OvrinProductView& Offer() { return *Get<SocialContactView>().sendGiftOverlay->ovrinProductView; }
    // One after the other, as they come.
    void Press(const std::vector<Engine::Ref<ButtonView>>& buttons)
    {
        for (const auto& button : buttons)
        {
            // Buttons are handed over before their popups have opened, so each one is awaited just
            // before its tap.
            ASSERT_TRUE(Game.StepUntil([&] { return button->IsLive(); }));
            Game.Step(40);
            Tap(*button);
        }
    }
};

TEST_F(FriendshipCoins, AreSoldToWhoHasNone)
{
    ASSERT_TRUE(Offer().Owner().IsActive());
    EXPECT_EQ(Offer().priceText->Content, "2,99 €");
    Press({Offer().buyButton, Game.Get<ShopScreenStatusPopupHolder>().successView->continueButton});
    EXPECT_FALSE(Offer().Owner().IsActive());
    const SocialContactGiftView& view = *Get<SocialContactView>().sendGiftOverlay;
    // The wallet began at zero, so all five come from the purchase.
    EXPECT_EQ(view.socialCoinLabel->Content, "5/20");
    EXPECT_TRUE(view.Owner().IsActive());
    EXPECT_EQ(Get<MetaTopAreaController>().GetCoinLastSet(),
              Game.Get<ICurrencyInventory>().Amount(Consumable::Coin));
}

// He has gone on without the store, and what he has bought flies home.
TEST_F(FriendshipCoins, LeaveTheBarInOrderWhenTheyComeLate)
{
    const Engine::Object& home = Get<NavBarView>().homeTab->icon->Owner();
    // The store says Paid only after 30 seconds. That leaves time to leave the loading popup and
    // confirm the pending one before success is shown.
    Game.Store.Script = {{Engine::StoreAnswer::Paid, std::chrono::seconds(30)}};
    const auto& store = Game.Get<ShopScreenStatusPopupHolder>();
    Press({Offer().buyButton, store.loadingView->leaveButton, store.pendingView->continueButton,
           store.successView->continueButton});
    Game.Step(240);
    ASSERT_EQ(Get<MetaNavigationController>().CurrentScreenId(), MetaScreenId::Home);
    // The icon's size after the coins have arrived. Leaving Home and coming back must give the
    // same size, or the flight has left the icon scaled.
    const float late = home.LocalScale.x;
    Tap(Button(MetaScreenId::Shop));
    Tap(Button(MetaScreenId::Home));
    EXPECT_EQ(late, home.LocalScale.x);
}

} // namespace Vorsk::World

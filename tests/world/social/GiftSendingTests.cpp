#include "FriendsPage.h"
#include "economy/ICurrencyInventory.h"
#include "economy/shop/ShopScreenStatusPopupHolder.h"
#include "online/IRPCHandler.h"
#include "people/social/SocialContactGiftView.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/PagesOfHome.h"

namespace Vorsk::World
{

class GiftSending : public FriendsPage
{
protected:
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

    const std::int64_t Bob = Meet("Bob", 30);
    const std::int64_t Cleo = Meet("Cleo", 20);
    const std::int64_t Dora = Meet("Dora", 10);
};

TEST_F(GiftSending, ReachesWhoWasTouchedThoughFriendsOvertakeEachOther)
{
    BeFriends({Bob, Cleo, Dora});
    Open(2);
    const SocialScreenSlotView& window = *View().Find(Cleo);
    const Engine::Vec2f place = Game.PixelOf(*window.contactButton);
    Game.Root->Stage().Input.Press(0, place);
    Game.Step();
    Game.Get<Online::IRPCHandler>().FriendService.OnFriendProgression.Raise({.id = Dora, .level = 99});
    Game.Step(2);
    EXPECT_GT(Game.PixelOf(*window.contactButton).x, place.x + 50) << "Dora lives above her now";
    Game.Root->Stage().Input.Lift(0, place);
    Game.Step();
    Give(Cleo); // a hasty finger
    EXPECT_EQ(View().socialCoinLabel->Content, "1/20");
    Game.Step(2);
    Game.Get<Online::IRPCHandler>().FriendService.OnFriendProgression.Raise({.id = Cleo, .level = 100});
    Game.Step(2);
    EXPECT_EQ(View().Find(Cleo), &window) << "the gift is on its way there";
    Tap(*View().closeButton, 1);
    EXPECT_TRUE(Game.StepUntil([this] { return HasGift(Cleo); }, 300));
    EXPECT_FALSE(HasGift(Bob) || HasGift(Dora));
    EXPECT_EQ(View().Find(Dora)->levelLabel->Content, "99");
    EXPECT_TRUE(View().Owner().IsActive()) << "a gift was flying";
    Game.Step(60);

    Give(Dora);
    EXPECT_TRUE(Game.StepUntil([this] { return HasGift(Dora); }, 300));
    EXPECT_EQ(View().socialCoinLabel->Content, "0/20");
    Give(Bob);
    Game.Step(120);
    EXPECT_FALSE(HasGift(Bob)) << "nothing is left to pay for it";

    Tap(*View().closeButton);
    EXPECT_FALSE(View().Owner().IsActive());
    Tap(*Get<SocialContactView>().giftButton);
    EXPECT_TRUE(View().ovrinProductView->Owner().IsActive());
    EXPECT_TRUE(HasGift(Cleo));
}

TEST_F(GiftSending, IsTaughtWithTheFirstCoin)
{
    BeFriends({Bob, Cleo});
    Lessons.hasSeenSocialGiftTutorial = false;
    ComeHome();
    const SocialContactView& page = Get<SocialContactView>();
    ASSERT_TRUE(Game.StepUntil([&] { return page.tutorialBooster1->Owner().IsActive(); }, 1800));
    Game.Step(60);
    Tap(*page.giftButton, 90);
    ASSERT_TRUE(View().Owner().IsActive());
    Give(Cleo);
    ASSERT_TRUE(Game.StepUntil([this] { return HasGift(Cleo); }, 300));
    Game.Step(60);
    Tap(*View().closeButton, 120);
    EXPECT_EQ(Get<MetaNavigationController>().CurrentScreenId(), MetaScreenId::Home);
    EXPECT_FALSE(Get<WorldInputToggler>().IsAnythingLocked());
    EXPECT_TRUE(Get<NavBarView>().Owner().IsActive());
}

// Plays without a server, and has no friends yet.
TEST_F(PagesOfHome, SellFriendshipCoinsToWhoHasNone)
{
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(18);
    Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(nullptr));
    Game.Step(10);
    ASSERT_TRUE(Game.StepUntil([this] { return !Get<WorldInputToggler>().IsAnythingLocked(); }));
    auto& wallet = Game.Get<ICurrencyInventory>();
    wallet.Withdraw(Consumable::SocialCoin, wallet.Amount(Consumable::SocialCoin), "test");
    Tap(Button(MetaScreenId::Social), 60);
    const SocialContactView& friends = Get<SocialContactView>();
    Tap(*friends.giftButton);
    const OvrinProductView& offer = *friends.sendGiftOverlay->ovrinProductView;
    ASSERT_TRUE(offer.Owner().IsActive());
    EXPECT_EQ(offer.priceText->Content, "2,99 €");

    Tap(*offer.buyButton);
    const auto& told = *Game.Get<ShopScreenStatusPopupHolder>().successView;
    ASSERT_TRUE(Game.StepUntil([&] { return told.Owner().IsActive(); }, 600));
    Game.Step(40);
    Tap(*told.continueButton);
    EXPECT_FALSE(offer.Owner().IsActive());
    EXPECT_EQ(friends.sendGiftOverlay->socialCoinLabel->Content, "5/20");
    EXPECT_TRUE(friends.sendGiftOverlay->Owner().IsActive());
    EXPECT_EQ(Get<MetaTopAreaController>().GetCoinLastSet(), wallet.Amount(Consumable::Coin));
}

} // namespace Vorsk::World

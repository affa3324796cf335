#include "FriendsPage.h"
#include "economy/ICurrencyInventory.h"
#include "online/IRPCHandler.h"
#include "people/IFriendManager.h"
#include "people/social/SocialContactGiftView.h"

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
    Give(Cleo);
    Give(Cleo); // a hasty finger
    EXPECT_EQ(View().socialCoinLabel->Content, "1/20");
    Game.Get<Online::IRPCHandler>().FriendService.OnFriendProgression.Raise({.id = Dora, .level = 99});
    Game.Step(2);
    const Engine::Task<> refreshing = Game.Get<IFriendManager>().RefreshFriends();
    Game.Step(30);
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

} // namespace Vorsk::World

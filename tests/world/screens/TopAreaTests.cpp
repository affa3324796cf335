/*
 * Checks the coins and lives at the top of home against the wallet, the life manager and a clock
 * that the tests move by hand. Label texts are read from the view, while changes go through the
 * services or the controller. Times are read after two more frames, which is why they stand a
 * second below the round value.
 */
#include "PagesOfHome.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/MetaTopAreaView.h"

#include <string>

namespace Vorsk::World
{

class TopArea : public PagesOfHome
{
protected:
    std::string ShownCoins() { return Get<MetaTopAreaView>().Coins->amount->Content; }
    std::string ShownTime()
    {
        Game.Step(2);
        return Get<MetaTopAreaView>().Lives->timeText->text->Content;
    }
};

TEST_F(TopArea, CountsWonCoinsWhenTheyArriveAndSpentOnesAtOnce)
{
    auto& wallet = Game.Get<ICurrencyInventory>();
    auto& topArea = Get<MetaTopAreaController>();
    wallet.Deposit(Consumable::Coin, 500, "test");
    // The label lags behind the wallet on purpose here: 500 are owned, 200 are shown when told so,
    // and 600 is cut to the 500 that exist. Spending needs no such call: 500 - 120 = 380 shows by
    // itself.
    EXPECT_EQ(ShownCoins(), "0");
    topArea.UpdateCoinLabel(200);
    EXPECT_EQ(ShownCoins(), "200");
    topArea.UpdateCoinLabel(600); // more than there are
    EXPECT_EQ(ShownCoins(), "500");
    wallet.Withdraw(Consumable::Coin, 120, "test");
    EXPECT_EQ(ShownCoins(), "380");

    Tap(*Get<MetaTopAreaView>().Coins->button); // for more
    EXPECT_EQ(Get<MetaNavigationController>().CurrentScreenId(), MetaScreenId::Shop);
}

TEST_F(TopArea, TellsHowLongLivesTakeOrLast)
{
    auto& lives = Game.Get<LifeManager>();
    auto& wallet = Game.Get<ICurrencyInventory>();
    const MetaTopAreaView& view = Get<MetaTopAreaView>();
    EXPECT_EQ(ShownTime(), "Full");
    lives.TakeLife();
    EXPECT_EQ(view.Lives->amount->Content, "4");
    EXPECT_EQ(ShownTime(), "29m59s");
    Game.Clock.Advance(std::chrono::minutes(30));
    Game.Step(60);
    EXPECT_EQ(view.Lives->amount->Content, "5") << "it has grown back";

    lives.SetLife(1);
    // The clock jumps while the game is out of focus. Of the 35 minutes, 30 bring the second life
    // and 5 count towards the third, so just under 25 minutes remain.
    Game.Root->Stage().Screen.FocusChanged.Raise(false);
    Game.Clock.Advance(std::chrono::minutes(35));
    Game.Root->Stage().Screen.FocusChanged.Raise(true);
    EXPECT_EQ(ShownTime(), "24m59s") << "the next one has come while the phone slept";
    EXPECT_EQ(view.Lives->amount->Content, "2");
    lives.SetLife(5);

    wallet.Deposit({Consumable::InfiniteLife, std::chrono::days(5)}, "test");
    EXPECT_EQ(ShownTime(), "2d 23h") << "three days are the most";
    EXPECT_TRUE(view.Lives->infiniteIcon->IsActive());

    auto& topArea = Get<MetaTopAreaController>();
    topArea.ToggleGoldenHeart(true, false, false);
    // The text under the golden heart is kept and compared with itself, so taking a life must not
    // change it. Switching the heart off brings back the time of the infinite lives.
    const std::string golden = ShownTime();
    lives.TakeLife();
    EXPECT_EQ(ShownTime(), golden) << "while the yard is full";
    topArea.ToggleGoldenHeart(false, false, false);
    EXPECT_EQ(ShownTime(), "2d 23h");
}

// Whenever between two frames it does.
TEST_F(TopArea, CountsDownToTheNextLifeWhenOneHasCome)
{
    auto& lives = Game.Get<LifeManager>();
    for (int later = 0; later < 17; ++later)
    {
        lives.SetLife(1);
        // Stops 1100 to 1116 ms before the life is due and lets the 90 frames cross that moment.
        // At 60 frames a second a frame lasts just under 17 ms, so the 17 offsets cover every
        // millisecond at which the life can come within one.
        Game.Clock.Advance(lives.RemainingRegenTime() - std::chrono::milliseconds(1100 + later));
        Game.Step(90);
        EXPECT_EQ(lives.Life(), 2);
        EXPECT_EQ(ShownTime(), "29m59s");
    }
}

} // namespace Vorsk::World

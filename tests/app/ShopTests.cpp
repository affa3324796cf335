/*
 * Drives the whole game through purchases against a scripted store and checks what the player sees
 * and owns. A test first sets how the store will behave (its answers in Game.Store.Script, or
 * whether it is reachable or slow), then taps a buy button, steps time on and looks at the status
 * popups, the wallet and the counter at home. That order matters: a script has to stand before the
 * tap that uses it, and a result popup is closed with its own button before the next purchase.
 * Steps are counted as 60 to a second, so delays of the store and step counts can be compared.
 * Shop covers the shop page and single offers, Chain starts in the middle of the endless offers,
 * and the tests of ShopWithoutAStore build their own game because the store must be silent from
 * the first start.
 */
#include "app/PlayerAtHome.h"
#include "economy/GameToWorldContext.h"
#include "economy/shop/OvrinProductView.h"
#include "economy/shop/OvrinProductViewFactory.h"
#include "economy/shop/ShopController.h"
#include "economy/store/EndlessOffersManager.h"
#include "economy/store/OvrinIAPManager.h"
#include "economy/store/StoreOfferManager.h"
#include "ui/effects/CanvasParticle.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaScreenId.h"
#include "world/yard/NextLevelButton.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <set>
#include <string>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

// The helpers look their views up at each call instead of keeping them, so they can still be used
// after Game.Restart() or a change of scene.
class Shop : public PlayerAtHome
{
protected:
    // Needs a way home, since the shop is entered by tapping the coin counter there. ASSERT_TRUE
    // leaves only this helper when it fails, and the calling test goes on.
    void Open()
    {
        ASSERT_TRUE(Game.StepUntilHome());
        Tap(Game.Home().Coins);
        Game.Step(30);
    }
    ShopScreenView& Page() { return Game.Home().Scene.GetInTree<ShopScreenView>(); }

    // Finds a card by the exact text of its price, so comma, space and euro sign count. The number
    // of cards in a row is asked for too, because a price alone need not name one product:
    // RescueBundle1 also costs 1,99 €. The first match wins, and no match throws, which fails the
    // test at once rather than tapping nothing.
    const ButtonView& Price(const std::string& price, int cardsInRow)
    {
        for (const OvrinProductView* card : Page().container->AllInTree<OvrinProductView>())
            if (card->priceText->Content == price && card->CardsInRow == cardsInRow)
                return *card->buyButton;
        throw std::logic_error("Nothing is sold for " + price);
    }
    // The smallest pack of coins.
    const ButtonView& PriceOfCoins() { return Price("1,99 €", 3); }
    // Can be called again while the shop is open, since it only goes there when another screen is
    // current. It returns without waiting for the store's answer, so that the caller can look at
    // the cover or tap once more before stepping on.
    void BuyCoins()
    {
        if (Game.Home().Services.Get<World::MetaNavigationController>().CurrentScreenId() !=
            World::MetaScreenId::Shop)
            Open();
        // The pack has to be in view before its button is tapped. Tests that buy the 3,99 € pack
        // move to the other end, {0, 1}, so the position is set anew here each time.
        Page().scrollRect->SetPosition({0, 0});
        Game.Step(2);
        Game.Tap(PriceOfCoins());
    }

    bool IsShown(const StatusPopupView& popup) { return popup.Owner().Get<Popup>().IsShown(); }
    ShopScreenStatusPopupHolder& Status() { return View<ShopScreenStatusPopupHolder>(); }
    // What the wallet holds. The counter at home, read with GetLastSetAmount(), follows later,
    // when what was bought has arrived there; tests that check the delivery wait until both are
    // equal.
    int Coins() { return Owned(Consumable::Coin); }
};

TEST_F(Shop, SaysHowAPurchaseEnds)
{
    using enum Engine::StoreAnswer;
    // The sum that is expected so far, carried from round to round. Paid adds 1000, PaidTwice adds
    // 1000 and not 2000, Refused adds nothing and the last Paid adds 1000, so the loop ends 3000
    // above the start.
    int coins = Coins();
    for (const auto& [turn, hasPaid] :
         {std::pair{Engine::StoreTurn{Paid}, true}, std::pair{Engine::StoreTurn{PaidTwice, 1s}, true},
          std::pair{Engine::StoreTurn{Refused, 1s}, false}, std::pair{Engine::StoreTurn{Paid, 2s}, true}})
    {
        Game.Store.Script = {turn};
        BuyCoins();
        EXPECT_TRUE(Status().loadingView->Owner().IsActive());
        Game.TapInHaste(PriceOfCoins()); // lies below the cover
        // Three seconds, more than the slowest answer of the table, which takes two.
        Game.Step(180);
        coins += hasPaid ? 1000 : 0;
        EXPECT_EQ(Coins(), coins);
        EXPECT_FALSE(Status().loadingView->Owner().IsActive());
        // Exactly one of the two popups may be up. The one that is shown has to be closed below,
        // or it would still be there in the next round.
        EXPECT_EQ(IsShown(*Status().successView), hasPaid);
        EXPECT_EQ(IsShown(*Status().failView), !hasPaid);
        Tap(hasPaid ? *Status().successView->continueButton : *Status().failView->continueButton);
        Game.Step(30); // until what was bought is on its way home
    }
}

// Which are longer in some countries.
TEST_F(Shop, HasPricesThatCanBeRead)
{
    Open();
    for (const OvrinProductView* card : Page().container->AllInTree<OvrinProductView>())
    {
        // The real price is overwritten with a long one, so the check doesn't depend on what the
        // store of the test charges.
        Engine::Text& price = *card->priceText;
        price.Content = "Rp 1.499.000,00";
        // Lays the text out in the rect of its own label and takes the size it ends up with, which
        // shrinks when the text is too long for the room.
        const float size = price.Lay(price.Owner().Get<Engine::Rect>().Size()).Size;
        // Cards that share a row are narrower and may go down further than a card that has the row
        // to itself. Both limits are exclusive: a size of exactly 27 or 36 fails.
        EXPECT_GT(size, card->CardsInRow > 1 ? 27 : 36) << card->Owner().Name;
    }
}

// Boosters to the button that they help behind.
TEST_F(Shop, BringsHomeWhatIsBought)
{
    Open();
    Page().scrollRect->SetPosition({0, 1});
    Game.Step(2);
    Tap(Price("3,99 €", 1));
    Game.Step(60);
    Tap(*Status().successView->continueButton);
    const HomeParts home = Game.Home();
    // Taken once, as the mark that the flying things are measured against.
    const Engine::Vec3f play = home.Play.Owner().WorldPosition();
    EXPECT_TRUE(Game.StepUntil(
        [&]
        {
            // Inactive particles are left out, so one that lies unused near the button can't pass
            // for a booster that has arrived. Nearer than 60 units counts as there.
            return std::ranges::any_of(home.Scene.AllInTree<CanvasParticle>(Engine::Inactive::Skip),
                                       [&](const CanvasParticle* thing)
                                       { return (thing->Owner().WorldPosition() - play).Length() < 60; });
        },
        600));
    EXPECT_TRUE(Game.StepUntil([&] { return home.Coins.GetLastSetAmount() == Coins(); }, 120));
}

TEST_F(Shop, TakesNobodyHomeToAGoldRushThatIsOver)
{
    // The booster lasts one minute and the clock is moved on by two below, so it runs out while
    // the player is in the shop.
    Game.Get<ICurrencyInventory>().Deposit({Consumable::SocialBooster2, 1min}, "test");
    // The deposit is made behind the back of the home screen, so the button is set up by hand. The
    // ASSERT below makes sure that there is a badge at all which can go away.
    Game.Home().Services.Get<World::NextLevelButton>().SetUpPlayButton();
    const MultiplierView& badge = *Game.Home().Play.multiplierView;
    ASSERT_TRUE(badge.labelDuration->IsActive());
    Open();
    Game.Clock.Advance(2min);
    BuyCoins();
    Game.Step(60);
    Tap(*Status().successView->continueButton);
    EXPECT_TRUE(Game.StepUntil([&] { return badge.multiplierImage->Tint.a == 0; }, 600));
    EXPECT_FALSE(badge.labelDuration->IsActiveSelf());
    Game.Step(60);
    // The badge was faded out by its alpha. Setting up a new multiplier has to bring the alpha
    // back to 1, or the badge would be there and yet invisible.
    Game.Home().Play.SetupMultiplier(2, {});
    EXPECT_EQ(badge.multiplierImage->Tint.a, 1) << "the next one can be seen";
}

TEST_F(Shop, DoesNotFlashWhenTheStoreAnswersAtOnce)
{
    const Engine::Object& cover = Status().loadingView->Owner();
    float darkest = 0;
    // Looks at the cover after each step, because a flash would be over by the time the test
    // checks anything. The alpha counts only while the cover is active.
    const Engine::Connection stepped = Game.Stepped.Connect(
        [&]
        {
            if (cover.IsActive())
                darkest = std::max(darkest, cover.Get<Engine::CanvasGroup>().Alpha);
        });
    Game.Store.Script = {{Engine::StoreAnswer::Refused}};
    BuyCoins();
    Game.Step(30);
    EXPECT_TRUE(IsShown(*Status().failView));
    // Above 0 proves that the cover did come up and was measured; below 0.5 proves that the answer
    // came while it was still faint.
    EXPECT_GT(darkest, 0);
    EXPECT_LT(darkest, 0.5f);
}

// The payment takes longer than the player wants to wait.
TEST_F(Shop, DeliversWhatIsPaidLate)
{
    const int coins = Coins();
    Game.Store.Script = {{Engine::StoreAnswer::Paid, 60s}};
    BuyCoins();
    // Nine of the sixty seconds: the payment is still open, and the cover has a button to leave
    // by.
    Game.Step(60 * 9);
    Tap(*Status().loadingView->leaveButton);
    EXPECT_TRUE(IsShown(*Status().pendingView));
    Tap(*Status().pendingView->continueButton);
    // A second try while the first is unpaid. It has to end in the pending popup again and must
    // not start another purchase, which is why the sum below grows by 1000 and not by 2000.
    BuyCoins();
    Game.Step(30);
    EXPECT_TRUE(IsShown(*Status().pendingView)) << "one at a time";
    Tap(*Status().pendingView->continueButton);
    EXPECT_EQ(Coins(), coins);
    // With the nine seconds from before this is past the sixty that the payment takes.
    Game.Step(60 * 60);
    EXPECT_EQ(Coins(), coins + 1000);
    EXPECT_TRUE(IsShown(*Status().successView));
    Tap(*Status().successView->continueButton);
    EXPECT_TRUE(Game.StepUntil([this] { return Game.Home().Coins.GetLastSetAmount() == Coins(); }, 600));
}

// A parent takes days to allow it, and the child asks for something else, and for the same again.
TEST_F(Shop, NamesWhatKeepsOthersFromBeingBought)
{
    // Expects the pending popup to name the pack of coins, whatever was tapped last, and closes it
    // so that the next tap gets through. A failed ASSERT leaves only the lambda.
    const auto expectCoins = [this]
    {
        ASSERT_TRUE(IsShown(*Status().pendingView));
        EXPECT_EQ(Status().pendingView->messageText->String.Arguments.at(0), "Handful of coins");
        Tap(*Status().pendingView->continueButton);
    };
    // The store gives no answer at all, so the purchase stays open for the rest of the test, even
    // across the restart.
    Game.Store.Script = {{Engine::StoreAnswer::None}};
    BuyCoins();
    Game.Step(60 * 9);
    Tap(*Status().loadingView->leaveButton);
    expectCoins();
    Page().scrollRect->SetPosition({0, 1});
    Game.Step(2);
    Tap(Price("3,99 €", 1));
    expectCoins();
    Game.Restart();
    Open();
    // After the restart the store itself refuses, with the reason that the same thing is already
    // pending. That has to be told as waiting and not as a failure.
    Game.Store.Script = {{Engine::StoreAnswer::Refused, 1s, Engine::PurchaseFailure::AlreadyPending}};
    BuyCoins();
    Game.Step(90);
    EXPECT_FALSE(IsShown(*Status().failView));
    expectCoins();
}

// Who has left before everything is saved would never hear of it.
TEST_F(Shop, TellsOfAPurchaseTheMomentItIsInTheWallet)
{
    bool isTold = false;
    // Looks at the popup inside the signal itself. After the 60 steps below it would be up in any
    // case and prove nothing about the moment. No script is set here: the store then pays by
    // itself.
    const Engine::Connection given = Game.Get<OvrinIAPManager>().OnSuccess.Connect(
        [&](const OvrinProduct&) { isTold = IsShown(*Status().successView); });
    BuyCoins();
    Game.Step(60);
    EXPECT_TRUE(isTold);
}

TEST_F(Shop, DeliversWhatWasPaidWhenTheGameWasClosed)
{
    const int coins = Coins();
    Game.Store.Script = {{Engine::StoreAnswer::Paid, 5s}};
    BuyCoins();
    // Ten steps are far less than the five seconds of the payment, so the game closes before it is
    // paid.
    Game.Step(10);
    Game.Restart();
    Game.Step(60 * 10);
    EXPECT_EQ(Coins(), coins + 1000);
    EXPECT_TRUE(IsShown(*Status().successView));
    Tap(*Status().successView->continueButton);
    // The second start checks that the delivery was remembered: the sum stays at 1000 more and no
    // popup comes again.
    Game.Restart();
    Game.Step(60 * 10);
    EXPECT_EQ(Coins(), coins + 1000);
    EXPECT_FALSE(IsShown(*Status().successView));
}

// It comes while home counts what a level has brought, where no button works.
TEST_F(Shop, TellsOfWhatIsPaidLateWhenThePlayerCanAnswer)
{
    Game.Get<Engine::TaskScope>().Start(Game.Root->Scenes().LoadWorldAsync(
        std::make_shared<GameToWorldContext>(GameToWorldContext{.Empty = false, .CompletedLevel = true})));
    Game.Step(3); // until the old scene has gone
    // Bought straight from the manager, since no button can be tapped at this time.
    const Engine::Task<bool> purchase = Game.Get<OvrinIAPManager>().Purchase(
        *Game.Get<OvrinProductCatalogue>().GetOvrinProduct(OvrinProductId::CoinPackage1));
    ASSERT_TRUE(Game.StepUntil([this] { return IsShown(*Status().successView); }));
    Game.Step(30); // until it has come in
    Tap(*Status().successView->continueButton);
    EXPECT_FALSE(IsShown(*Status().successView));
}

TEST_F(Shop, TellsOfEachThatIsPaidLate)
{
    // One turn for each purchase, in the order they are made. Both take a minute, and the game
    // restarts before either is paid.
    Game.Store.Script = {{Engine::StoreAnswer::Paid, 60s}, {Engine::StoreAnswer::Paid, 60s}};
    BuyCoins();
    Game.Step(10);
    Game.Restart();
    Open();
    Page().scrollRect->SetPosition({0, 1});
    Game.Step(2);
    Tap(Price("3,99 €", 1));
    Game.Restart();
    Game.Step(60 * 70);
    // A set, so that being told twice of the same product counts once. Two entries mean that both
    // products were named.
    std::set<std::string> told;
    for (int payment = 0; payment < 2; ++payment)
    {
        ASSERT_TRUE(IsShown(*Status().successView));
        told.insert(Status().successView->messageText->String.Arguments.at(0));
        Tap(*Status().successView->continueButton);
        // Gives the next popup time to follow. After the second round this makes sure that no
        // third one comes.
        Game.Step(60);
    }
    EXPECT_EQ(told.size(), 2u);
    EXPECT_FALSE(IsShown(*Status().successView));
    EXPECT_TRUE(Game.StepUntil([this] { return Game.Home().Coins.GetLastSetAmount() == Coins(); }, 600));
}

// An older payment arrives while the player waits for another one.
TEST_F(Shop, TellsOfEachThatIsPaidAtTheSameMoment)
{
    // The first payment is left over from before the restart; the player waits under the cover for
    // the second.
    Game.Store.Script = {{Engine::StoreAnswer::Paid, 60s}, {Engine::StoreAnswer::Paid, 60s}};
    BuyCoins();
    Game.Step(10);
    Game.Restart();
    Open();
    Page().scrollRect->SetPosition({0, 1});
    Game.Step(2);
    Game.Tap(Price("3,99 €", 1));
    // The key tells the two kinds apart: Shop_PurchaseArrived for the older payment,
    // Shop_PurchaseDone for the one being waited for. They have to come one after the other, and
    // the later must not replace the first.
    const auto message = [this] { return Status().successView->messageText->String.Key; };
    ASSERT_TRUE(Game.StepUntil([this] { return IsShown(*Status().successView); }));
    Game.Step(60 * 20); // until both are there
    EXPECT_FALSE(Status().loadingView->Owner().IsActive());
    EXPECT_EQ(message(), "Shop_PurchaseArrived");
    Tap(*Status().successView->continueButton);
    ASSERT_TRUE(Game.StepUntil([this] { return IsShown(*Status().successView); }));
    EXPECT_EQ(message(), "Shop_PurchaseDone");
    Game.Step(30); // until it has come in
    Tap(*Status().successView->continueButton);
    EXPECT_FALSE(IsShown(*Status().successView));
}

TEST_F(Shop, StaysClosedWithoutAStore)
{
    // Set before the restart, so that the game starts up without a store.
    Game.Store.IsReachable = false;
    Game.Restart();
    Open();
    EXPECT_TRUE(Page().closedText->IsActive());
    // Leaves the shop, because it is the next opening that has to ask the store again and fill the
    // page.
    Game.Home().Services.Get<World::MetaNavigationController>().NativeNavigate(
        static_cast<int>(World::MetaScreenId::Home));
    Game.Store.IsReachable = true;
    Open();
    EXPECT_TRUE(Page().Populated());
    EXPECT_FALSE(Page().closedText->IsActive());
}

// It stands first, and goes when it has been bought. So it does in the popup, which is also there in levels.
TEST_F(Shop, SellsTheRunningOfferOnce)
{
    // Written straight into the data of the running game, so the offer is there without waiting
    // for the game to choose one.
    Game.Get<IMutableStorage<StoreOffer>>().Data() = {.ProductId = OvrinProductId::ConversionOffer1Step1,
                                                      .Expires = Game.Get<Engine::IClock>().UtcNow() + 1h};
    ASSERT_TRUE(Game.StepUntilHome());
    Game.Get<ShopController>().Start(true, true);
    Game.Step(30);
    const auto& popup = View<ShopScreenPopupView>();
    EXPECT_TRUE(popup.container->FindInTree<OvrinProductView>()->countdownText);
    Tap(*popup.closeButton);
    Open();
    // Looks up the first card anew each time, as the cards change after a purchase. Only the card
    // of an offer has a countdownText here, so its absence means that the offer has left the first
    // place.
    const auto first = [&] { return Page().container->FindInTree<OvrinProductView>(); };
    ASSERT_TRUE(first()->countdownText);
    EXPECT_TRUE(first()->countdownText->Owner().IsActive());
    const int coins = Coins();
    Tap(*first()->buyButton);
    Game.Step(60);
    EXPECT_EQ(Coins(), coins + 1000);
    EXPECT_FALSE(first()->countdownText);
    // The popup was closed long before, but it has to drop the offer as well, or it could be
    // bought again in a level.
    EXPECT_FALSE(popup.container->FindInTree<OvrinProductView>()->countdownText);
    EXPECT_EQ(Game.Get<StoreOfferManager>().GetCurrentOffer()->ProductId, OvrinProductId::None);
}

TEST_F(Shop, SellsAnOfferOnceWhoseTimeIsUpMeanwhile)
{
    Game.Get<IMutableStorage<StoreOffer>>().Data() = {.ProductId = OvrinProductId::ConversionOffer1Step1,
                                                      .Expires = Game.Get<Engine::IClock>().UtcNow() + 1h};
    Open();
    const auto first = [&] { return Page().container->FindInTree<OvrinProductView>(); };
    ASSERT_TRUE(first()->countdownText);
    // The offer runs for one hour. The clock goes past its end while the card is still on the
    // page, and the tap buys it all the same.
    Game.Clock.Advance(2h);
    Tap(*first()->buyButton);
    Game.Step(60);
    EXPECT_FALSE(first()->countdownText) << "it is still on sale";
}

TEST_F(Shop, ShowsTheRunningOfferByItself)
{
    Game.Store.IsReachable = false;
    Game.Restart();
    ASSERT_TRUE(Game.StepUntilIn("World"));
    Game.Store.IsReachable = true; // by the time of the first touch
    Game.Get<IMutableStorage<StoreOffer>>().Data() = {.ProductId = OvrinProductId::ConversionOffer1Step2,
                                                      .Expires = Game.Get<Engine::IClock>().UtcNow() + 1h};
    // Offers with an icon of their own are tested from level 25, the endless chain from level 41.
    ComeHomeAt(25);
    const int coins = Coins();
    Tap(Game.Home().StoreOfferIcon);
    Game.Step(30);
    Tap(*Game.Home().StoreOffer().purchaseButton);
    Game.Step(60);
    EXPECT_EQ(Coins(), coins + 2000);
    Tap(*Status().successView->continueButton);
    EXPECT_FALSE(Game.Home().StoreOffer().Owner().IsActive());
    EXPECT_FALSE(Game.Home().StoreOfferIcon.Owner().IsActive());
}

TEST_F(Shop, ShowsThePetBesideAnOfferInItsNewCoat)
{
    Game.Get<IMutableStorage<StoreOffer>>().Data() = {.ProductId = OvrinProductId::ConversionOffer1Step2,
                                                      .Expires = Game.Get<Engine::IClock>().UtcNow() + 1h};
    ComeHomeAt(25);
    Tap(Game.Home().StoreOfferIcon);
    Game.Step(30);
    const ShopOfferPopupView& offer = Game.Home().StoreOffer();
    Tap(*offer.closeButton);
    // The coat changes after the popup has been opened once. It must therefore take the colour
    // each time it opens, not only the first time.
    Game.Get<Engine::TaskScope>().Start(
        Game.Get<IUserProfileManager>().SavePet({.type = Online::PetType::Cat, .colorId = 5}));
    Tap(Game.Home().StoreOfferIcon);
    Game.Step(30);
    EXPECT_EQ(offer.petContainer->Owner().GetInTree<PetColorPattern>().ColorId, 5);
}

// The store may answer when he is about to play.
TEST_F(Shop, ShowsNoOfferOverWhatThePlayerHasOpened)
{
    auto& offer = Game.Get<IMutableStorage<StoreOffer>>();
    offer.Data() = {.ProductId = OvrinProductId::ConversionOffer1Step2,
                    .Expires = Game.Get<Engine::IClock>().UtcNow() + 1h};
    // This offer has to outlive the restart below, so writing it into the data isn't enough and it
    // is saved too.
    offer.Save();
    Game.Store.IsSlow = true;
    Game.Restart();
    ASSERT_TRUE(Game.StepUntilIn("World"));
    auto& input = Game.Home().Services.Get<WorldInputToggler>();
    // Until the input is free the tap on Play would be lost, and the test would prove nothing.
    ASSERT_TRUE(Game.StepUntil([&] { return !input.IsAnythingLocked(); }));
    Game.Tap(Game.Home().Play);
    ASSERT_TRUE(Game.StepUntil([this] { return View<PlayPopupView>().IsShown(); }));
    // Now the store answers, with the play popup already open. The offer must stay away.
    Game.Store.IsSlow = false;
    Game.Step(30);
    EXPECT_FALSE(Game.Home().StoreOffer().Owner().IsActive());
}

TEST(ShopWithoutAStore, SaysThatItIsClosedUntilThereIsAConnection)
{
    PlayedGame game;
    // Has to be set before the first step of the game, which is why this test doesn't use the
    // fixture.
    game.Store.IsReachable = false;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    game.GivePet();
    game.Get<ILevelProgressionManager>().SetCurrentLevel(25);
    game.Get<IMutableStorage<StoreOffer>>().Data() = {.ProductId = OvrinProductId::ConversionOffer1Step2,
                                                      .Expires = game.Get<Engine::IClock>().UtcNow() + 1h};
    ASSERT_TRUE(game.ComeHome());
    game.Step(60);
    const auto& popup = game.Get<ShopScreenPopupView>();
    EXPECT_FALSE(popup.Owner().IsActive()) << "by itself";
    game.Tap(game.Home().StoreOfferIcon);
    game.Step(20);
    EXPECT_TRUE(popup.closedText->IsActive());

    game.Store.IsReachable = true;
    // The signal is raised by hand. The popup stays open meanwhile and has to fill itself within
    // two steps.
    game.Get<Online::IConnectionHandler>().OnConnected.Raise();
    game.Step(2);
    EXPECT_TRUE(popup.Populated()) << "while he looks on";
    EXPECT_FALSE(popup.closedText->IsActive());
}

// An icon leads on after two seconds, and nowhere once he has begun something else.
TEST(ShopWithoutAStore, KeepsNobodyWaitingWhileItIsSilent)
{
    PlayedGame game;
    game.Store.IsSlow = true;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    game.GivePet();
    game.Get<ILevelProgressionManager>().SetCurrentLevel(41);
    game.Get<IMutableStorage<StoreOffer>>().Data() = {.ProductId = OvrinProductId::ConversionOffer1Step2,
                                                      .Expires = game.Get<Engine::IClock>().UtcNow() + 1h};
    ASSERT_TRUE(game.ComeHome());
    game.CalmHome();
    const HomeParts home = game.Home();
    // Steps on by 45, three quarters of a second. That is less than the two seconds an icon waits,
    // so a tap on Play right after it still comes in time.
    const auto tap = [&](const Engine::Component& target)
    {
        game.Tap(target);
        game.Step(45);
    };
    const auto& closed = game.Get<ShopScreenPopupView>();
    for (const OfferEventIconView* icon : {&home.StoreOfferIcon, &home.EndlessOffersIcon})
    {
        tap(*icon);
        tap(home.Play);
        // Together with the 45 steps of the tap this goes well past the two seconds. If the icon's
        // wait had not been dropped, its popup would be up by now.
        game.Step(60 * 3);
        EXPECT_TRUE(game.Get<PlayPopupView>().IsShown());
        EXPECT_FALSE(closed.Owner().IsActive() || home.EndlessOffers.IsShown());
        tap(*game.Get<PlayPopupView>().closeButton);
    }
    tap(home.StoreOfferIcon);
    // 45 steps and two seconds more make 2.75 seconds, so this time the icon has led on.
    game.Step(60 * 2);
    EXPECT_TRUE(closed.closedText->IsActive());
    tap(*closed.closeButton);
    tap(home.EndlessOffersIcon);
    game.Step(60 * 2);
    EXPECT_TRUE(home.EndlessOffers.IsShown());
    // Reads the third panel, which is one that is paid. at() throws if there are fewer. The price
    // has to change from Closed by itself while the popup is open.
    const auto price = [&]
    { return home.EndlessOffers.spawnPanel->Owner().AllInTree<OfferPanelView>().at(2)->buttonText->Content; };
    EXPECT_EQ(price(), "Closed");
    game.Store.IsSlow = false;
    game.Step(30);
    EXPECT_TRUE(price().ends_with("€")) << price();
}

// Where prices stand without the shop being opened: friendship coins, and the rescue in a level.
TEST(ShopWithoutAStore, HasPricesAgainOnceThereIsAConnection)
{
    PlayedGame game;
    game.Store.IsReachable = false;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    const auto price = [&]
    {
        // Asks the factory that makes the price texts, without any shop popup being opened, so
        // nothing but the connection can have brought the price back.
        const auto& products = game.Get<OvrinProductCatalogue>();
        return game.Get<OvrinProductViewFactory>().GetPriceText(
            *products.GetOvrinProduct(OvrinProductId::RescueBundle1));
    };
    EXPECT_EQ(price(), "Closed");
    game.Store.IsReachable = true;
    game.Get<Online::IConnectionHandler>().OnConnected.Raise();
    game.Step(2);
    EXPECT_EQ(price(), "1,99 €");
}

TEST_F(Shop, TakesAnOfferAwayThatIsPaidLate)
{
    Game.Get<IMutableStorage<StoreOffer>>().Data() = {.ProductId = OvrinProductId::ConversionOffer1Step2,
                                                      .Expires = Game.Get<Engine::IClock>().UtcNow() + 1h};
    ComeHomeAt(25);
    Tap(Game.Home().StoreOfferIcon);
    Game.Step(30);
    Game.Store.Script = {{Engine::StoreAnswer::Paid, 15s}};
    Game.Tap(*Game.Home().StoreOffer().purchaseButton);
    Game.Step(60 * 9);
    Tap(*Status().loadingView->leaveButton);
    Tap(*Status().pendingView->continueButton);
    // Leaving the cover doesn't take the offer away: it is not paid yet. The ten seconds below,
    // after nine already gone, reach past the fifteen of the payment.
    EXPECT_TRUE(Game.Home().StoreOffer().Owner().IsActive());
    Game.Step(60 * 10);
    EXPECT_FALSE(Game.Home().StoreOffer().Owner().IsActive());
}

TEST_F(Shop, TakesAnOfferAwayWhenItsTimeIsUp)
{
    Game.Get<IMutableStorage<StoreOffer>>().Data() = {.ProductId = OvrinProductId::ConversionOffer1Step2,
                                                      .Expires = Game.Get<Engine::IClock>().UtcNow() + 1h};
    ComeHomeAt(25);
    Tap(Game.Home().StoreOfferIcon);
    Game.Step(30);
    // Setting the clock a day ahead is not the same as time going by: the offer of one hour has to
    // survive it. Advance() below lets the hour really pass, and then the offer goes.
    Game.Clock.SetUtcNow(Game.Clock.UtcNow() + 24h);
    Game.Step(30);
    EXPECT_TRUE(Game.Home().StoreOffer().Owner().IsActive()) << "nobody sets the time of an offer";
    Game.Clock.Advance(1h);
    Game.Step(30);
    EXPECT_FALSE(Game.Home().StoreOffer().Owner().IsActive());
    EXPECT_FALSE(Game.Home().StoreOfferIcon.Owner().IsActive());
}

// A free one, then one that is paid: at once, late, or not at all.
TEST_F(Shop, SellsAChainOfOffersOneByOne)
{
    ComeHomeAt(41);
    const auto panels = [&]
    { return Game.Home().EndlessOffers.spawnPanel->Owner().AllInTree<OfferPanelView>(); };
    // Gives back how many offers the chain has moved on: 1 when one was sold, 0 when not. The
    // hasty second tap is part of it, since a result of 2 would mean that it had bought the next
    // offer too.
    const auto buy = [&](std::size_t panel)
    {
        const std::int32_t index = Game.Get<EndlessOffersManager>().CurrentOfferIndex();
        Game.Tap(*panels()[panel]->buyButton);
        Game.TapInHaste(*panels()[panel]->buyButton);
        Game.Step(240);
        return Game.Get<EndlessOffersManager>().CurrentOfferIndex() - index;
    };
    EXPECT_TRUE(Game.Get<EndlessOffersManager>().HasShowedPopup());
    Tap(Game.Home().EndlessOffersIcon);
    Game.Step(30);
    ASSERT_EQ(panels().size(), 6u);
    EXPECT_EQ(buy(1), 0) << "locked";
    EXPECT_EQ(panels()[0]->buttonText->Content, "Free");
    EXPECT_EQ(buy(0), 1);
    // Up to six panels are shown of what is left. Of ten offers nine remain after the first, so
    // there are still six.
    EXPECT_EQ(panels().size(), 6u);
    EXPECT_EQ(buy(0), 1);
    EXPECT_TRUE(panels()[0]->buttonText->Content.ends_with("€"));
    Game.Store.Script = {{Engine::StoreAnswer::Refused}};
    EXPECT_EQ(buy(0), 0);
    Tap(*Status().failView->continueButton);
    // The script had a single turn, and it has been used up by the refusal. The store pays again
    // from here on, and the same offer must still be for sale.
    EXPECT_EQ(buy(0), 1);
    // Buys until there is no offer left. The ASSERT also ends the loop if the chain stops moving,
    // which would otherwise go on for ever.
    while (Game.Get<EndlessOffersManager>().FetchOffer(0))
        ASSERT_EQ(buy(0), 1);
    EXPECT_TRUE(panels().empty());
    EXPECT_TRUE(Game.Home().EndlessOffers.NextChain->Owner().IsActive());
    Tap(*Game.Home().EndlessOffers.closeButton);
    EXPECT_FALSE(Game.Home().EndlessOffers.Owner().IsActive());
}

TEST_F(Shop, GivesWhatIsFreeToAHastyFinger)
{
    ComeHomeAt(41);
    Tap(Game.Home().EndlessOffersIcon);
    const ButtonView* take = nullptr;
    // Takes the button in the first step it can be found, without the usual wait for the popup to
    // come in.
    ASSERT_TRUE(Game.StepUntil(
        [&]
        {
            const auto buttons = Game.Buttons();
            const auto found = std::ranges::find_if(buttons, [](const ButtonView* button)
                                                    { return button->Owner().Find<Engine::Costly>(); });
            take = found == buttons.end() ? nullptr : *found;
            return take != nullptr;
        },
        60));
    Game.TapInHaste(*take);
    Game.Step(240);
    EXPECT_EQ(Game.Get<EndlessOffersManager>().CurrentOfferIndex(), 1);
}

// The player is in the middle of the chain of the day.
class Chain : public Shop
{
protected:
    // The index is set before the popup opens, because the panels are made from it: ten offers
    // less five sold leave five.
    Chain()
    {
        ComeHomeAt(41);
        Data().CurrentOfferIndex = Sold;
        Open();
        EXPECT_EQ(Panels().size(), 5u);
    }

    // Hides Shop::Open() for the tests of this class. BuyCoins() is bound to the one of Shop and
    // would still open the shop.
    void Open()
    {
        Tap(Game.Home().EndlessOffersIcon);
        Game.Step(30);
    }
    // Collected anew on each call, since the panels change with every step that is sold.
    std::vector<OfferPanelView*> Panels()
    {
        return Game.Home().EndlessOffers.spawnPanel->Owner().AllInTree<OfferPanelView>();
    }
    EndlessOfferData& Data() { return Game.Get<IMutableStorage<EndlessOfferData>>().Data(); }

    static constexpr int Sold = 5; // of ten; the next one is paid
};

TEST_F(Chain, GoesWithItsDay)
{
    EXPECT_TRUE(Game.Home().EndlessOffersIcon.Owner().IsActive());
    EXPECT_TRUE(Game.Home().EndlessOffers.Owner().IsActive());
    // An hour more than a day, so the chain is over whatever the time of its start.
    Game.Clock.Advance(25h);
    Game.Step(60);
    EXPECT_FALSE(Game.Home().EndlessOffersIcon.Owner().IsActive());
    EXPECT_FALSE(Game.Home().EndlessOffers.Owner().IsActive());
}

TEST_F(Chain, GoesOnWhenAStepIsPaidLate)
{
    Game.Store.Script = {{Engine::StoreAnswer::Paid, 15s}};
    Game.Tap(*Panels()[0]->buyButton);
    Game.Step(60 * 9);
    // Given up after nine of the fifteen seconds. The payment comes in the next ten, with the
    // popup of the chain still open, and has to move both the index and the panels.
    Tap(*Status().loadingView->leaveButton);
    Tap(*Status().pendingView->continueButton);
    Game.Step(60 * 10);
    Tap(*Status().successView->continueButton);
    EXPECT_EQ(Data().CurrentOfferIndex, Sold + 1);
    EXPECT_EQ(Panels().size(), 4u) << "the step that was bought is still on sale";
}

TEST_F(Chain, GivesWhatIsFreeWhileAPurchaseWaits)
{
    Data().CurrentOfferIndex = 0;
    Game.Store.Script = {{Engine::StoreAnswer::None}};
    // A purchase of something else that gets no answer. What is free doesn't go through the store,
    // so it must neither wait for it nor bring up the pending popup.
    const Engine::Task<bool> waiting = Game.Get<OvrinIAPManager>().Purchase(
        *Game.Get<OvrinProductCatalogue>().GetOvrinProduct(OvrinProductId::CoinPackage1));
    Game.Tap(*Panels()[0]->buyButton);
    Game.Step(240);
    EXPECT_EQ(Data().CurrentOfferIndex, 1);
    EXPECT_FALSE(IsShown(*Status().pendingView));
}

TEST_F(Chain, SellsOnAfterItWasClosedInAHurry)
{
    Game.Tap(*Panels()[0]->buyButton);
    Game.Step(10);
    // Closed while the first purchase is still under way. Opened again, the popup has to show four
    // panels and sell the next one, which makes two steps in all.
    Tap(*Game.Home().EndlessOffers.closeButton);
    ASSERT_TRUE(Game.StepUntilHome());
    Open();
    Game.Step(120);
    EXPECT_EQ(Panels().size(), 4u);
    Game.Tap(*Panels()[0]->buyButton);
    Game.Step(240);
    EXPECT_EQ(Data().CurrentOfferIndex, Sold + 2);
}

TEST_F(Chain, BringsHomeWhatASecondFingerHasClosedItOver)
{
    Game.Step(60);
    Game.Store.Script = {{Engine::StoreAnswer::Paid, 1s}};
    Engine::Input& fingers = Game.Root->Stage().Input;
    // Both places are worked out before either finger goes down, while the popup stands still.
    const std::array places{Game.PixelOf(*Panels()[0]->buyButton),
                            Game.PixelOf(*Game.Home().EndlessOffers.closeButton)};
    // Both fingers go down before the one step between, so buying and closing fall into the same
    // frame.
    for (int finger = 0; finger < 2; ++finger)
        fingers.Press(finger, places[static_cast<std::size_t>(finger)]);
    Game.Step();
    for (int finger = 0; finger < 2; ++finger)
        fingers.Lift(finger, places[static_cast<std::size_t>(finger)]);
    // Read before the payment, which takes a second. First the wallet has to rise, and then the
    // counter at home has to follow, although the popup that would have sent the coins off is
    // closed.
    const int coins = Coins();
    ASSERT_TRUE(Game.StepUntil([&] { return Coins() > coins; }, 120));
    EXPECT_TRUE(Game.StepUntil([&] { return Game.Home().Coins.GetLastSetAmount() == Coins(); }, 600));
}

TEST_F(Chain, LeavesNoCoverWhenTheSceneChanges)
{
    Game.Store.Script = {{Engine::StoreAnswer::Paid, 5s}};
    Game.Tap(*Panels()[0]->buyButton);
    // The scene changes with the payment still five seconds off. The step has to be counted all
    // the same, and the cover must not be left lying over the new scene.
    const auto home = Game.Root->Scenes().LoadWorldAsync(nullptr);
    Game.Step(60 * 8);
    EXPECT_EQ(Data().CurrentOfferIndex, Sold + 1);
    EXPECT_FALSE(Status().loadingView->Owner().IsActive());
}

} // namespace Vorsk::Shared

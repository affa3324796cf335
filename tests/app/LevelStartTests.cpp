/*
 * Plays the way from home through the play popup into a level, and checks what is taken, given
 * back and shown. A test sets up the wallet, the lives or the level, taps views as a finger would,
 * lets frames pass and then reads the balances, the lives and which popups are up. Frames have to
 * pass between a tap and a check wherever a popup first has to come in or go. The stages of the
 * last test build on each other, since it walks through one home and compares a picture at each
 * stop.
 */
#include "app/PlayerAtHome.h"
#include "core/KeyValueStore.h"
#include "economy/shop/OvrinProductView.h"
#include "economy/store/EndlessOffersManager.h"
#include "economy/store/StoreOfferManager.h"
#include "engine/stage/GoldenShapes.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/window/Window.h"
#include "levels/LevelRuntimeManager.h"
#include "levels/start/PlayersStakes.h"
#include "online/PlayerIdListStorages.h"
#include "ui/popups/UpdateGamePopupView.h"

#include <algorithm>
#include <vector>

namespace Vorsk::Shared
{

using LevelStart = PlayerAtHome;

TEST_F(LevelStart, TakesChosenAndBoughtBoostersAlong)
{
    // The three slots start differently: one in stock to take, two of which none shall go, and
    // none at all, so that its slot leads to a purchase.
    Own(Consumable::PreGameBooster1, 1);
    Own(Consumable::PreGameBooster2, 2);
    Own(Consumable::PreGameBooster3, 0);
    Own(Consumable::Coin, 1900);
    OpenPlayPopup();
    const auto& slots = View<PlayPopupView>().boosterPanel->BoosterViews();
    Tap(*slots[0]);
    Tap(*slots[1]);
    Tap(*slots[1]); // not this one after all
    Tap(*slots[2]);
    Game.TapInHaste(*View<BuyBoosterPopupView>().purchaseButton); // meant for Play, which was there
    // The button to buy has just come up where Play was, so a tap in haste must not count as
    // consent. All 1900 coins are still there.
    EXPECT_EQ(Owned(Consumable::Coin), 1900);
    Tap(*View<BuyBoosterPopupView>().purchaseButton);
    EXPECT_EQ(Owned(Consumable::Coin), 0);
    // The pack holds three and costs the whole 1900, so the balance ends at exactly 0.
    EXPECT_EQ(Owned(Consumable::PreGameBooster3), 3);

    Tap(*View<PlayPopupView>().playButtonView);
    ASSERT_TRUE(Game.StepUntilIn("Game"));
    using enum Switcher::GridItemType;
    // Slots 0 and 2 are chosen. Slot 1 was tapped twice, which takes the choice back, and so it is
    // missing here.
    EXPECT_EQ(Game.Get<PlayPopupController>().Context().PreGameBoosters,
              (std::set{LineblastHorizontal, Colorbomb}));
    // The stakes are taken on the way into the level: 1 - 1 = 0 of the first, the second untouched
    // at 2, 3 - 1 = 2 of the third, and one life.
    EXPECT_EQ(Owned(Consumable::PreGameBooster1), 0);
    EXPECT_EQ(Owned(Consumable::PreGameBooster2), 2);
    EXPECT_EQ(Owned(Consumable::PreGameBooster3), 2);
    EXPECT_EQ(Game.Get<LifeManager>().Life(), LifeManager::MaxLives - 1);

    // The second call must add nothing. If the stakes were still on record, the first booster
    // would end at 2 and the third at 4.
    for (int i = 0; i < 2; ++i) // given back once
        Game.Get<PlayersStakes>().Return();
    EXPECT_EQ(Owned(Consumable::PreGameBooster1), 1);
    EXPECT_EQ(Owned(Consumable::PreGameBooster2), 2);
    EXPECT_EQ(Owned(Consumable::PreGameBooster3), 3);
    EXPECT_EQ(Game.Get<LifeManager>().Life(), LifeManager::MaxLives);
}

TEST_F(LevelStart, SaysWhenBoostersOpen)
{
    // Level 3 lies below level 5, where the label says this slot opens.
    ComeHomeAt(3);
    OpenPlayPopup();
    const PreGameBoosterItemView& slot = *View<PlayPopupView>().boosterPanel->BoosterViews()[1];
    // Checked before the tap, so that it is the tap that is seen to bring the label up.
    EXPECT_FALSE(slot.unlockLevel->Owner().IsActive());
    Tap(slot);
    EXPECT_EQ(slot.unlockLevel->Owner().Get<Engine::Text>().Content, "Level 5");
    // A tap on a locked slot explains, but must not choose: the context would carry the booster
    // into the level.
    EXPECT_TRUE(Game.Get<PlayPopupController>().Context().PreGameBoosters.empty());
}

// The server tells of it while the popup waits for the banner of an event.
TEST_F(LevelStart, ShowsNoLevelThatWasWonElsewhereMeanwhile)
{
    // The popup awaits the task that this handler returns. The level has to change within that
    // second, so the 30 frames stepped below must be shorter than it, and the 90 in all longer.
    const Engine::Connection banner = View<PlayPopupController>().OnPlayPopupShow.Connect(
        [this] { return Game.Root->Stage().Clock.DelayAsync(std::chrono::seconds(1)); });
    Game.Tap(Game.Home().Play);
    Game.Step(30);
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(41);
    Game.Step(60);
    EXPECT_FALSE(View<PlayPopupView>().IsShown());
    // Giving up on the popup must also give the button back, or the player could not start the
    // level that is now his.
    EXPECT_TRUE(Game.Home().Play.IsLive());
}

// He would buy it for nothing, and be shown that level again.
TEST_F(LevelStart, SellsNoBoosterForALevelThatWasWonElsewhereMeanwhile)
{
    // With none in stock a tap on the slot opens the purchase instead of choosing.
    Own(Consumable::PreGameBooster3, 0);
    OpenPlayPopup();
    Tap(*View<PlayPopupView>().boosterPanel->BoosterViews()[2]);
    Game.Step(30); // until it has come in
    // Without coins the purchase leads on to the shop, so that two more popups lie over the play
    // popup when the level changes.
    Own(Consumable::Coin, 0);
    Tap(*View<BuyBoosterPopupView>().purchaseButton);
    ASSERT_TRUE(View<ShopScreenPopupView>().IsLive());
    Game.Get<ILevelProgressionManager>().SetCurrentLevel(41);
    Game.Step(30);
    EXPECT_FALSE(View<BuyBoosterPopupView>().IsLive());
    EXPECT_FALSE(View<ShopScreenPopupView>().IsLive());
    EXPECT_FALSE(View<CoinCounterView>().Owner().IsActive()) << "it hides that of home";
}

// Both fingers go down on one pixel in the same frame and lift together, so Play could be clicked
// twice before the level has loaded. Only one life and one of the two boosters may go.
TEST_F(LevelStart, StartsOneLevelForTwoFingers)
{
    Own(Consumable::PreGameBooster1, 2);
    OpenPlayPopup();
    Tap(*View<PlayPopupView>().boosterPanel->BoosterViews()[0]);
    const Engine::Vec2f play = Game.PixelOf(*View<PlayPopupView>().playButtonView);
    Engine::Input& input = Game.Root->Stage().Input;
    // The presses go straight to the input of the stage, because two taps one after the other
    // would not hold both fingers down at once.
    for (const int finger : {0, 1})
        input.Press(finger, play);
    Game.Step();
    for (const int finger : {0, 1})
        input.Lift(finger, play);
    Game.Step(2);
    EXPECT_EQ(Game.Get<LifeManager>().Life(), LifeManager::MaxLives - 1);
    EXPECT_EQ(Owned(Consumable::PreGameBooster1), 1);
}

// An infinite one comes along in any case, and costs nothing; also when it was bought after a choice.
TEST_F(LevelStart, TakesInfiniteBoostersAlongForFree)
{
    // One of each is in stock, so that a wrongly charged booster would show as 0 at the end.
    Own(Consumable::PreGameBooster1, 1);
    Own(Consumable::PreGameBooster2, 1);
    OpenPlayPopup();
    const auto& slots = View<PlayPopupView>().boosterPanel->BoosterViews();
    Tap(*slots[0]);
    for (const Consumable infinite :
         {Consumable::InfinitePreGameBooster1, Consumable::InfinitePreGameBooster2})
        Game.Get<ICurrencyInventory>().Deposit({infinite, std::chrono::minutes(15)}, "test");
    // The panel needs a few frames to notice what was put into the wallet behind its back.
    Game.Step(5);
    EXPECT_TRUE(slots[1]->infiniteBooster->IsActive());
    // A second tap takes back a counted choice, but not an infinite booster: both are still
    // expected in the context.
    Tap(*slots[0]);
    Tap(*View<PlayPopupView>().playButtonView);
    ASSERT_TRUE(Game.StepUntilIn("Game"));
    EXPECT_EQ(Game.Get<PlayPopupController>().Context().PreGameBoosters.size(), 2u);
    // The first was chosen while it was still a counted one, and even so nothing is taken for it.
    EXPECT_EQ(Owned(Consumable::PreGameBooster1), 1);
    EXPECT_EQ(Owned(Consumable::PreGameBooster2), 1);
}

TEST_F(LevelStart, LeavesNoBadgeOfAGoldRushThatEndsMeanwhile)
{
    // The badge sits on the button at home, which the popup covers while the booster runs out.
    const MultiplierView& badge = *Game.Home().Play.multiplierView;
    Game.Get<ICurrencyInventory>().Deposit({Consumable::SocialBooster2, std::chrono::minutes(1)}, "test");
    ASSERT_TRUE(Game.StepUntil([&] { return badge.labelDuration->IsActive(); }, 600));
    OpenPlayPopup();
    // Two minutes outlast the booster of one minute, so it ends while the popup is open.
    Game.Clock.Advance(std::chrono::minutes(2));
    Game.Step(60);
    Tap(*View<PlayPopupView>().closeButton);
    // Asserted first, since under a hidden button the picture would count as inactive whatever its
    // own state.
    ASSERT_TRUE(badge.IsLive());
    EXPECT_FALSE(badge.multiplierImage->Owner().IsActive());
}

// Level 5 is where the boosters open. The popup then plays an unlocking first, during which Play
// does nothing, and afterwards all three come along though a slot was tapped just once.
TEST_F(LevelStart, GivesAllBoostersInTheLevelThatUnlocksThem)
{
    ComeHomeAt(5);
    OpenPlayPopup();
    auto& popup = View<PlayPopupView>();
    Game.Step(30);
    Tap(*popup.playButtonView);
    EXPECT_TRUE(popup.IsShown()) << "while the boosters are being unlocked";
    Tap(*popup.boosterPanel->BoosterViews()[0]);
    Game.Step(150);
    Tap(*popup.playButtonView);
    ASSERT_TRUE(Game.StepUntilIn("Game"));
    EXPECT_EQ(Game.Get<PlayPopupController>().Context().PreGameBoosters.size(), 3u);
    // The three are a gift for this level: the stock still holds the default amounts, with nothing
    // taken off.
    for (const Consumable booster : CurrencyGroup::PreGameBoosters)
        EXPECT_EQ(Owned(booster), DefaultAmount(booster));
    // Once the unlocking is over the dimmer must be gone and the slot must hang below its panel
    // again, or it would no longer move and hide with it.
    EXPECT_FALSE(popup.aboveDimmer->Owner().IsActive());
    EXPECT_TRUE(popup.boosterPanel->BoosterViews()[0]->Owner().IsBelow(popup.boosterPanel->Owner()));
}

TEST_F(LevelStart, SellsLivesOnceAndThenPlays)
{
    // Enough for two refills at 900 each, so that a second sale would really go through and show:
    // 2000 - 900 = 1100, not 200.
    Own(Consumable::Coin, 2000);
    auto& lives = Game.Get<LifeManager>();
    lives.SetLife(0);
    Tap(Game.Home().Play);
    Game.Step(60);
    auto& popup = View<OutOfLivesView>();
    EXPECT_EQ(popup.livesAmount->Content, "0");
    // A life takes 30 minutes to grow. The frames since SetLife(0) have already used up a little
    // of the first, hence 29 minutes and some seconds.
    EXPECT_TRUE(popup.countdownText->text->Content.starts_with("29m")) << popup.countdownText->text->Content;
    EXPECT_EQ(popup.NextLife->Alpha, 1);
    Tap(*popup.freeLivesButton);
    EXPECT_TRUE(popup.freeLivesTooltip->Owner().IsActive()) << "no friend has sent any";
    Tap(*popup.buyLivesButton);
    Game.TapInHaste(*popup.buyLivesButton);
    Tap(*popup.closeButton);
    EXPECT_EQ(Owned(Consumable::Coin), 1100);
    EXPECT_EQ(lives.Life(), 5);
    Game.Step(60);
    EXPECT_EQ(popup.livesAmount->Content, "5");
    EXPECT_EQ(popup.NextLife->Alpha, 0) << "no more will come";
    // Nobody taps Play again: closing the popup with lives in hand leads on to the play popup by
    // itself.
    ASSERT_TRUE(Game.StepUntil([&] { return View<PlayPopupView>().IsShown(); }, 240));
    EXPECT_FALSE(popup.Owner().Get<Popup>().IsShown());
}

TEST_F(LevelStart, SellsNoLivesToAFingerThatStillPressesPlay)
{
    // Exactly the price of a refill, so the hasty tap could pay for it. The patient tap on the
    // same button then does, which shows that the first was refused for its timing alone.
    Own(Consumable::Coin, 900);
    Game.Get<LifeManager>().SetLife(0);
    Tap(Game.Home().Play);
    Game.Step(10);
    Game.TapInHaste(*View<OutOfLivesView>().buyLivesButton);
    EXPECT_EQ(Owned(Consumable::Coin), 900);
    Tap(*View<OutOfLivesView>().buyLivesButton);
    EXPECT_EQ(Owned(Consumable::Coin), 0);
}

TEST_F(LevelStart, OffersLivesThatHaveRunOutMeanwhile)
{
    // The coins are not set here, so the test relies on the fixture's wallet holding at least the
    // 900 of a refill.
    OpenPlayPopup();
    Game.Get<LifeManager>().SetLife(0);
    Tap(*View<PlayPopupView>().playButtonView);
    Game.Step(30);
    Tap(*View<OutOfLivesView>().buyLivesButton);
    // Time for the lives popup to go and the play popup to come back, where Play must be tapped
    // once more.
    Game.Step(180);
    Tap(*View<PlayPopupView>().playButtonView);
    EXPECT_TRUE(Game.StepUntilIn("Game"));
    EXPECT_EQ(Game.Get<LifeManager>().Life(), LifeManager::MaxLives - 1);
}

// As after a long level, where nobody has counted.
void GrowLives(PlayedGame& game, int count)
{
    // The growth of lives is counted from a start time in milliseconds, kept as text. SetLife must
    // have written it before: std::stoll throws on the empty default.
    auto& preferences = game.Get<Core::IKeyValueStore>();
    const std::int64_t start = std::stoll(preferences.GetString("LifeUptime", ""));
    // Moving the start back makes time seem to have passed without telling LifeManager. For three
    // lives it is 30 * 3 + 1 = 91 minutes, or 5,460,000 ms; the extra minute puts it past the
    // third life rather than on its edge.
    preferences.SetString("LifeUptime", std::to_string(start - (30 * count + 1) * 60 * 1000));
}

TEST_F(LevelStart, KeepsTheLivesOfFriendsWhereOthersHaveGrownBack)
{
    auto& friends = Game.Get<Online::ExtraLifeOnlineOffline>().Data().ids;
    // Three friends have each sent a life, one more than there will be room for.
    friends = {{11}, {12}, {13}};
    Game.Get<LifeManager>().SetLife(0);
    GrowLives(Game, 3);
    // Three have grown back, so only two gifts fit: 3 + 2 = 5, and one friend is left. Reckoning
    // from the old 0 would use up all three. The event is raised directly, as the popup is not
    // open.
    View<OutOfLivesView>().OnFreeLivesClicked.Raise();
    EXPECT_EQ(Game.Get<LifeManager>().Life(), 5);
    EXPECT_EQ(friends.size(), 1u);
    Game.Get<LifeManager>().SetLife(0);
    // Now all five have grown back, there is no room, and the last gift must stay.
    GrowLives(Game, 5);
    View<OutOfLivesView>().OnFreeLivesClicked.Raise();
    EXPECT_EQ(friends.size(), 1u);
}

TEST_F(LevelStart, OffersNoLivesToWhomOneHasGrownBack)
{
    OpenPlayPopup();
    Game.Get<LifeManager>().SetLife(0);
    GrowLives(Game, 1);
    // Called directly, with no frame between the change of the start time and the click in which
    // the life could be counted beforehand.
    Game.Get<PlayPopupController>().PlayClicked();
    EXPECT_FALSE(View<PlayPopupView>().IsShown());
    // The 0 is not the one set above: one life has grown back and was spent at once, 0 + 1 - 1.
    EXPECT_EQ(Game.Get<LifeManager>().Life(), 0);
    EXPECT_FALSE(View<OutOfLivesView>().Owner().IsActive());
}

TEST_F(LevelStart, GoesOnWithTheLifeForWhichSomebodyHasWaited)
{
    auto& lives = Game.Get<LifeManager>();
    lives.SetLife(0);
    Tap(Game.Home().Play);
    Game.Step(60);
    GrowLives(Game, 1);
    // The player touches nothing here. The popup he waits in notices the life, shows it and gives
    // way to the play popup.
    ASSERT_TRUE(Game.StepUntil([&] { return View<PlayPopupView>().IsShown(); }, 360));
    EXPECT_FALSE(View<OutOfLivesView>().IsShown());
    EXPECT_EQ(View<OutOfLivesView>().livesAmount->Content, "1");
    // Opening the play popup costs nothing yet; a life goes only when the level starts.
    EXPECT_EQ(lives.Life(), 1);
}

TEST_F(LevelStart, LeadsToTheShopWithoutCoins)
{
    // One coin short of the 900 that a refill costs.
    Own(Consumable::Coin, 899);
    Game.Get<LifeManager>().SetLife(0);
    Tap(Game.Home().Play);
    Game.Step(60);
    Tap(*View<OutOfLivesView>().buyLivesButton);
    EXPECT_TRUE(View<ShopScreenPopupView>().Owner().Get<Popup>().IsShown());
    // The lives popup closes behind the shop, and with no life gained the play popup must not
    // follow it.
    Game.Step(200);
    EXPECT_FALSE(View<OutOfLivesView>().Owner().Get<Popup>().IsShown());
    EXPECT_EQ(Owned(Consumable::Coin), 899);
    EXPECT_EQ(Game.Get<LifeManager>().Life(), 0);
    EXPECT_FALSE(View<PlayPopupView>().IsShown());
}

// Who buys coins for a booster on the way.
TEST_F(LevelStart, SellsABoosterRightAfterTheCoinsForIt)
{
    Own(Consumable::Coin, 0);
    Own(Consumable::PreGameBooster1, 0);
    OpenPlayPopup();
    Tap(*View<PlayPopupView>().boosterPanel->BoosterViews()[0]);
    Game.Step(30);
    Tap(*View<BuyBoosterPopupView>().purchaseButton);
    Game.Step(30);
    // The card is found by what it shows: its price and a row to itself. If none matched, nothing
    // would be tapped and the coins below would stay at 0.
    for (const OvrinProductView* card : View<ShopScreenPopupView>().container->AllInTree<OvrinProductView>())
        if (card->priceText->Content == "3,99 €" && card->CardsInRow == 1)
            Tap(*card->buyButton);
    Game.Step(60);
    Tap(*View<ShopScreenStatusPopupHolder>().successView->continueButton);
    EXPECT_EQ(Owned(Consumable::Coin), 1500);
    // The counter at home must have been told too, not just the wallet.
    EXPECT_EQ(Game.Home().Coins.GetLastSetAmount(), 1500);
    Tap(*View<BuyBoosterPopupView>().purchaseButton);
    // Three come from the pack, as in the first test. The other one can only have come with the
    // product from the shop, since the stock began at 0.
    EXPECT_EQ(Owned(Consumable::PreGameBooster1), 1 + 3);
}

// What waits for the popup goes on before the purchase is told, and still hears of it: in a level the booster
// is armed there.
TEST_F(LevelStart, TellsOfABoughtBoosterThoseWhoWaitForThePopup)
{
    Own(Consumable::Coin, 1900);
    Own(Consumable::InGameBooster1, 0);
    auto& popup = View<BuyBoosterPopupView>();
    int told = 0;
    Engine::Connection bought;
    Engine::TaskScope tasks;
    // The lambda has a name because a coroutine reads its captures through the closure, which must
    // still exist when the task resumes.
    const auto buyAsync = [&]() -> Engine::Task<>
    {
        popup.BoosterToBuy = Consumable::InGameBooster1;
        co_await popup.Show(false);
        // Connected only after the popup has let its waiter go on. If the purchase were told
        // earlier, nobody would be listening and told would stay 0.
        bought = popup.BoosterBuyCompleted.Connect([&](Consumable) { ++told; });
    };
    tasks.Start(buyAsync());
    Game.Step(60);
    Tap(*popup.purchaseButton);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(Owned(Consumable::Coin), 0);
    EXPECT_EQ(Owned(Consumable::InGameBooster1), 3);
    EXPECT_FALSE(View<PlayPopupView>().IsShown());
}

constexpr int hardLevel = 35;

TEST_F(LevelStart, OffersTheNextVersionToWhomHasWonAllLevels)
{
    // One past the last level there is, so Play has no level to offer.
    ComeHomeAt(Game.Get<LevelRuntimeManager>().GetNumberOfLevels() + 1);
    Tap(Game.Home().Play);
    EXPECT_FALSE(View<PlayPopupView>().IsShown());
    const auto& offer = Game.Home().Scene.GetInTree<SoftUpdateGamePopupView>();
    EXPECT_TRUE(offer.IsLive());
    Tap(*offer.closeButton);
    EXPECT_FALSE(offer.IsLive());
}

// Each picture starts from what the last step left: popups are closed again where the next one
// needs home, and coins, lives and offers are set just before the picture that shows them. A step
// moved elsewhere changes the pictures after it.
TEST_F(LevelStart, LooksAsItShould)
{
    // Set before the window exists, since SDL picks its video driver when it starts up. The last
    // argument, 0, leaves a driver chosen in the environment alone.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const Engine::Window window({.FramesPerSecond = 0, .WaitsForScreen = false});
    Engine::Renderer renderer;
    Engine::Stage& stage = Game.Root->Stage();
    // What else happens at home is no matter here.
    const auto look =
        [&](const char* name, const std::vector<const char*>& hidden = {"Yard/World", "Effects", "Screens"})
    {
        Game.CalmHome();
        const auto showHome = [&](bool isShown)
        {
            // The result of FindPath is used unchecked, so each path must exist in the scene of
            // home.
            for (const char* part : hidden)
                Game.Home().Scene.FindPath(part)->SetActive(isShown);
        };
        showHome(false);
        Engine::ExpectGoldenShapes(
            stage, renderer, [this] { Game.Step(); },
            std::filesystem::path("tests/app/golden") / (std::string(name) + ".png"));
        // Shown again after each picture, because the taps that follow go through the same home.
        showHome(true);
    };
    OpenPlayPopup();
    look("play-popup");
    Tap(*View<PlayPopupView>().closeButton);

    ComeHomeAt(hardLevel);
    // With none in stock the third slot shows as empty in one picture, and opens the purchase for
    // the next.
    Own(Consumable::PreGameBooster3, 0);
    Game.Get<ILevelProgressionManager>().SetLevelStreak(3);
    OpenPlayPopup();
    Tap(*View<PlayPopupView>().boosterPanel->BoosterViews()[0]);
    Game.Step(60);
    look("hard-level");
    Tap(*View<PlayPopupView>().boosterPanel->BoosterViews()[2]);
    Game.Step(30);
    look("buy-booster");
    Tap(*View<BuyBoosterPopupView>().closeButton);
    Tap(*View<PlayPopupView>().closeButton);

    // The offer is put straight into its storage, and before ComeHomeAt, so that home finds it
    // when it comes up and the icon can be tapped.
    Game.Get<IMutableStorage<EndlessOfferData>>().Data() = {
        .EndTime = Game.Get<Engine::IClock>().UtcNow() + std::chrono::hours(24), .PickedConfig = 0};
    ComeHomeAt(41);
    Tap(Game.Home().EndlessOffersIcon);
    Game.Step(60);
    look("gift-chain");
    const Reward chest{{{Consumable::Coin, 2500},
                        {Consumable::InGameBooster1, 3},
                        {Consumable::PreGameBooster2, 1},
                        {Consumable::InfiniteLife, std::chrono::hours(2)}},
                       4};
    EndlessOffersView& chain = Game.Home().EndlessOffers;
    // The chest is made up here and shown beside the fourth panel of the chain, without opening an
    // offer.
    chain.chestContentTab->OnShow(chest, *chain.offerPanelParents[3], false, true);
    Game.Step(30);
    look("chest-content");
    Tap(*Game.Home().EndlessOffers.closeButton);

    // One number gives the whole look: id 2 has skin tone 2, hair 6, hair colour 2 and a pet of
    // pattern 2, so the picture stays the same from run to run.
    const auto player = [](std::int64_t id, const char* name, Online::PetType pet)
    {
        return Online::UserProfile{
            .id = id,
            .name = name,
            .avatar =
                Online::PlayerAvatar{.headId = 1, .skinToneId = id, .hairId = 3 * id, .hairColorId = id},
            .pet = Online::PlayerPet{.name = "Biscuit", .type = pet, .patternId = id, .colorId = id}};
    };
    OpenPlayPopup();
    auto& popup = View<PlayPopupView>();
    const Online::UserProfile rival = player(2, "Bo", Online::PetType::Dog);
    popup.ToggleCorrectTargets(false, true);
    popup.SetupPetGoals(*rival.pet, rival, Switcher::ZandorModeType::Lure, {rival}, false);
    Game.Step(60);
    DialoguePanelView& speaker = *popup.petPanel->dialoguePanelView;
    // The line is one of several, and the avatar moves while idle. Both are pinned down, or the
    // picture would differ between runs.
    speaker.bodyText->Content = "Biscuit would never leave me.";
    speaker.avatarContainerView->Avatar()->FreezeAtFirstFrameOfIdleAnimation();
    look("pet-level");
    Tap(*popup.closeButton);

    Game.Get<IMutableStorage<StoreOffer>>().Data() = {.ProductId = OvrinProductId::ConversionOffer1Step2,
                                                      .Expires = Game.Get<Engine::IClock>().UtcNow() +
                                                                 std::chrono::hours(50)};
    ComeHomeAt(41);
    // Screens is left on this time, unlike in the other pictures.
    look("home-bars", {"Yard/World", "Effects"});
    Tap(Game.Home().StoreOfferIcon);
    Game.Step(60);
    look("offer");
    Tap(*Game.Home().StoreOffer().closeButton);

    Game.Get<LifeManager>().SetLife(0);
    Tap(Game.Home().Play);
    Game.Step(60);
    look("out-of-lives");
    // Without coins the button leads to the shop instead of selling lives.
    Own(Consumable::Coin, 0);
    Tap(*View<OutOfLivesView>().buyLivesButton);
    Game.Step(60);
    look("shop");
    View<ShopScreenPopupView>().scrollRect->SetPosition({0, 0});
    Game.Step(2);
    look("shop-end");
}

} // namespace Vorsk::Shared

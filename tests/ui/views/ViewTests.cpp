/*
 * Checks the small views of the game's interface: the coin counter, countdowns, rewards, images
 * that change with the level, and flags. The fixture provides texts, dates, a shop and a
 * navigation, of which the last two merely record what is asked of them. Views come from kit
 * templates, while lookups are read from the content folder. Animations move on with Wait, but
 * countdowns follow a clock that the test advances by hand.
 */
#include "core/DateTimeProvider.h"
#include "engine/base/Clock.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/DataReader.h"
#include "ui/KitTest.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/screen/ExtensionMethods.h"
#include "ui/views/CanvasSafeArea.h"
#include "ui/views/CoinCounterView.h"
#include "ui/views/CountdownText.h"
#include "ui/views/Registration.h"
#include "ui/views/RewardItemView.h"
#include "ui/views/StyledImages.h"

#include <chrono>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

using namespace std::chrono_literals;

// Adds 1 for a start without popup that closes on success and 100 for any other. A count of 1 thus
// proves both the number of calls and their arguments.
struct ShopThatCounts final : IShopController
{
    void Start(bool usePopup, bool closeOnSuccess) override
    {
        Visits += !usePopup && closeOnSuccess ? 1 : 100;
    }
    int Visits = 0;
};

// Page stays at -1 until somebody navigates, so page 0 can be told from no page.
struct PagesThatTell final : INavigation
{
    bool CanNavigate() const override { return HasPages; }
    void NativeNavigate(int navigateTo) override { Page = navigateTo; }
    bool HasPages = false;
    int Page = -1;
};

class ViewTest : public KitTest
{
protected:
    ViewTest()
    {
        Provide(
            [this](Engine::ContainerBuilder& builder)
            {
                builder.Instance(Words);
                builder.Instance(Dates).As<Core::IDateTimeProvider>();
                builder.Instance(Shop).As<IShopController>();
                builder.Instance(Pages).As<INavigation>();
            });
        AddViews(Components);
    }

    LocalizationUtil Words{Texts, Stage.Clock};
    // Declared before the dates that read it. It stands still during Wait and moves only with
    // Advance.
    Engine::ManualClock Clock;
    Core::RealDateTimeProvider Dates{Clock};
    ShopThatCounts Shop;
    PagesThatTell Pages;
};

TEST_F(ViewTest, CoinsLeadToTheShop)
{
    auto& coins = Make("kit/CoinCounter", AddCanvas()).Get<CoinCounterView>();
    // Digits are grouped in threes from the right. The sign isn't counted as a digit, so -150 gets
    // no gap after the minus.
    for (const auto& [number, text] :
         {std::pair{0, "0"}, std::pair{999, "999"}, std::pair{1000, "1 000"}, std::pair{1234567, "1 234 567"},
          std::pair{-1500, "-1 500"}, std::pair{-150, "-150"}})
    {
        coins.UpdateCoinLabel(number);
        EXPECT_EQ(coins.amount->Content, text);
        EXPECT_EQ(coins.GetLastSetAmount(), number);
    }
    Wait(0.05f);
    Tap(*coins.button);
    EXPECT_EQ(Shop.Visits, 1);
    // With pages to turn to, the button leads to page 0 and no longer starts the shop, whose count
    // stays at 1.
    Pages.HasPages = true;
    Tap(*coins.button);
    EXPECT_EQ(Shop.Visits, 1);
    EXPECT_EQ(Pages.Page, 0);

    const Engine::Task<> hidden = coins.Hide(true);
    EXPECT_TRUE(coins.Owner().IsActive());
    Wait(0.3f);
    EXPECT_TRUE(hidden.IsDone());
    EXPECT_FALSE(coins.Owner().IsActive());
}

TEST_F(ViewTest, CoinsAreSeenAgainHoweverTheyWent)
{
    auto& coins = Make("kit/CoinCounter", AddCanvas()).Get<CoinCounterView>();
    // After 0.1 seconds the hiding is cut short, and after 0.3 it has switched the object off.
    // Show must bring the counter back in both cases, fully opaque.
    for (const float seconds : {0.1f, 0.3f}) // in the middle of its way, and after it
    {
        const Engine::Task<> hidden = coins.Hide(true);
        Wait(seconds);
        const Engine::Task<> shown = coins.Show(false);
        Wait(0.3f);
        EXPECT_TRUE(coins.Owner().IsActive());
        EXPECT_EQ(coins.content->Owner().Get<Engine::CanvasGroup>().Alpha, 1);
    }
}

TEST_F(ViewTest, WhatGoesOnAPageThatIsLeftDoesNotComeBackWithIt)
{
    for (const float seconds : {0.0f, 0.1f}) // at once, and in the middle of its way
    {
        Engine::Object& page = AddCanvas();
        auto& coins = Make("kit/CoinCounter", page).Get<CoinCounterView>();
        // In the first round the page is off before Hide is called, so no movement can run on it.
        // In the second the page goes off 0.1 seconds into the hiding. Either way the hiding must
        // count as finished.
        page.SetActive(seconds > 0);
        const Engine::Task<> hidden = coins.Hide(true);
        Wait(seconds);
        page.SetActive(false);
        page.SetActive(true);
        EXPECT_TRUE(hidden.IsDone());
        EXPECT_FALSE(coins.Owner().IsActive()) << "left after " << seconds << " seconds";
    }
}

TEST_F(ViewTest, CountdownsSayWhatIsLeft)
{
    auto& countdown = Make("kit/Countdown", AddCanvas()).Get<CountdownText>();
    const auto shown = [&](std::chrono::seconds left)
    {
        countdown.SetExpireTimeSpan(left);
        // The text changes with a frame, not in the call itself.
        Wait(0.05f);
        return countdown.text->Content;
    };
    // Two units are shown, the largest that apply: days and hours, hours and minutes, or minutes
    // and seconds.
    EXPECT_EQ(shown(26h), "1d 2h");
    EXPECT_EQ(shown(3h + 25min), "03h25m");
    EXPECT_EQ(shown(59min + 5s), "59m05s");
    EXPECT_EQ(shown(2s), "00m02s");
    // Two seconds were set. One is left after this step, and at zero the text changes to "Ended".
    Clock.Advance(1s);
    Wait(0.05f);
    EXPECT_EQ(countdown.text->Content, "00m01s");
    Clock.Advance(1s);
    Wait(0.05f);
    EXPECT_EQ(countdown.text->Content, "Ended");
    EXPECT_EQ(shown(9s), "00m09s") << "it starts again";
    // A span this long doesn't fit into 64-bit nanoseconds, which reach about 292 years.
    EXPECT_EQ(shown(-std::chrono::years(3'000)), "Ended") << "it never began";
    // A text set by hand ends the countdown, so the next frame doesn't write over it.
    countdown.SetText("Soon");
    Wait(0.05f);
    EXPECT_EQ(countdown.text->Content, "Soon");
}

TEST_F(ViewTest, RewardsSayHowMuch)
{
    const auto sprites =
        Engine::ReadRecordFile<UISpriteLookup>(Engine::ContentFolder(), "lookups/UISprites.json", Assets);
    const RewardIconFactory icons(sprites);
    auto& reward = Make("kit/RewardItem", AddCanvas()).Get<RewardItemView>();
    const auto shown = [&](const ConsumableAmount& amount)
    {
        icons.CreateIcon(reward, amount);
        EXPECT_EQ(reward.baseImage->Picture, sprites.RequestSprite(amount.Consumable));
        const bool isTimed = reward.labelDuration->Owner().IsActiveSelf();
        // One of the two labels is switched on, never both: the duration for timed rewards, the
        // quantity for the others. As one view is used again, the label from the call before has
        // to go.
        EXPECT_NE(reward.labelQuantity->Owner().IsActiveSelf(), isTimed);
        return isTimed ? "for " + reward.durationText->Content : reward.quantityText->Content;
    };
    // The "x" is left out from 100 on. Times below an hour are told in minutes and longer ones in
    // hours, so 90 minutes are "1.5h" and a day stays "24h".
    EXPECT_EQ(shown({Consumable::Coin, 99}), "x99");
    EXPECT_EQ(shown({Consumable::Coin, 100}), "100");
    EXPECT_EQ(shown({Consumable::InfiniteLife, 45min}), "for 45m");
    EXPECT_EQ(shown({Consumable::InfiniteLife, 90min}), "for 1.5h");
    EXPECT_EQ(shown({Consumable::InfiniteLife, 24h}), "for 24h");
}

TEST_F(ViewTest, PicturesFollowTheLevel)
{
    using Switcher::LevelDifficulty;
    const auto gradients =
        Engine::ReadRecordFile<UIGradientLookup>(Engine::ContentFolder(), "lookups/UIGradients.json", Assets);
    const auto swaps =
        Engine::ReadRecordFile<UISwapLookup>(Engine::ContentFolder(), "lookups/UISwaps.json", Assets);
    auto& gradient = AddCanvas().AddChild("Gradient").Add<GradientImage>();
    // With true as the last argument the pet's look wins over the difficulty: Hard gives "Pet"
    // here, and SuperHard gives the pet's collar below.
    gradients.SetupImage(gradient, LevelDifficulty::Hard, true);
    EXPECT_EQ(gradient.Coloring, Assets.Load<Engine::Coloring>("Pet"));
    gradients.SetupImage(gradient, LevelDifficulty::SuperHard, false);
    EXPECT_EQ(gradient.Coloring, Assets.Load<Engine::Coloring>("SuperHard"));

    auto& banner = AddCanvas().AddChild("Banner").Add<VorskImage>();
    // Tells the lookup which set of pictures to choose from, so it comes before SetupImage.
    banner.lookupType = UILookupType::PopupBanner;
    swaps.SetupImage(banner, LevelDifficulty::Hard, false);
    EXPECT_EQ(banner.Picture, Assets.Load<Engine::Sprite>("kit/collar-hard"));
    swaps.SetupImage(banner, LevelDifficulty::SuperHard, true);
    EXPECT_EQ(banner.Picture, Assets.Load<Engine::Sprite>("kit/collar-pet"));
}

// An image without a picture would be a white box.
TEST_F(ViewTest, EverybodyHasAFlag)
{
    EXPECT_EQ(GetFlagSprite(Assets, "NO"), Assets.Load<Engine::Sprite>("flags/NO"));
    // A missing country and an unknown code both end at the flag "ZZ".
    for (const auto& country : {std::optional<std::string>(), std::optional<std::string>("??")})
        EXPECT_EQ(GetFlagSprite(Assets, country), Assets.Load<Engine::Sprite>("flags/ZZ"));
}

} // namespace Vorsk::Shared

/*
 * Drives the shared popups through opening, closing, interruption and destruction, and compares
 * three of them with stored pictures. The fixture provides texts and a counting store, then builds
 * the root under which popups are made. The error popup is found in that root, while others are
 * opened from templates or by UpdateGamePopup. Time passes through Wait, so each check depends on
 * how far an opening or closing has come. Tasks returned by the views tell whether a player's tap
 * has answered them.
 */
#include "engine/stage/GoldenPicture.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/window/Window.h"
#include "online/VersionUpdateService.h"
#include "ui/KitTest.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/CachedUIRoot.h"
#include "ui/popups/ErrorPopupView.h"
#include "ui/popups/Registration.h"
#include "ui/popups/StatusPopupView.h"
#include "ui/popups/UpdateGamePopup.h"
#include "ui/popups/UpdateGamePopupView.h"

#include <cstdlib>
#include <random>
#include <vector>

namespace Vorsk::Shared
{

// Stands in for the online service. It needs no update and finishes its tasks without waiting, so
// a redirect to the store is the one thing that leaves a trace.
struct StoreThatCounts final : Online::IVersionUpdateService
{
    Engine::Task<Online::Result<Online::ReleaseMetadata>> GetReleaseInfo() override
    {
        co_return Online::Result<Online::ReleaseMetadata>{};
    }
    Engine::Task<bool> IsUpdateRequiredAsync(std::string) override { co_return false; }
    Engine::Task<> UpdateAsync() override { co_return; }
    void RedirectToAppStore() override { ++Visits; }
    int Visits = 0;
};

class PopupTest : public KitTest
{
protected:
    PopupTest()
    {
        // The services come before the root is made, so that they are there for the components of
        // its template.
        Provide(
            [this](Engine::ContainerBuilder& builder)
            {
                builder.Instance(Words);
                builder.Instance(Store).As<Online::IVersionUpdateService>();
            });
        AddSharedPopups(Components);
        Root = &Make("kit/CachedUIRoot", Stage.Root()).Get<CachedUIRoot>();
    }

    // Makes a new instance under the root with each call, so two calls with one path give two
    // popups that can cover each other. T must be a component on the top object of the template;
    // "kit/StatusPopup" can be had as Popup or as StatusPopupView.
    template <class T>
    T& Open(const std::string& path)
    {
        return Make(path, Root->Owner()).Get<T>();
    }

    LocalizationUtil Words{Texts, Stage.Clock};
    StoreThatCounts Store;
    CachedUIRoot* Root;
};

TEST_F(PopupTest, ComesAndGoes)
{
    Popup& popup = Open<Popup>("kit/StatusPopup");
    const auto isThere = [&] { return popup.Owner().IsActive(); };
    EXPECT_FALSE(isThere());
    popup.Show();
    EXPECT_TRUE(isThere());
    Wait(0.1f);
    // Closing is broken off after one frame of 16 milliseconds. The second Show has to win, and
    // the closing that had begun must not switch the popup off later.
    popup.Hide();
    Wait(0.016f);
    EXPECT_TRUE(isThere()) << "on its way out";
    popup.Show();
    Wait(1);
    EXPECT_TRUE(isThere()) << "shown again in time";
    // Whatever the broken-off movements left half done, opacity and scale must end at exactly 1.
    EXPECT_EQ(popup.Dimmer->Alpha, 1);
    EXPECT_EQ(popup.Window->Alpha, 1);
    EXPECT_EQ(popup.Window->Owner().LocalScale.x, 1);
    for (const auto& part : popup.Content->Children())
        EXPECT_EQ(part->LocalScale.x, 1);
    popup.Hide();
    Wait(0.3f);
    EXPECT_FALSE(isThere());
}

TEST_F(PopupTest, ErrorsSayWhatDidNotWork)
{
    auto& error = *Root->Owner().FindInTree<ErrorPopupView>();
    EXPECT_FALSE(error.IsVisible());
    // Either button closes the popup. The second round also shows that it can be opened again
    // after a tap.
    for (const auto& button : {error.closeButton, error.continueButton})
    {
        error.Show(ErrorPopupTypes::MissingSocketConnection);
        Wait(0.5f);
        EXPECT_TRUE(error.IsVisible());
        EXPECT_EQ(error.titleText->Content, Texts.Get("default", "Error_MissingSocketConnection"));
        Tap(*button);
        EXPECT_FALSE(error.IsVisible());
    }
}

TEST_F(PopupTest, ErrorsLieAboveWhatTheyInterrupt)
{
    auto& error = *Root->Owner().FindInTree<ErrorPopupView>();
    Open<Popup>("kit/StatusPopup").Show();
    Wait(0.5f);
    error.Show(ErrorPopupTypes::SomethingWentWrong);
    Wait(0.5f);
    // The tap reaches this button only if the error popup, shown second, lies above the status
    // popup that was added to the root later.
    Tap(*error.continueButton);
    EXPECT_FALSE(error.IsVisible());
}

TEST_F(PopupTest, TakesTheFingersOffWhatLiesBeneath)
{
    auto& error = *Root->Owner().FindInTree<ErrorPopupView>();
    error.Show(ErrorPopupTypes::SomethingWentWrong);
    Wait(0.5f);
    // Input is given in pixels, so the button's place in the world is turned into a place on the
    // screen.
    const Engine::Vec3f place = error.continueButton->Owner().WorldPosition();
    const Engine::Vec2f pixel = Engine::Canvas::ToScreen(Stage.Screen, {place.x, place.y});
    Stage.Input.Press(0, pixel);
    Wait(0.1f);
    // The finger went down on the button, and another popup opens before it is lifted at the same
    // pixel. That must not count as a tap, so the error popup stays.
    Open<Popup>("kit/StatusPopup").Show();
    Stage.Input.Lift(0, pixel);
    Wait(0.5f);
    EXPECT_TRUE(error.IsVisible());
}

TEST_F(PopupTest, StatusCanBeAwaited)
{
    auto& status = Open<StatusPopupView>("kit/StatusPopup");
    // The message component is not the text itself. The words that the player reads are in the
    // Text on the same object.
    const auto shown = [&] { return status.messageText->Owner().Get<Engine::Text>().Content; };
    const Engine::Task<> first =
        status.Show(Engine::LocalizedString{.Table = "Meta", .Key = "StatusPopup_FriendSlotsFull"});
    Wait(0.5f);
    EXPECT_EQ(shown(), Texts.Get("Meta", "StatusPopup_FriendSlotsFull"));
    EXPECT_FALSE(first.IsDone());
    Tap(*status.continueButton);
    EXPECT_TRUE(first.IsDone());

    // Without a message the popup falls back to "Popup_Done". The task ends with the other button
    // this time, so both are covered.
    const Engine::Task<> second = status.Show();
    Wait(0.5f);
    EXPECT_EQ(shown(), Texts.Get("default", "Popup_Done"));
    Tap(*status.closeButton);
    EXPECT_TRUE(second.IsDone());
}

TEST_F(PopupTest, TakesNoTouchesWhileItOpens)
{
    auto& status = Open<StatusPopupView>("kit/StatusPopup");
    const Engine::Task<> shown = status.Show();
    // No Wait comes between Show and these taps, so they fall into the opening. They must be
    // dropped and not kept for later, as the task is still open after each.
    for (int tap = 0; tap < 5; ++tap)
    {
        Tap(*status.continueButton);
        EXPECT_FALSE(shown.IsDone());
    }
    Wait(0.3f);
    Tap(*status.continueButton);
    EXPECT_TRUE(shown.IsDone());
}

TEST_F(PopupTest, HoldsUpNoTouchOnceItCloses)
{
    // Shown first, this one lies beneath the popup that opens next from the same template.
    auto& behind = Open<StatusPopupView>("kit/StatusPopup");
    const Engine::Task<> shown = behind.Show();
    auto& popup = Open<Popup>("kit/StatusPopup");
    popup.Show();
    Wait(0.5f);
    popup.Hide();
    // The upper popup is still active and fading, yet the tap has to pass through it to the button
    // below.
    Tap(*behind.continueButton);
    EXPECT_TRUE(popup.Owner().IsActive()) << "on its way out";
    EXPECT_TRUE(shown.IsDone());
}

TEST_F(PopupTest, StaysInTheWayOfASecondTapAfterAPurchase)
{
    auto& behind = Open<StatusPopupView>("kit/StatusPopup");
    const Engine::Task<> shown = behind.Show();
    auto& popup = Open<Popup>("kit/StatusPopup");
    // Keeps a closing popup in the way of touches for longer, unlike in the test before, where a
    // tap got through at once.
    popup.StaysInTheWay = true;
    popup.Show();
    Wait(0.5f);
    popup.Hide();
    // The waits add up to 0.65 seconds, in which no tap gets through. An ordinary popup has gone
    // after 0.3 seconds. With the sixth wait, at 0.78 seconds, this one has gone too and the
    // button below answers.
    for (int tap = 0; tap < 5; ++tap)
    {
        Wait(0.13f);
        Tap(*behind.continueButton);
        EXPECT_FALSE(shown.IsDone());
    }
    Wait(0.13f);
    EXPECT_FALSE(popup.Owner().IsActive());
    Tap(*behind.continueButton);
    EXPECT_TRUE(shown.IsDone());
}

TEST_F(PopupTest, RequiredUpdateLeavesNoOtherWay)
{
    UpdateGamePopup popups(*Root, Assets);
    // Looks for the view anew each time, since each ShowAsync brings one and it is gone from the
    // tree 0.4 seconds after the tap. A pointer kept from the first round would be stale in the
    // second.
    const auto find = [&] { return Root->Owner().FindInTree<UpdateGamePopupView>(); };
    for (int time = 0; time < 2; ++time)
    {
        const Engine::Task<> update = popups.ShowAsync();
        Wait(0.5f);
        EXPECT_FALSE(update.IsDone());
        Tap(*find()->_updateButton);
        EXPECT_TRUE(update.IsDone());
        Wait(0.4f);
        EXPECT_FALSE(find());
    }
    EXPECT_EQ(Store.Visits, 0) << "the version check goes there";
}

TEST_F(PopupTest, OptionalUpdateMayWait)
{
    auto& offer = Open<SoftUpdateGamePopupView>("kit/SoftUpdateGamePopup");
    // One view serves both offers. Closing it and accepting it both finish the task, but accepting
    // also sends the player to the store.
    const Engine::Task<> refused = offer.ShowAsync();
    Wait(0.5f);
    Tap(*offer.closeButton);
    EXPECT_TRUE(refused.IsDone());
    EXPECT_EQ(Store.Visits, 0);

    const Engine::Task<> accepted = offer.ShowAsync();
    Wait(0.5f);
    Tap(*offer.updateButton);
    EXPECT_TRUE(accepted.IsDone());
    EXPECT_EQ(Store.Visits, 1);
}

// Opened, closed and switched off at any moment, in any order.
TEST_F(PopupTest, EndsWhereItWasSentLast)
{
    std::vector<Popup*> popups;
    for (int count = 0; count < 3; ++count)
        popups.push_back(&Open<Popup>("kit/StatusPopup"));
    // A fixed seed gives the same sequence on each run, so a failure can be repeated. The round in
    // the message tells how far it came.
    std::mt19937 chance(5);
    for (int round = 0; round < 60; ++round)
    {
        for (int action = 0; action < 12; ++action)
        {
            Popup& popup = *popups[chance() % 3];
            // Of six equal chances two show, two hide, one switches the root on or off and one
            // waits.
            switch (chance() % 6)
            {
            case 0:
            case 1:
                popup.Show();
                break;
            case 2:
            case 3:
                popup.Hide();
                break;
            case 4:
                Root->Owner().SetActive(chance() % 2 == 0);
                break;
            default:
                // Waits 0 to 15 frames, at most 0.24 seconds. That is less than the 0.3 seconds a
                // popup may take to close, so many actions meet a movement halfway.
                Wait(0.016f * float(chance() % 16));
            }
        }
        // The last round may have left the root switched off, and a popup beneath it would then
        // not count as active. One second lets the movements end.
        Root->Owner().SetActive(true);
        Wait(1);
        for (const Popup* popup : popups)
        {
            ASSERT_EQ(popup->Owner().IsActive(), popup->IsShown()) << round;
            // A closed popup is checked for its activity alone, as its opacity and scale are set
            // again when it opens.
            if (!popup->IsShown())
                continue;
            ASSERT_EQ(popup->Window->Alpha, 1) << round;
            ASSERT_EQ(popup->Dimmer->Alpha, 1) << round;
            ASSERT_TRUE(popup->Window->TakesTouches) << round;
            ASSERT_EQ(popup->Window->Owner().LocalScale.x, 1) << round;
            for (const auto& part : popup->Content->Children())
                ASSERT_EQ(part->LocalScale.x, 1) << round;
        }
    }
}

// Who waits for a popup that goes with its scene hears of it.
TEST_F(PopupTest, TellsWhoWaitsThatItIsGone)
{
    auto& status = Open<StatusPopupView>("kit/StatusPopup");
    const Engine::Task<> shown = status.Show();
    Wait(0.1f);
    // The popup is destroyed 0.1 seconds into its opening. Its task must fail, as no button can
    // finish it any more.
    status.Owner().Destroy();
    EXPECT_TRUE(shown.HasFailed());
    // Runs more frames, in which nothing left of the opening may reach for the destroyed object.
    Wait(1);
}

// A damaged template costs the player a popup, not the game.
TEST_F(PopupTest, RaisesAnErrorWithoutItsWindow)
{
    // Added by hand and not from a template, the view has none of its parts.
    auto& status = AddCanvas().Add<StatusPopupView>();
    EXPECT_THROW(status.Hide(), Engine::InvalidOperationError);
}

TEST_F(PopupTest, LooksAsItShould)
{
    // SDL reads this when its video starts, so it must be set before the window is made. The last
    // 0 keeps a value that is already set.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    const Engine::Window window({.FramesPerSecond = 0, .WaitsForScreen = false});
    // Made after the window and so destroyed before it.
    Engine::Renderer renderer;
    const std::filesystem::path golden = "tests/ui/popups/golden";
    const auto look = [&](const char* name)
    {
        // Long enough for the new popup to open fully and for the one hidden just before to go.
        Wait(0.5f);
        Engine::ExpectGolden(*renderer.Screenshot(Stage), golden / (std::string(name) + ".png"));
    };
    auto& error = *Root->Owner().FindInTree<ErrorPopupView>();
    error.Show(ErrorPopupTypes::MissingSocketConnection);
    look("error");
    error.Hide();
    auto& status = Open<StatusPopupView>("kit/StatusPopup");
    status.Start(status.Show());
    look("status");
    status.Hide();
    UpdateGamePopup popups(*Root, Assets);
    const Engine::Task<> update = popups.ShowAsync();
    look("update");
}

} // namespace Vorsk::Shared

/*
 * Tests the parts of the play popup, and the life bar at home, by calling their methods directly
 * and reading which objects are active and what their texts say. One fixture opens the popup in
 * its constructor; the other first gives the player an avatar and a pet, which the dialogue needs.
 * A small banner stands in for those that events attach to the popup. Animations and texts need
 * frames to settle, so the tests step the game before they compare.
 */
#include "app/PlayerAtHome.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/start/IPlayPopupBottomAttachment.h"
#include "people/IUserProfileManager.h"

#include <string>
#include <vector>

namespace Vorsk::Shared
{

using Online::EventId;

// The parts of the play popup by themselves.
class LevelStartView : public PlayerAtHome
{
protected:
    LevelStartView() { OpenPlayPopup(); }

    PlayPopupView& Popup() { return View<PlayPopupView>(); }
};

// For each goal from -1 to 5 the picture set at once is the measure, and the animations from 0 to
// 4 must all end in it. The values outside the meter's range of 0 to 4 are there to try its
// limits.
TEST_F(LevelStartView, StreakAnimationsEndInTheStillPicture)
{
    StreakPanelView& meter = *Popup().streakPanel;
    meter.Owner().SetActive(true);
    // Sums up the meter as its text plus the names of the images that are active, each with its
    // parent's name. Positions, sizes and colours are not compared.
    const auto shown = [&]
    {
        std::string picture = meter.streakText->Content;
        for (const Engine::Image* image : meter.Owner().AllInTree<Engine::Image>(Engine::Inactive::Skip))
            picture += " " + image->Owner().Parent()->Name + "/" + image->Owner().Name;
        return picture;
    };
    for (int to = -1; to <= 5; ++to)
    {
        meter.SetStreak(to);
        const std::string still = shown();
        for (int from = 0; from <= 4; ++from)
        {
            // The meter is not reset in between, so each animation also has to clear away what the
            // one before has left.
            meter.AnimateSetStreak(from, to);
            Game.Step(90);
            EXPECT_EQ(shown(), still) << "from " << from << " to " << to;
        }
    }
    // A longer streak is shown as the full meter.
    meter.SetStreak(6);
    EXPECT_EQ(meter.streakText->Content, "4/4");
}

TEST_F(LevelStartView, LockedBoostersKeepTheirLook)
{
    PreGameBoosterItemView& slot = *Popup().boosterPanel->BoosterViews()[1];
    slot.SetBoosterAmount(std::chrono::days(10));
    Game.Step(5);
    EXPECT_EQ(slot.infiniteText->text->Content, "2d 23h") << "three days at most";
    // While locked, neither a count nor a time may bring its own display up over the lock. Both
    // kinds are tried, as they use different parts of the slot.
    slot.LockBooster();
    slot.SetBoosterAmount(7);
    slot.SetBoosterAmount(std::chrono::hours(1));
    EXPECT_TRUE(slot.lockIcon->Owner().IsActive());
    EXPECT_FALSE(slot.infiniteBooster->IsActive() || slot.unselectedBoosterAmount->IsActive());
    // After the reset amounts show again, and 0 has a look of its own.
    slot.ResetBooster();
    slot.SetBoosterAmount(0);
    EXPECT_TRUE(slot.emptyBoosterAmount->IsActive());
    EXPECT_EQ(slot.amountLabel->Content, "0");
    // The panel holds only boosters for before the game, and answers null for any other.
    EXPECT_EQ(Popup().boosterPanel->FetchBooster(Consumable::InGameBooster1), nullptr);
}

TEST_F(LevelStartView, DressesThePlayButtonForTheLevel)
{
    using enum Switcher::LevelDifficulty;
    const auto& sprites = Game.Get<UISpriteLookup>();
    PlayButtonView& button = *Popup().playButtonView;
    Switcher::LevelConfigData level;
    // Gives the key of the second line, or an empty text when the line is hidden. A key left over
    // in a hidden line thus does not count.
    const auto second = [&]
    { return button.secondaryText->Owner().IsActiveSelf() ? button.secondaryText->String.Key : ""; };

    button.SetupDifficulty(Normal, level);
    EXPECT_EQ(button.buttonBase->Picture, sprites.buttonBaseNormal);
    EXPECT_EQ(second(), "");
    // A multiplier of 1 changes nothing, so it gets no badge.
    button.SetupMultiplier(1, {});
    EXPECT_FALSE(button.multiplierView->multiplierImage->Owner().IsActiveSelf());
    button.SetupDifficulty(SuperHard, level);
    EXPECT_EQ(second(), "PlayButton_Secondary_SuperHard");
    button.SetupMultiplier(4, {});
    // The badge follows the style set before it: the same 4 takes picture 2 after SuperHard and
    // picture 3 for a pet level. So SetupDifficulty has to come first.
    EXPECT_EQ(button.multiplierView->multiplierImage->Picture, sprites.multi4X[2]);

    // The pet outranks the difficulty: Normal had no second line above, and has one now.
    level.ZandorMode = true;
    button.SetupDifficulty(Normal, level);
    EXPECT_EQ(second(), "PlayButton_Secondary_SavePet");
    button.SetupMultiplier(4, {});
    EXPECT_EQ(button.multiplierView->multiplierImage->Picture, sprites.multi4X[3]);
    button.SetEndOfContentStyle(level, Normal, true, 3);
    EXPECT_EQ(second(), "PlayButton_Secondary_LurePet");
    EXPECT_EQ(button.buttonTop->Picture, sprites.buttonPet);
    // The label takes up its new text only with the next frame. The 3 in it is the last argument
    // above.
    Game.Step();
    EXPECT_EQ(button.buttonLabel->Content, "Stage 3");
}

// The least that the popup accepts as a banner: one object that is switched on and off, so that a
// test can see which banner is shown and where it hangs.
struct Banner final : IPlayPopupBottomAttachment
{
    explicit Banner(Engine::Object& parent)
        : Root(parent.AddChild("Banner"))
    {
        Root->Add<Engine::Rect>();
    }

    void Show() override { Root->SetActive(true); }
    void Hide() override { Root->SetActive(false); }
    void SetActiveGameObject(bool state) override { Root->SetActive(state); }
    void SetupAsSad() override {}
    void SetAllAsHappy() override {}
    Engine::Object& GetTransform() override { return *Root; }
    Engine::Rect* GetSelfTransform() override { return nullptr; }

    // Turns false once the object is destroyed, which is how the test sees that the popup has
    // removed the banner.
    Engine::Ref<Engine::Object> Root;
};

TEST_F(LevelStartView, ShowsTheBannerOfOneEvent)
{
    Banner duel(Game.Home().Scene);
    Banner show(Game.Home().Scene);
    Popup().RegisterBottomAttachment(EventId::EndOfContent, show);
    Popup().HandleShowingOfBottomPopups(false);
    EXPECT_FALSE(show.Root->IsActive()) << "the event is for those who have played all levels";
    Popup().HandleShowingOfBottomPopups(true);
    EXPECT_TRUE(show.Root->IsActive());
    // The banner was created under the scene, and the popup has taken it into its own tree.
    EXPECT_TRUE(show.Root->IsBelow(Popup().Owner()));

    Popup().RegisterBottomAttachment(EventId::Duel, duel);
    // An event can have one banner only; a second is refused rather than put in place of the
    // first.
    EXPECT_THROW(Popup().RegisterBottomAttachment(EventId::Duel, show), Engine::ArgumentError);
    Popup().HandleShowingOfBottomPopups(true);
    // With both registered just one is shown, and it is the duel, although it came second.
    EXPECT_TRUE(duel.Root->IsActive());
    EXPECT_FALSE(show.Root->IsActive());

    EXPECT_EQ(&Popup().BorrowBottomAttachment(EventId::Duel), &duel);
    EXPECT_THROW(Popup().BorrowBottomAttachment(EventId::AgilityRace), Engine::KeyNotFoundError);
    // Removing an event that has no banner is allowed, whereas borrowing it throws.
    Popup().RemoveBottomAttachment(EventId::AgilityRace);
    Popup().RemoveBottomAttachment(EventId::Duel);
    // Removing also destroys the object, and the banner that had to give way comes back at the
    // next call.
    EXPECT_FALSE(duel.Root);
    Popup().HandleShowingOfBottomPopups(true);
    EXPECT_TRUE(show.Root->IsActive());
}

// Gives the player an avatar and a cat before the popup opens, so that lines about his own pet
// have a name to say. Speak sets up a scene and Says then compares the bubble with the localized
// lines.
class PetDialogue : public PlayerAtHome
{
protected:
    PetDialogue()
    {
        auto& profiles = Game.Get<IUserProfileManager>();
        profiles.SaveAvatar("Ann", {.headId = 1});
        // The pet is saved by a task, which the member keeps beyond the constructor.
        _saving.Start(profiles.SavePet({.name = "Mia", .type = Online::PetType::Cat}));
        Open();
    }

    void Open()
    {
        OpenPlayPopup();
        View<PlayPopupView>().ToggleCorrectTargets(false, true);
    }
    DialoguePanelView& Bubble() { return *View<PlayPopupView>().petPanel->dialoguePanelView; }
    void Speak(const Online::UserProfile& target, Switcher::ZandorModeType mode, bool isWon)
    {
        // The target must have a pet, as it is taken without a check.
        View<PlayPopupView>().petPanel->SetupPet(*target.pet, target, mode, {Rival}, isWon, false, false);
    }
    // Whether one of the lines of this kind is said.
    testing::AssertionResult Says(const std::string& table, const std::string& kind, const std::string& pet)
    {
        Game.Step(5);
        const auto& texts = Game.Get<Engine::Localization>();
        // The lines of a kind are numbered from 1 without gaps, and whichever is said will do. The
        // search ends at the first number missing, so a kind with no lines at all fails.
        for (int line = 1; texts.Has(table, kind + std::to_string(line)); ++line)
            if (texts.Get(table, kind + std::to_string(line), {pet}) == Bubble().bodyText->Content)
                return testing::AssertionSuccess();
        return testing::AssertionFailure() << "\"" << Bubble().bodyText->Content << "\" is none of " << kind;
    }

    const Online::UserProfile Rival{.id = 7,
                                    .name = "Bo",
                                    .avatar = Online::PlayerAvatar{.headId = 1},
                                    .pet = Online::PlayerPet{.name = "Rex", .type = Online::PetType::Dog}};

private:
    Engine::TaskScope _saving;
};

TEST_F(PetDialogue, FitsThePetAndWhatHappens)
{
    using enum Switcher::ZandorModeType;
    const Online::UserProfile own = Game.Get<IUserProfileManager>().PlayerUserProfile();
    // One bubble is used throughout, so each case also has to undo the one before, such as the
    // burning. Lines from before the level are in the table Meta, those from after it in Core.
    Speak(Rival, Lure, false);
    EXPECT_TRUE(Says("Meta", "AvatarDialogue_PreLure", "Rex"));
    EXPECT_TRUE(Bubble().avatarContainerView->burnEffect->IsActive()) << "the player wants revenge";
    Speak(Rival, Save, false);
    EXPECT_TRUE(Says("Meta", "AvatarDialogue_PreSaveOther", "Rex"));
    EXPECT_FALSE(Bubble().avatarContainerView->burnEffect->IsActive());
    Speak(Rival, Lure, true);
    EXPECT_TRUE(Says("Core", "AvatarDialogueCore_PostLure", "Rex"));
    Speak(Rival, Save, true);
    EXPECT_TRUE(Says("Core", "AvatarDialogueCore_PostSaveOther", "Rex"));
    // The same mode and result as before, but with the player's own pet, which selects other
    // lines.
    Speak(own, Save, true);
    EXPECT_TRUE(Says("Core", "AvatarDialogueCore_PostSaveSelf", "Mia"));
    Speak(Rival, Save, true);
    Bubble().SetupFriendPetSavedDialogue("Rex");
    EXPECT_TRUE(Says("Core", "AvatarDialogueCore_SaveFriend", "Rex"));
}

TEST_F(PetDialogue, TellsTheFirstLureInTwoBubbles)
{
    const auto& features = Game.Get<IFeatureUnlockManager>();
    // The two bubbles belong to the level that unlocks the first lure. Coming home there means
    // that the popup has to be opened anew.
    ComeHomeAt(features.UnlocksAtLevel(FeatureId::FirstLure));
    Open();
    Speak(Rival, Switcher::ZandorModeType::Lure, false);
    Game.Step(5);
    EXPECT_EQ(Bubble().playerNameText->Content, "Ann");
    Game.Step(60);
    EXPECT_TRUE(Bubble().tutorialPanelView->Owner().IsActive());
    Speak(Rival, Switcher::ZandorModeType::Lure, false); // begins anew
    // By now 125 frames have passed since the first start, but only 60 since the second. A timer
    // left over from the first could already have switched the name to Bo.
    Game.Step(60);
    EXPECT_EQ(Bubble().playerNameText->Content, "Ann");
    Game.Step(90);
    EXPECT_EQ(Bubble().playerNameText->Content, "Bo");
}

TEST_F(LevelStartView, ShowsLivesWithoutEnd)
{
    LifeBarView& lives = Game.Home().Lives;
    lives.UpdateLifeLabel("3");
    lives.ToggleInfiniteLife(true);
    // The number is only hidden, not cleared, so that 3 is there again once the infinite life
    // ends.
    EXPECT_FALSE(lives.amount->IsEnabled());
    EXPECT_TRUE(lives.infiniteIcon->IsActive());
    lives.ToggleInfiniteLife(false);
    EXPECT_EQ(lives.amount->Content, "3");

    lives.Start(lives.ToggleGoldenLife(true, true, false));
    Game.Step(60);
    EXPECT_TRUE(lives.goldenIcon->IsActive());
    EXPECT_EQ(lives.timeText->text->Content, "Free");

    // The player looks at another page, and comes back.
    Engine::Object& page = *lives.Owner().Parent();
    // Hiding the page cuts off an animation that is under way. The next steps try this while the
    // golden life is on, while it is switched off, and in the middle of its entrance.
    page.SetActive(false);
    Game.Step();
    page.SetActive(true);
    EXPECT_TRUE(lives.goldenAnimator->IsPlaying());
    page.SetActive(false);
    // Started while the page is hidden, where no frame can play the exit. The icon must be gone
    // all the same when the page returns.
    lives.Start(lives.ToggleGoldenLife(false, true, false));
    page.SetActive(true);
    EXPECT_FALSE(lives.goldenIcon->IsActive());

    lives.Start(lives.ToggleGoldenLife(true, true, false));
    Game.Step(10);
    page.SetActive(false);
    page.SetActive(true);
    // The entrance was cut off after 10 frames, and must not leave the icon at a size in between.
    EXPECT_EQ(lives.goldenIcon->LocalScale, Engine::Vec3f(1, 1, 1));
    EXPECT_EQ(lives.timeText->text->Content, "Free");
    lives.Start(lives.ToggleGoldenLife(false, true, false));
    Game.Step(60);
    EXPECT_FALSE(lives.goldenIcon->IsActive());
}

} // namespace Vorsk::Shared

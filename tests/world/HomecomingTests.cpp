/*
 * Drives a whole game through its ways home: from a win, after a restart or a kill, and when a new
 * day begins while home is open. Most tests agree to the terms, give the player a pet and a level,
 * come home, and then watch the scene, the play button or the popups. Time has two sources here:
 * Step moves the frames, 60 to a second, and Clock.Advance moves the calendar. To tell whether
 * home was opened anew, the tests compare the pointer to the current scene with an earlier one.
 */
#include "LongRun.h"
#include "app/ContentWithout.h"
#include "app/PlayedGame.h"
#include "core/storage/Storage.h"
#include "economy/GameToWorldContext.h"
#include "economy/ICurrencyInventory.h"
#include "economy/shop/IRewardShow.h"
#include "events/WorldEventManager.h"
#include "events/WorldMissionManager.h"
#include "online/ReleaseMetaDataCache.h"
#include "people/AlertManager.h"
#include "people/UserProfileExtensions.h"
#include "people/UserStatsManager.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/effects/CanvasParticle.h"
#include "ui/lookups/UISpriteLookup.h"
#include "ui/popups/OpenPopups.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/NavBarView.h"
#include "world/unlocks/ForeshadowBarView.h"
#include "world/yard/HomeScreenView.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdint>
#include <memory>
#include <random>
#include <string>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

namespace
{

// Frames until home is seen.
int WaitForHome(PlayedGame& game)
{
    int frames = 0;
    // A homecoming that takes too long fails the test here, but the count is returned all the
    // same.
    EXPECT_TRUE(game.StepUntil(
        [&]
        {
            ++frames;
            return game.IsHome() && !game.Get<LoadingScreen>().Owner().IsActive();
        }));
    return frames;
}

// The context goes straight to the loader and isn't stored. The steps before the wait matter: with
// the old home still open, WaitForHome would be content at once.
void BringCoinsHome(PlayedGame& game, std::int32_t multiplier = 1)
{
    GameToWorldContext won{.Empty = false, .CompletedLevel = true, .Multiplier = multiplier};
    won.GatheredCurrencies[Consumable::Coin] = 40;
    game.Get<Engine::TaskScope>().Start(
        game.Root->Scenes().LoadWorldAsync(std::make_shared<GameToWorldContext>(won)));
    game.Step(3); // until the old scene has gone
    WaitForHome(game);
}

} // namespace

TEST(Homecoming, NeverWaitsForWhatIsMissing)
{
    for (const char* missing : {"plugins/Economy.json", "audio/World.json", "home/Intro.json"})
    {
        SCOPED_TRACE(missing);
        // Declared before the game, so that the folder outlives the game that reads from it.
        const ContentWithout content(missing);
        PlayedGame game(content.Folder());
        ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
        game.GivePet();
        for (const int level : {2, 20})
        {
            game.Get<ILevelProgressionManager>().SetCurrentLevel(level);
            game.Restart();
            // Two seconds at most, though a file is missing.
            EXPECT_LT(WaitForHome(game), 120);
            EXPECT_TRUE(game.StepUntilHome());
            EXPECT_TRUE(game.OpenLevel());
        }
    }
}

TEST(Homecoming, OpensThoughABarIsBroken)
{
    PlayedGame game;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    game.GivePet();
    game.Get<ILevelProgressionManager>().SetCurrentLevel(30);
    // Makes sure that there are participations to spoil, before the loop below writes to their
    // storage past the manager.
    game.Get<WorldEventManager>().UpdateParticipations();
    for (EventParticipation& event : game.Get<IMutableStorage<std::vector<EventParticipation>>>().Data())
        event.RewardLevel = 99;
    EXPECT_TRUE(game.ComeHome());
    EXPECT_TRUE(game.OpenLevel());
}

TEST(Homecoming, HappensOnceMoreInAHomeThatStayedOpenOvernight)
{
    PlayedGame game;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    game.GivePet();
    game.Get<ILevelProgressionManager>().SetCurrentLevel(50);
    ASSERT_TRUE(game.ComeHome());
    // Leaves the app and returns to it, then gives home a second to react. The scene that comes
    // back is for comparing and must not be used, as it may be gone by then.
    const auto look = [&]
    {
        game.Root->Stage().Screen.FocusChanged.Raise(false);
        game.Root->Stage().Screen.FocusChanged.Raise(true);
        game.Step(60);
        return game.Root->Scenes().Scene();
    };
    const IScene* before = look();
    // With no new day in between, a return leaves home as it is.
    EXPECT_EQ(look(), before);
    const auto goTo = [&](World::MetaScreenId page)
    { game.Home().Services.Get<World::MetaNavigationController>().NativeNavigate(static_cast<int>(page)); };
    goTo(World::MetaScreenId::Social);
    game.Clock.Advance(std::chrono::days(1));
    EXPECT_EQ(look(), before) << "she has looked up the rest of a friend's code";
    // The day has changed already, and it is the way back to the home page that now lets the scene
    // load again.
    goTo(World::MetaScreenId::Home);
    EXPECT_TRUE(game.StepUntil([&] { return game.Root->Scenes().Scene() != before; }, 300));
    EXPECT_TRUE(game.StepUntilHome());
    // The fresh home must have put new events in place of those that ended overnight.
    for (const EventParticipation& event : game.Get<WorldEventManager>().GetParticipation())
        EXPECT_GT(event.End, game.Clock.UtcNow());
    EXPECT_GT(game.Get<WorldMissionManager>().GetCurrentDailyEndTime(), game.Clock.UtcNow());
}

TEST(Homecoming, HappensOnceMoreAtMidnightAndInterruptsNobody)
{
    PlayedGame game;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    game.GivePet();
    game.Get<ILevelProgressionManager>().SetCurrentLevel(50);
    ASSERT_TRUE(game.ComeHome());
    const IScene* before = game.Root->Scenes().Scene();
    // Asks for the current home at each call, so it still works after the scene has been replaced.
    const auto goTo = [&](World::MetaScreenId page)
    { game.Home().Services.Get<World::MetaNavigationController>().NativeNavigate(static_cast<int>(page)); };
    goTo(World::MetaScreenId::Social);
    game.Clock.Advance(std::chrono::days(1));
    // Fifteen seconds of the new day pass on another page, without any loss of focus.
    game.Step(900);
    goTo(World::MetaScreenId::Home);
    // One tap each second keeps the player busy for ten seconds, and home mustn't reload under her
    // fingers.
    for (int tap = 0; tap < 10; ++tap)
    {
        game.Touch({270, 700}, {270, 700});
        game.Step(60);
    }
    EXPECT_EQ(game.Root->Scenes().Scene(), before);

    // Once the taps stop, the reload has 15 seconds to come.
    EXPECT_TRUE(game.StepUntil([&] { return game.Root->Scenes().Scene() != before; }, 900));
    game.Step(600);
    EXPECT_FALSE(IsAnyPopupShown(game.Root->Stage().Root())) << "she hasn't been away";
    for (const EventParticipation& event : game.Get<WorldEventManager>().GetParticipation())
        EXPECT_GT(event.End, game.Clock.UtcNow());

    // She waits for the next missions where they will be.
    goTo(World::MetaScreenId::Missions);
    // On this page the test asks for new missions and not for a new scene: their end has to lie
    // ahead again within 15 seconds.
    game.Clock.Advance(std::chrono::days(1));
    game.Step(900);
    EXPECT_GT(game.Get<WorldMissionManager>().GetCurrentDailyEndTime(), game.Clock.UtcNow());
}

TEST(Homecoming, ShowsNobodyAgainOvernightHowTheHouseArrives)
{
    PlayedGame game;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    game.GivePet();
    game.Get<ILevelProgressionManager>().SetCurrentLevel(2);
    ASSERT_TRUE(game.ComeHome());
    const IScene* before = game.Root->Scenes().Scene();
    game.Root->Stage().Screen.FocusChanged.Raise(false);
    // The day passes while the app is out of focus. At level 50 this would bring a new home, but
    // at level 2 the old one has to stay.
    game.Clock.Advance(std::chrono::days(1));
    game.Root->Stage().Screen.FocusChanged.Raise(true);
    game.Step(60);
    EXPECT_EQ(game.Root->Scenes().Scene(), before);
}

// The house comes into the yard anew for who has left the second level.
TEST(Homecoming, ShowsTheWholePlayButtonAfterTheIntro)
{
    PlayedGame game;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    game.GivePet();
    game.Get<ILevelProgressionManager>().SetCurrentLevel(2);
    ASSERT_TRUE(game.ComeHome());
    // An intro that ends halfway would leave the button at another scale than 1.
    EXPECT_EQ(game.Home().Play.Owner().LocalScale.x, 1);
}

// The server's copy of the wallet tells of all that one can own, and comes with each homecoming.
TEST(Homecoming, EndsNoGoldRushThatNeverBegan)
{
    PlayedGame game;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    game.GivePet();
    ASSERT_TRUE(game.ComeHome());
    auto& wallet = game.Get<ICurrencyInventory>();
    // Counts the particle effects in the whole tree, so it doesn't matter where home puts them.
    const auto effects = [&] { return game.Root->Stage().Root().AllInTree<CanvasParticle>().size(); };
    const auto before = effects();
    wallet.CurrencyChanged.Raise(Consumable::SocialBooster2, 0, 0);
    EXPECT_EQ(effects(), before);
    game.Home().Services.Get<World::HomeScreenView>().SetupMultiplier(2);
    // The same signal with a 1 does add effects, which proves that the count above would have
    // noticed them.
    wallet.CurrencyChanged.Raise(Consumable::SocialBooster2, 0, 1);
    EXPECT_GT(effects(), before);
}

TEST(Homecoming, ColoursTheMultiplierForTheLevel)
{
    PlayedGame game;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    game.GivePet();
    auto& progress = game.Get<ILevelProgressionManager>();
    progress.SetCurrentLevel(54);
    game.Get<ICurrencyInventory>().Deposit({Consumable::SocialBooster2, std::chrono::hours(1)}, "test");
    ASSERT_TRUE(game.ComeHome());
    // The level changes while home is open, so the button has to follow without a reload.
    progress.SetCurrentLevel(55); // which is very hard
    game.Step(60);
    EXPECT_EQ(game.Home().Play.multiplierView->multiplierImage->Picture,
              game.Get<UISpriteLookup>().multi2X[2]);
}

TEST(Homecoming, LeadsOnSoon)
{
    PlayedGame game;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    game.GivePet();
    // The limits are 270 frames for who just watches and 210 for who taps once.
    for (const auto& [isHasty, longest] : {std::pair(false, 4.5f), std::pair(true, 3.5f)})
    {
        game.Get<ILevelProgressionManager>().SetCurrentLevel(21);
        BringCoinsHome(game, 2);
        if (isHasty)
            game.Touch({270, 480}, {270, 480});
        // Counts from the moment the loading screen has gone, so loading takes nothing from the
        // limit.
        int frames = 0;
        EXPECT_TRUE(game.StepUntil(
            [&]
            {
                ++frames;
                return !game.Home().Services.Get<WorldInputToggler>().IsAnythingLocked();
            }));
        EXPECT_LT(float(frames) / 60, longest);
        game.Tap(game.Home().Play);
        EXPECT_TRUE(game.StepUntil([&] { return game.Get<PlayPopupView>().IsShown(); }, 30));
        game.Step(60);
        // Closes the popup, so that the second round starts from a free home like the first.
        game.Tap(*game.Get<PlayPopupView>().closeButton);
    }
}

// A tap on the play button counts when home is free, unless something has come up that wants him first.
TEST(Homecoming, RemembersWhoWantsToPlay)
{
    struct Case
    {
        const char* Name;
        int Level;
        float Longest;   // in seconds; 0 when he has to look first
        int Frames = 30; // after which he taps
    };
    // Longest also says what is expected. Above 0 the popup has to open within that time, so 1.5
    // gives 90 frames; at 0 it has to stay away for all of 1200 frames.
    for (const auto& [name, level, longest, tapsAfter] : {Case{"nothing new", 21, 1.5f},
                                                          {"home still comes in", 21, 1.5f, 1},
                                                          {"a new piece", 14, 3},
                                                          {"a lured pet", 4, 0},
                                                          {"the bowl", 5, 0}})
    {
        SCOPED_TRACE(name);
        PlayedGame game;
        game.GivePet();
        // Home is first seen one level lower, so that whatever the level brings is new when the
        // coins come home.
        game.Get<ILevelProgressionManager>().SetCurrentLevel(level - 1);
        // With pet and level set before the agreement the game goes home, where other tests find
        // themselves in the first level.
        ASSERT_TRUE(game.Agree() && game.StepUntilHome());
        game.Get<ILevelProgressionManager>().SetCurrentLevel(level);
        BringCoinsHome(game);
        game.Step(tapsAfter);
        Engine::Input& input = game.Root->Stage().Input;
        const Engine::Vec2f play = game.PixelOf(game.Home().Play);
        // This finger is never lifted, so the tap on the button has to count as the second of two.
        input.Press(0, {0, 480}); // a palm that rests on the edge
        input.Press(1, play);
        game.Step();
        input.Lift(1, play);
        const int frames = longest > 0 ? int(longest * 60) : 1200;
        EXPECT_EQ(game.StepUntil([&] { return game.Get<PlayPopupView>().IsShown(); }, frames), longest > 0);
        // Whatever hurried the show must have given the clock its usual speed back, with or
        // without a popup.
        EXPECT_EQ(game.Root->Stage().Clock.TimeScale, 1);
    }
}

TEST(Homecoming, RemembersWhatElseWasTappedEarly)
{
    PlayedGame game;
    game.GivePet();
    game.Get<ILevelProgressionManager>().SetCurrentLevel(21);
    ASSERT_TRUE(game.Agree() && game.StepUntilHome());
    BringCoinsHome(game);
    game.Step(30);
    Engine::Scope& home = game.Home().Services;
    const auto isAt = [&](World::MetaScreenId page)
    { return home.Get<World::MetaNavigationController>().CurrentScreenId() == page; };
    game.Tap(*home.Get<World::NavBarView>().socialTab->button);
    // The tap came while home was still busy, and the page has to change within a second and a
    // half.
    EXPECT_TRUE(game.StepUntil([&] { return isAt(World::MetaScreenId::Social); }, 90));

    game.Step(60);
    game.Tap(*home.Get<World::NavBarView>().homeTab->button);
    game.Step(60);
    // Starts a show without a purchase, so that the tap below falls into the middle of it.
    const Engine::Task<> bought = home.Get<IRewardShow>().RewardSequence({{Consumable::Coin, 100}}, {{}});
    game.Step(10);
    game.Tap(game.Home().Play);
    // The tap is neither obeyed at once nor lost: the popup follows within four seconds, when the
    // show is through.
    EXPECT_FALSE(game.Get<PlayPopupView>().IsShown());
    EXPECT_TRUE(game.StepUntil([&] { return game.Get<PlayPopupView>().IsShown(); }, 240));
}

TEST(Homecoming, ShowsTheNextLevelAndFeatureWhenNewLevelsCome)
{
    PlayedGame game;
    auto& releases = game.Get<Online::ReleaseMetaDataCache>();
    // The last level is 485 and the player stands at 486, so there is nothing left for him to
    // play.
    releases.NewDataReceived({.nextRelease = 1, .maxLevel = 485});
    game.GivePet();
    game.Get<ILevelProgressionManager>().SetCurrentLevel(486);
    ASSERT_TRUE(game.Agree() && game.StepUntilHome());
    const Engine::Object& way = game.Home().Services.Get<World::ForeshadowBarView>().Owner();
    // A reference to the text itself, so it reads the new content later. Both references need this
    // home to stay open, which is why the update has to work without a reload.
    const std::string& next = game.Home().Play.mainText->Owner().Get<Engine::Text>().Content;
    EXPECT_FALSE(way.IsActive());
    EXPECT_EQ(next, "Grand show");
    releases.NewDataReceived({.nextRelease = 2, .maxLevel = 490});
    // A single frame has to be enough for the bar and the button to change.
    game.Step();
    EXPECT_TRUE(way.IsActive());
    EXPECT_EQ(next, "Level 486");
}

TEST(NewPlayer, HasSavedThePetOfTheFirstLevel)
{
    PlayedGame game;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    game.Step(60); // until the level is open
    game.GivePet();
    game.Get<ILevelProgressionManager>().SetCurrentLevel(2);
    game.Get<Engine::TaskScope>().Start(game.Root->Scenes().LoadWorldAsync(
        std::make_shared<GameToWorldContext>(GameToWorldContext{.Empty = false, .CompletedLevel = true})));
    game.Step(3); // until the old scene has gone
    ASSERT_TRUE(game.StepUntilHome());
    // Exactly one of each: the pet mustn't be missed, and mustn't be counted twice.
    EXPECT_EQ(game.Get<AlertManager>().Alerts().size(), 1u);
    EXPECT_EQ(game.Get<UserStatsManager>().PlayerUserStats().stats[Online::Statistic::PetsSaved], 1);
}

TEST(NewPlayer, MayTapPlayWhileTheHouseUnpacks)
{
    PlayedGame game;
    ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
    game.Get<ILevelProgressionManager>().SetCurrentLevel(2);
    game.Restart();
    ASSERT_TRUE(game.SaveNewPet());
    game.Step(180);
    game.Tap(game.Home().Play);
    // Three seconds in, the house is still unpacking, so the tap has to wait. The popup gets seven
    // more seconds.
    EXPECT_FALSE(game.Get<PlayPopupView>().IsShown());
    EXPECT_TRUE(game.StepUntil([&] { return game.Get<PlayPopupView>().IsShown(); }, 420));
}

// Once the first level is won.
TEST(NewPlayer, EndsWithOnePetWheneverTheGameIsKilled)
{
    // A type of its own, so that the catch below stops nothing but this exception.
    struct Killed
    {
    };
    std::mt19937 random(5);
    for (int run = 0; run < (IsLongRun ? 200 : 3); ++run)
    {
        // Both bounds can be drawn, so the kill may come with the very first frame. The fixed seed
        // above repeats the same moments in each run.
        const int moment = std::uniform_int_distribution(0, 1400)(random);
        SCOPED_TRACE("killed after " + std::to_string(moment) + " frames");
        PlayedGame game;
        ASSERT_TRUE(game.Agree() && game.StepUntilIn("Game"));
        game.Get<ILevelProgressionManager>().SetCurrentLevel(2);
        game.Restart();
        try
        {
            int frames = 0;
            // The counter and this connection end with the try block, so the frames after the kill
            // no longer throw.
            const Engine::Connection stepped = game.Stepped.Connect(
                [&]
                {
                    // If the pet is made and the level open before the moment comes, nothing is
                    // thrown and the game is killed after that.
                    if (++frames > moment)
                        throw Killed();
                });
            game.MakePet();
            game.OpenLevel();
        }
        catch (const Killed&)
        {
        }
        game.Kill();
        // Looked up after the kill, as the services from before it may be gone.
        const auto& profiles = game.Get<IUserProfileManager>();
        // A kill before the pet was saved means that it has to be made now; after that moment the
        // player must find it there.
        if (!HasValidPet(&profiles.PlayerUserProfile()))
            EXPECT_TRUE(game.MakePet());
        // Noted before the homecoming and compared after it, so a pet that is made a second time
        // shows by its colour.
        const std::int64_t color = profiles.PlayerUserProfile().pet->colorId;
        EXPECT_TRUE(game.StepUntilHome());
        EXPECT_TRUE(game.Home().Pet());
        EXPECT_TRUE(game.OpenLevel());
        EXPECT_EQ(profiles.PlayerUserProfile().pet->colorId, color) << "it is another one";
    }
}

} // namespace Vorsk::Shared

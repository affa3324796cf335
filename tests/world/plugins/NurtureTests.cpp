/*
 * Plays wins, trips home and passing days for a simulated player and checks how rescued pets eat
 * at the bowl, move into the yard and leave it. A typical test prepares the yard, calls Win or
 * ComeHome to reach home, then Watch to let the show there run; checks between the two see home
 * before the show, checks after it see the outcome. The FeedingOnline tests add a server that can
 * be stopped or made to refuse, as guests are saved by id and their looks must be loaded. The
 * FullYard tests follow the golden heart and the endless lives that come with a full yard and end
 * when pets leave.
 */
#include "LongRun.h"
#include "economy/LifeManager.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/motion/Skeleton.h"
#include "events/nurture/GoldenHeartPopupView.h"
#include "events/nurture/NurtureBowlView.h"
#include "online/ReleaseMetaDataCache.h"
#include "people/social/GroltToasterView.h"
#include "world/plugins/FeedingPlayer.h"
#include "world/plugins/PlayerOnline.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/WorldUIController.h"
#include "world/yard/HomeScreenController.h"
#include "world/yard/HomeView.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <iterator>
#include <optional>
#include <string>
#include <vector>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::Online::EventId;
using Shared::Online::PetType;

// Four wins carry a guest from rescue to yard: the first one brings it hungry, the next three feed
// it one portion each. A fifth win finds nobody at the bowl and must change nothing.
TEST(Feeding, GivesAPetAPortionWithEveryWinAndThenAPlace)
{
    FeedingPlayer player;
    const Shared::Online::UserProfile owner = player.Owner(PetType::Cat);
    // These lambdas look everything up at each call, so no view or saved pet is held across the
    // wins in between.
    const auto eaten = [&] { return player.Yard().CollectedPets().SavedPets.front().EatenFoodAmount; };
    const auto isAtBowl = [&] { return player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive(); };
    const auto isInYard = [&] { return player.Get<HomeView>().GetPetView(owner.id) != nullptr; };

    player.Win(owner, 3);
    EXPECT_FALSE(isAtBowl()) << "it has yet to come";
    player.Watch();
    // Hidden comes first and shown last, so the bowl is visible again for the checks that follow.
    for (const bool isShown : {false, true}) // as around a poster
    {
        player.Get<HomeScreenController>().ToggleHomeUI(isShown, true, false);
        EXPECT_EQ(isAtBowl(), isShown);
    }
    for (int portion = 0; portion < 3; ++portion)
    {
        EXPECT_EQ(eaten(), portion);
        EXPECT_TRUE(isAtBowl());
        EXPECT_FALSE(isInYard());
        // The data moves on with the win, but the guest has to stay at the bowl until the show has
        // played; hence one check before Watch and the others after it.
        player.Win();
        EXPECT_TRUE(isAtBowl()) << "it waits for what was won";
        player.Watch();
    }
    EXPECT_EQ(eaten(), 3);
    EXPECT_FALSE(isAtBowl());
    EXPECT_TRUE(isInYard());
    EXPECT_EQ(player.Game.Get<Shared::WorldEventManager>().FindParticipation(EventId::Nurture)->NumCollected,
              300);

    player.Win();
    EXPECT_TRUE(isInYard()) << "it was there before";
    player.Watch();
    // The count stays at 3, the number of portions this pet was saved with, so a win without a
    // hungry guest must not feed one that is already in the yard.
    EXPECT_EQ(eaten(), 3);
    EXPECT_FALSE(isAtBowl());
}

TEST(Feeding, KeepsADogsBowlReadyForWhoHasADog)
{
    FeedingPlayer player;
    player.Game.Get<Engine::TaskScope>().Start(
        player.Game.Get<Shared::IUserProfileManager>().SavePet({.name = "Tom", .type = PetType::Dog}));
    // The pet is saved before home opens, so the bowl can be set up for a dog from the start.
    player.ComeHome();
    auto& bowl = player.Get<Shared::NurtureBowlView>();
    // Draws the bowl into a fresh queue and keeps the texture coordinates alone. They tell which
    // pictures are used, whatever the place on screen.
    const auto pictures = [&]
    {
        Engine::RenderQueue queue;
        bowl.bowlSkeletonAnimation->OnDraw(queue, {});
        std::vector<Engine::Vec2f> places; // in their texture
        std::ranges::transform(queue.Vertices(), std::back_inserter(places), &Engine::Vertex::Uv);
        return places;
    };
    // Must be taken before SetupBowlVisuals, which sets the dog's bowl explicitly. If the bowl was
    // right already, that call changes nothing and both lists are equal.
    const auto shown = pictures();
    bowl.SetupBowlVisuals(PetType::Dog);
    // Two empty lists would be equal too, so the comparison below means something only if the bowl
    // was drawn at all.
    EXPECT_FALSE(shown.empty());
    EXPECT_EQ(shown, pictures());
}

TEST(Feeding, TakesTwentyWinsAtThreePortionsEachForAllRewards)
{
    FeedingPlayer player;
    const auto& events = player.Game.Get<Shared::WorldEventManager>();
    int wins = 0;
    // The limit of 100 ends the loop with a failed check, not a hang, should the event never
    // finish.
    while (!events.GetWorldEventState(EventId::Nurture)->Finished() && wins < 100)
    {
        // Wins 1, 5, 9, 13 and 17 bring a cat and the three after each feed it. Twenty wins thus
        // make 5 cats with 3 portions each, 15 meals in all.
        if (wins++ % 4 == 0)
            player.Win(player.Owner(PetType::Cat), 3);
        else
            player.Win();
    }
    EXPECT_EQ(wins, 20);
}

// The last meal may be larger than what was missing.
TEST(Feeding, LeavesHomeOpenWhenAllRewardsAreReached)
{
    FeedingPlayer player;
    auto& events = player.Game.Get<Shared::WorldEventManager>();
    events.Collect(EventId::Nurture, 1590, false);
    // One portion is all this cat needs, so the next win serves its last meal when the total
    // already stands at 1590. The total must not grow past that, and a level must still open from
    // home.
    player.Yard().TrySavePet(player.Owner(PetType::Cat), 1);
    player.Win();
    player.Watch();
    EXPECT_EQ(events.GetWorldEventState(EventId::Nurture)->TotalCollected(), 1590);
    EXPECT_TRUE(player.Game.OpenLevel());
}

// Runs the same evening once in full and then with a tap at various moments, and compares a text
// of all that is visible at the end. A skip may shorten the show but must not lose coins, progress
// or a pet.
TEST(Feeding, EndsTheSameWheneverTheMealIsSkipped)
{
    // Frames after the cover has gone; none without a skip.
    const auto eat = [](std::optional<int> skip)
    {
        FeedingPlayer player;
        player.FillYard(2, 1);
        player.Yard().TrySavePet(player.Owner(PetType::Cat), 2);
        // The first of the cat's two portions is eaten here, so the win gives the second and the
        // show includes the move from bowl to yard.
        player.Yard().Progress();
        player.Win();
        if (skip)
        {
            player.Game.Step(*skip);
            player.Tap();
        }
        player.Watch();
        const Shared::EventBarView& bar = *player.Get<WorldUIController>().QueryEventView(EventId::Nurture);
        return "bar " + bar.barText->Content + ", coins " +
               std::to_string(player.Get<MetaTopAreaController>().GetCoinLastSet()) + ", in the yard " +
               std::to_string(player.Get<HomeView>().CollectedPetsByUserId().size()) + ", at the bowl " +
               std::to_string(player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive());
    };
    // Empty braces make an empty optional, so this run has neither extra frames nor a tap and
    // serves as the measure for the others.
    const std::string whole = eat({});
    EXPECT_EQ(whole, "bar 90/100, coins 50, in the yard 4, at the bowl 0");
    // A short run tries 6 moments, 0 to 750 in steps of 150; a long one tries 129, 0 to 896 in
    // steps of 7.
    for (int frame = 0; frame < 900; frame += IsLongRun ? 7 : 150)
        EXPECT_EQ(eat(frame), whole) << "skipped after " << frame << " frames";
}

// A guest that is already eating must be at the bowl as soon as home opens, and a visit without a
// win must not feed it.
TEST(Feeding, ShowsWhoEatsAfterALostLevel)
{
    FeedingPlayer player;
    player.FillYard(1, 1);
    player.Yard().TrySavePet(player.Owner(PetType::Cat), 2);
    player.ComeHome({.Empty = false, .SaveLureTarget = player.Owner(PetType::Cat)});
    EXPECT_TRUE(player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive());
    player.Watch();
    EXPECT_EQ(player.Yard().GetEatingPet()->EatenFoodAmount, 0);
    EXPECT_EQ(player.Get<HomeView>().CollectedPetsByUserId().size(), 2u);
}

// The player's own pet is lured away, won back and fed like a guest. Until it has eaten, its view
// in the yard exists but stays inactive, so that it is not seen in two places.
TEST(Feeding, BeginsWithTheRescueOfThePlayersOwnPet)
{
    FeedingPlayer player(5);
    auto& profiles = player.Game.Get<Shared::IUserProfileManager>();
    player.Yard().SetPetLured(player.Owner(PetType::Dog));
    player.Win(profiles.PlayerUserProfile());
    Engine::Object& pet = *player.Get<HomeView>().GetPlayerPetView();
    EXPECT_FALSE(pet.IsActive());
    player.Watch();
    EXPECT_FALSE(pet.IsActive());
    EXPECT_TRUE(player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive());

    // The level is set by hand so that the next win counts as one of level 6, after which the pet
    // is fed and home again.
    player.Game.Get<Shared::ILevelProgressionManager>().SetCurrentLevel(6);
    player.Win();
    player.Watch();
    EXPECT_TRUE(player.Get<HomeView>().GetPlayerPetView()->IsActive());
    EXPECT_FALSE(player.Yard().IsPlayerPetLured());
}

// Many a newcomer stops for the day between the two levels, or plays the second one over midnight.
TEST(Feeding, KeepsANewcomersPetOverNightForTheFirstMeal)
{
    for (const bool isHomeBetween : {true, false})
    {
        SCOPED_TRACE(isHomeBetween);
        FeedingPlayer player(5);
        player.Yard().SetPetLured(player.Owner(PetType::Dog));
        player.Win(player.Game.Get<Shared::IUserProfileManager>().PlayerUserProfile());
        player.Watch();
        // More than a full day, so a midnight is crossed whatever the hour the test starts at.
        // Ordinary guests leave then; the player's own pet must not.
        player.Game.Clock.Advance(25h);
        if (isHomeBetween)
        {
            player.ComeHome();
            player.Watch();
            EXPECT_TRUE(player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive());
        }

        player.Game.Get<Shared::ILevelProgressionManager>().SetCurrentLevel(6);
        player.Win();
        // Steps until the lesson is on screen, since Watch alone would not tell whether it was
        // shown. Inactive views are skipped, so one that merely exists in the tree does not count.
        EXPECT_TRUE(player.Game.StepUntil(
            [&]
            {
                const auto* lesson = player.Game.Root->Stage().Root().FindInTree<Shared::EventTutorialView>(
                    Engine::Inactive::Skip);
                return lesson && lesson->id == Shared::FeatureId::FirstFeeding;
            },
            1800));
        player.Watch();
        EXPECT_TRUE(player.Get<HomeView>().GetPlayerPetView()->IsActive());
    }
}

TEST(Feeding, FollowsThePlayersPetIntoItsNewCoat)
{
    FeedingPlayer player;
    auto& profiles = player.Game.Get<Shared::IUserProfileManager>();
    player.Yard().SetPetLured(player.Owner(PetType::Dog));
    // Three portions keep the pet at the bowl after this show, so there is a guest whose coat can
    // change.
    player.Win(profiles.PlayerUserProfile(), 3);
    player.Watch();
    // A reference, not a copy: both checks below read the guest already on screen, without a new
    // visit home or a frame in between.
    const auto& coat = player.Get<Shared::NurtureBowlView>().Guest().PetColorPattern();
    player.Game.Get<Engine::TaskScope>().Start(
        profiles.SavePet({.name = "Rosa", .type = PetType::Cat, .colorId = 4}));
    EXPECT_EQ(coat.ColorId, 4);

    auto& own = player.Game.Get<Shared::IMutableStorage<Shared::Online::UserProfile>>();
    // Writes the stored profile directly and raises the event by hand, going round SavePet, so the
    // view has to listen to the storage as well.
    own.Data().pet->colorId = 7;
    own.OnDataUpdated.Raise(own.Data());
    EXPECT_EQ(coat.ColorId, 7) << "as it was changed on another device";
}

// Ben's cat eats in Ann's yard.
class FeedingOnline : public PlayerOnline
{
protected:
    // Moves the clock to the next midnight before anything begins: at 21:30 it advances by 2:30
    // hours. The guest saved afterwards then has a whole day, and tests may let hours pass without
    // losing it.
    FeedingOnline()
        : PlayerOnline(30, "hurdles", Shared::Online::PluginId::AGILITY_RACE, 5)
    {
        // All pets go home at midnight.
        Game.Clock.Advance(std::chrono::days(1) - Game.Clock.UtcNow().TimeOfDay());
        Begin();
        DressPet(3);
        auto& yard = Game.Get<Shared::SaveLureManager>();
        // Only the id is saved, so what the cat looks like has to come from the server, where
        // DressPet has put it.
        yard.TrySavePet({.id = Ben}, 3);
        EXPECT_TRUE(Game.ComeHome());
    }
    void DressPet(int color)
    {
        Server.Write(Ben, "/profile/pet",
                     R"({"name":"Tom","type":100,"colorId":)" + std::to_string(color) + "}");
    }
    const Shared::PetView& Guest() { return Find<Shared::NurtureBowlView>()->Guest(); }
};

// Her phone knows only the last hundred players, and finds no network before home is open.
TEST_F(FeedingOnline, BringsForgottenGuestsWithTheConnection)
{
    auto& yard = Game.Get<Shared::SaveLureManager>();
    const auto save = [&](const std::string& name, int portions)
    {
        const std::int64_t id = Server.PlayerOf(name);
        Server.Write(id, "/profile",
                     R"({"id":)" + std::to_string(id) + R"(,"pet":{"name":"Tim","type":100}})");
        yard.TrySavePet({.id = id}, portions);
        return id;
    };
    // Four portions cover the three Ben's cat still needs and the one of the new guest, so Cleo's
    // pet ends up in the yard. By Emil's turn Ben's cat is done and one would do.
    const auto saveAndFeed = [&](const std::string& name)
    {
        const std::int64_t id = save(name, 1);
        for (int portion = 0; portion < 4; ++portion)
            yard.Progress();
        return id;
    };
    const std::int64_t cleo = saveAndFeed("Cleo");
    const std::int64_t emil = saveAndFeed("Emil");
    // Dora's pet gets no portion, so it is the one expected at the bowl.
    save("Dora", 3);
    Server.Stop();
    EXPECT_TRUE(Game.ComeHome());
    auto& home = Game.Home().Services.Get<HomeView>();
    EXPECT_FALSE(home.GetPetView(cleo) || Guest().Owner().IsActive());
    // Emil's pet leaves before its looks are known. The answer that arrives later must not bring
    // it back, which the 60 frames before the last check give it time to do.
    home.TriggerPetRunOut(emil);
    Server.Start();
    EXPECT_TRUE(Game.StepUntil([&] { return home.GetPetView(cleo) && Guest().Owner().IsActive(); }));
    Game.Step(60);
    EXPECT_FALSE(home.GetPetView(emil));
}

TEST_F(FeedingOnline, ShowsAGuestAsSoonAsTheServerTellsHowItLooks)
{
    // Requires an active guest besides the colour, as a hidden one may still carry an old or
    // default coat.
    const auto wears = [this](int color)
    {
        return Game.StepUntil(
            [&] { return Guest().Owner().IsActive() && Guest().PetColorPattern().ColorId == color; }, 600);
    };
    EXPECT_TRUE(wears(3)) << "nobody has known it";
    DressPet(8);
    // The colour 3 is known by now, so seeing 8 takes a new answer from the server. Three hours
    // after midnight the guest is still within its day.
    Game.Clock.Advance(3h);
    EXPECT_TRUE(Game.ComeHome());
    EXPECT_TRUE(wears(8));
}

TEST_F(FeedingOnline, TellsWhoHasLuredThePetAsSoonAsTheServerDoes)
{
    const auto lurer = Server.PlayerOf("Cleo's phone");
    Server.Write(lurer, "/profile/name", R"("Cleo")");
    Game.Get<Shared::SaveLureManager>().SetPetLured({.id = lurer});
    // The name is stored on the server alone, and two refusals stand before it. The message has to
    // appear all the same, so a failed request must be repeated.
    Server.Spoil("UserProfileService.LoadUserProfile", Tests::Fault::Refused("not yet"), 2);
    EXPECT_TRUE(Game.ComeHome());
    EXPECT_TRUE(Game.StepUntil([this] { return Find<Shared::GroltToasterView>() != nullptr; }, 600));
}

TEST(Feeding, LeavesAPetAtTheBowlThatComesAsTheDayEnds)
{
    FeedingPlayer player;
    player.FillYard(1, 0);
    player.Win(player.Owner(PetType::Cat));
    // The day ends between the win and the show. The pet just won must still arrive and stay for
    // this visit; the next ComeHome is when it may be gone.
    player.Game.Clock.Advance(25h);
    player.Watch();
    EXPECT_TRUE(player.Yard().GetEatingPet());
    EXPECT_TRUE(player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive());

    player.ComeHome();
    player.Watch();
    EXPECT_FALSE(player.Yard().GetEatingPet());
    EXPECT_FALSE(player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive());
}

// As after a level about nobody's pet.
TEST(Feeding, ExplainsItselfWithoutAPetToo)
{
    FeedingPlayer player(5);
    player.Win();
    player.Watch();
    EXPECT_TRUE(player.Get<HomeView>().GetPlayerPetView()->IsActive());
    EXPECT_FALSE(player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive());
}

TEST(FullYard, MakesLivesEndlessUntilAPetLeaves)
{
    FeedingPlayer player;
    // The search also finds inactive popups, so a closed one is reported as null here.
    const auto popup = [&]
    {
        const auto* view = player.Game.Root->Stage().Root().FindInTree<Shared::GoldenHeartPopupView>();
        return view && view->Owner().IsActive() ? view : nullptr;
    };
    const auto isGolden = [&] { return player.Get<MetaTopAreaController>().GoldenHeartActive(); };
    const auto& lives = player.Game.Get<Shared::LifeManager>();
    // The win feeds the lured pet its single portion and so fills the yard, but the heart may turn
    // golden only during the show that follows.
    const auto bringTheLast = [&]
    {
        player.Yard().TryLurePet(player.Owner(PetType::Dog), 1);
        player.Win();
        EXPECT_FALSE(isGolden()) << "it is about to be";
    };

    player.FillYard(4, 1);
    bringTheLast();
    // An assertion that ends the test, because the popup is dereferenced right after it.
    ASSERT_TRUE(player.WatchUntil([&] { return popup() != nullptr; }));
    EXPECT_EQ(popup()->PetsLeave->ExpireDateTime().TimeOfDay(), 0h) << "all go home at midnight";
    EXPECT_GT(popup()->PetsLeave->ExpireTimeSpan(), 0h);
    player.Game.Step(120);
    player.Game.Tap(*popup()->buttonView);
    player.Watch();
    EXPECT_EQ(popup(), nullptr);
    EXPECT_TRUE(isGolden());
    EXPECT_TRUE(lives.InfiniteLives);

    player.ComeHome();
    EXPECT_TRUE(isGolden());

    player.Game.Clock.Advance(16min);
    player.Yard().MaybeTriggerCaughtPetReturn(true);
    player.ComeHome();
    EXPECT_FALSE(isGolden());
    EXPECT_FALSE(lives.InfiniteLives);

    // Fills the yard a second time. The heart and the lives must return, but the popup must not.
    player.FillYard(0, 1);
    bringTheLast();
    ASSERT_TRUE(player.WatchUntil(isGolden));
    player.Watch();
    EXPECT_EQ(popup(), nullptr) << "once a round is enough";
    EXPECT_TRUE(lives.InfiniteLives);
}

TEST(FullYard, PromisesNoLivesThatHaveEndedMeanwhile)
{
    FeedingPlayer player;
    player.FillYard(4, 1);
    player.Yard().TryLurePet(player.Owner(PetType::Dog), 1);
    player.Win();
    const Shared::GoldenHeartPopupView* popup = nullptr;
    ASSERT_TRUE(player.WatchUntil(
        [&]
        {
            popup = player.Game.Root->Stage().Root().FindInTree<Shared::GoldenHeartPopupView>();
            return popup && popup->Owner().IsActive();
        }));
    // Midnight passes while the popup is open, so its button must not grant lives for a yard that
    // has emptied.
    player.Game.Clock.Advance(25h);
    player.Game.Step(120);
    player.Game.Tap(*popup->buttonView);
    player.Watch();
    EXPECT_FALSE(player.Game.Get<Shared::LifeManager>().InfiniteLives);
    EXPECT_FALSE(player.Get<MetaTopAreaController>().GoldenHeartActive());
}

TEST(FullYard, IsGoldenWhenItsLastGuestComesWithTheLastLevel)
{
    // Level 31 lies one past the maxLevel of 30 set below. Here the heart is expected right after
    // the win, without a show to wait for.
    FeedingPlayer player(31);
    player.Game.Get<Shared::Online::ReleaseMetaDataCache>().NewDataReceived(
        {.nextRelease = 1, .maxLevel = 30});
    player.FillYard(4, 1);
    player.Yard().TryLurePet(player.Owner(PetType::Dog), 1);
    player.Win();
    EXPECT_TRUE(player.Get<MetaTopAreaController>().GoldenHeartActive());
}

TEST(FullYard, MakesLivesEndlessUntilItsPeriodEndsInTheShowToo)
{
    for (const bool isInShow : {false, true})
    {
        SCOPED_TRACE(isInShow);
        FeedingPlayer player(isInShow ? 491 : 30);
        // Each call also checks that the heart and the endless lives agree, so neither can change
        // without the other.
        const auto isEndless = [&]
        {
            const bool isGolden = player.Get<MetaTopAreaController>().GoldenHeartActive();
            EXPECT_EQ(player.Game.Get<Shared::LifeManager>().InfiniteLives, isGolden);
            return isGolden;
        };
        // These pets fill the yard by themselves, while 4 and 1 in the tests above need one more
        // guest.
        player.FillYard(4, 2);
        if (isInShow)
            player.Game.Get<Shared::WorldEventManager>().TryJoinEvent(EventId::EndOfContent);
        player.ComeHome();
        EXPECT_TRUE(isEndless());
        player.Game.Clock.Advance(25h);
        // Home is not opened anew after the clock moves, so the end of the period has to be
        // noticed within a few frames on the open screen.
        player.Game.Step(10);
        EXPECT_FALSE(isEndless());
    }
}

} // namespace Vorsk::World

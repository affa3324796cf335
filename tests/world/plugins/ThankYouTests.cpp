/*
 * Fills the yard with pets, moves the clock on by 25 hours and checks the party at which they say
 * thanks. The earlier tests reach the card through the game, by coming home or winning, and
 * dismiss it with ListenToThanks. The tests that use LoadCard start the sequence themselves with a
 * list of helped players. Card, Shown and Guests read the scene anew at each call, so they also
 * hold after a homecoming or a restart.
 */
#include "events/nurture/NurtureBowlView.h"
#include "people/social/ThankYouCardView.h"
#include "ui/screen/LazyPrefab.h"
#include "world/plugins/FeedingPlayer.h"
#include "world/yard/HomeView.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cstddef>
#include <string>
#include <vector>

namespace Vorsk::World
{

using namespace std::chrono_literals;
using Shared::Friendship;
using Shared::Online::PetType;

class ThankYou : public testing::Test
{
protected:
    // Until they have all taken their leave.
    void ListenToThanks()
    {
        // A failed assertion leaves only this helper, and the calling test goes on with its own
        // checks. Card() has to be tested first, because it is null until the card is active.
        ASSERT_TRUE(Player.WatchUntil([&] { return Card() && Card()->petsHideButton->Owner().IsActive(); }));
        Player.Game.Tap(*Card()->petsHideButton);
        Player.Watch();
    }
    Shared::ThankYouCardView* Card()
    {
        // An inactive card counts as none, so null means that nothing is on show, whether or not
        // the card has been loaded.
        auto* card = Player.Game.Root->Stage().Root().FindInTree<Shared::ThankYouCardView>();
        return card && card->Owner().IsActive() ? card : nullptr;
    }
    // For a party of the test's own.
    Shared::ThankYouCardView& LoadCard()
    {
        const auto load = Player.Get<Shared::LazyPrefabLoader>().LoadAsync<Shared::ThankYouCardView>();
        EXPECT_TRUE(Player.Game.StepUntil([&] { return load.IsDone(); }));
        return Player.Game.Root->Stage().Root().GetInTree<Shared::ThankYouCardView>();
    }
    static std::size_t Shown(const auto& places)
    {
        return static_cast<std::size_t>(
            std::ranges::count_if(places, [](const auto& place) { return place->Owner().IsActive(); }));
    }
    std::size_t Guests()
    {
        const auto& pets = Player.Get<HomeView>().CollectedPetsByUserId();
        // Counts active pets, not entries, since a pet that has left may still have its entry in
        // the map.
        return static_cast<std::size_t>(
            std::ranges::count_if(pets, [](const auto& pet) { return pet.second->IsActive(); }));
    }

    FeedingPlayer Player;
};

TEST_F(ThankYou, EndsARoundWhileThePlayerIsAway)
{
    Player.FillYard(3, 2);
    Player.Yard().TrySavePet(Player.Owner(PetType::Cat), 2); // is still hungry
    Player.Game.Clock.Advance(25h);
    Player.ComeHome();
    EXPECT_EQ(Guests(), 5u);
    ASSERT_TRUE(Player.WatchUntil([&] { return Card() && Shown(Card()->petContainers) > 0; }));
    // Five guests stand in the yard, but only three get a place on the card.
    EXPECT_EQ(Shown(Card()->petContainers), 3u);
    // The saved yard is emptied while the guests are still on show, so the farewell is display
    // only and breaking it off can't bring the round back.
    EXPECT_TRUE(Player.Yard().CollectedPets().AllPets().empty()) << "whatever happens from here on";

    ListenToThanks(); // their owners exist only here, and can't be asked for anything
    EXPECT_EQ(Card(), nullptr);
    EXPECT_EQ(Guests(), 0u);
    EXPECT_TRUE(Player.Get<HomeView>().GetPlayerPetView()->IsActive());
    EXPECT_FALSE(Player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive());
    EXPECT_FALSE(
        Player.Game.Get<Shared::WorldEventManager>().IsEventFinished(Shared::Online::EventId::Nurture));

    Player.ComeHome();
    Player.Watch();
    EXPECT_EQ(Card(), nullptr) << "nobody thanks twice";
}

TEST_F(ThankYou, IsFasterForWhoHasSeenEnough)
{
    const auto wait = [this](bool isHasty)
    {
        Player.FillYard(1, 0);
        Player.Game.Clock.Advance(25h);
        Player.ComeHome();
        EXPECT_TRUE(Player.WatchUntil([&] { return Card(); }));
        if (isHasty)
            Player.Tap();
        int frames = 0;
        // The condition counts the frames itself: ++frames > 0 always holds and just lets the
        // count run with each check. Card() is dereferenced unchecked, which relies on the wait
        // above having found it.
        EXPECT_TRUE(Player.Game.StepUntil(
            [&] { return ++frames > 0 && Card()->petsHideButton->Owner().IsActive(); }, 600));
        EXPECT_EQ(Player.Game.Root->Stage().Clock.TimeScale, 1) << "the player looks at them";
        ListenToThanks();
        return frames;
    };
    const int usual = wait(false);
    // The calm run must come first to give the measure. If it took 200 frames, the hasty one would
    // have to take fewer than 100.
    EXPECT_LT(wait(true), usual / 2);
}

TEST_F(ThankYou, ComesAfterWhatTheFirstLevelOfTheDayHasBrought)
{
    Player.FillYard(3, 2);
    Player.Yard().TrySavePet(Player.Owner(PetType::Cat), 2); // goes home hungry
    Player.Game.Clock.Advance(25h);
    const Shared::Online::UserProfile rescued = Player.Owner(PetType::Cat);
    Player.Win(rescued);
    // Checked before the thanks are heard: the guests of the old round are all still there after
    // the win. Only when they have left does the rescued pet show up at the bowl.
    EXPECT_EQ(Guests(), 5u);
    ListenToThanks();
    ASSERT_TRUE(Player.Yard().GetEatingPet());
    EXPECT_EQ(Player.Yard().GetEatingPet()->UserId, rescued.id);
    EXPECT_TRUE(Player.Get<Shared::NurtureBowlView>().Guest().Owner().IsActive());
    EXPECT_EQ(Guests(), 0u);
}

TEST_F(ThankYou, IsntLostWithAKilledGame)
{
    Player.FillYard(3, 2);
    Player.Game.Clock.Advance(25h);
    Player.ComeHome();
    // Ten steps are meant to end the game before the thanks are heard, so the card has to come
    // from what was saved.
    Player.Game.Step(10);
    Player.Game.Kill();
    // The agreement comes first, and if it fails the && skips the wait for the world.
    ASSERT_TRUE(Player.Game.Agree() && Player.Game.StepUntilIn("World"));
    ListenToThanks();
}

TEST_F(ThankYou, LeavesAPetAwayThatWasLuredOvernight)
{
    Player.FillYard(1, 0);
    Player.Game.Clock.Advance(25h);
    Player.ComeHome();
    // Happens between the homecoming and the farewell. The end of a party otherwise leaves the
    // player's pet active at home, and here it must not.
    const auto lured = Player.Yard().TriggerPlayerPetCaught(Player.Owner(PetType::Dog));
    ListenToThanks();
    EXPECT_TRUE(Player.Yard().IsPlayerPetLured());
    EXPECT_FALSE(Player.Get<HomeView>().GetPlayerPetView()->IsActive());
}

TEST_F(ThankYou, LetsThePlayerGetToKnowWhoseCanBeAsked)
{
    std::vector<Shared::ThankfulPlayer> helped;
    for (const Friendship bond : {Friendship::Friend, Friendship::Asked, Friendship::CanBeAsked})
    {
        helped.push_back({Player.Owner(PetType::Cat), bond});
        // The ids follow the order of the bonds: 1 is a friend, 2 has been asked, 3 can be asked.
        // The slots keep this order, so playerSlots[2] belongs to id 3.
        helped.back().Profile.id = static_cast<std::int64_t>(helped.size()); // whom the server knows
    }
    Player.ComeHome();
    Shared::ThankYouCardView& card = LoadCard();
    std::vector<std::int64_t> asked;
    const Engine::Connection asks = card.OnRequestClicked.Connect(
        [&](const Shared::Online::UserProfile& player) { asked.push_back(player.id); });

    for (const bool isAgain : {false, true})
    {
        SCOPED_TRACE(isAgain ? "a second party in the same visit" : "");
        // Without this the second party would find {3, 3} and fail, though each party asks just
        // once.
        asked.clear();
        const Engine::Task<> party = card.StartThankYouCardSequence(PetType::Cat, helped, true);
        ASSERT_TRUE(Player.Game.StepUntil([&] { return card.playersHideButton->Owner().IsActive(); }));
        EXPECT_EQ(Shown(card.playerSlots), 3u);
        EXPECT_TRUE(card.playerSlots[0]->alreadyFriendsText->IsActive());
        EXPECT_TRUE(card.playerSlots[1]->requestCheckmark->IsActive());
        EXPECT_TRUE(card.playersTopRow->IsActive());
        Player.Game.Tap(*card.playerSlots[2]->button);
        EXPECT_EQ(asked, std::vector<std::int64_t>{3});
        // The list still says CanBeAsked, so the second party must offer the button again and not
        // keep the failure of the first.
        card.SetFriendship(3, Friendship::Failed);
        EXPECT_FALSE(card.playerSlots[2]->button->Owner().IsActive());
        EXPECT_TRUE(card.playerSlots[2]->requestFailed->IsActive());
        EXPECT_FALSE(party.IsDone());
        Player.Game.Step(20); // or it would be a double tap
        Player.Game.Tap(*card.playersHideButton);
        EXPECT_TRUE(Player.Game.StepUntil([&] { return party.IsDone(); }));
    }

    // Leaves the friend and the one already asked, so there is nobody to ask. The party must then
    // end with the page of pets, without a tap on playersHideButton.
    helped.pop_back();
    const Engine::Task<> party = card.StartThankYouCardSequence(PetType::Cat, helped, true);
    ASSERT_TRUE(Player.Game.StepUntil([&] { return card.petsHideButton->Owner().IsActive(); }));
    EXPECT_FALSE(card.petsTopRow->IsActive());
    Player.Game.Tap(*card.petsHideButton);
    EXPECT_TRUE(Player.Game.StepUntil([&] { return party.IsDone(); })) << "the player knows them all";
}

TEST_F(ThankYou, ShowsWhoCanBeAskedAlsoToAFingerThatStillTaps)
{
    Player.ComeHome();
    Shared::ThankYouCardView& card = LoadCard();
    int frames = 0; // in which they are seen
    // Adds 1 for each step in which the page of players is active and 0 otherwise.
    const Engine::Connection stepped =
        Player.Game.Stepped.Connect([&] { frames += card.playersView->Owner().IsActive(); });
    const Engine::Task<> party = card.StartThankYouCardSequence(
        PetType::Cat, {{Player.Owner(PetType::Cat), Friendship::CanBeAsked}}, true);
    const Engine::Vec2f besideThem{20, 400};
    // Bounds the test at 60 touches, so a party that never ends fails below instead of hanging.
    for (int taps = 0; taps < 60 && !party.IsDone(); ++taps)
    {
        Player.Game.Touch(besideThem, besideThem);
        Player.Game.Step(20);
    }
    EXPECT_TRUE(party.IsDone());
    // With 20 steps after each touch, more than 90 frames means that the page outlasts several
    // touches and isn't dismissed by the first.
    EXPECT_GT(frames, 90);
}

} // namespace Vorsk::World

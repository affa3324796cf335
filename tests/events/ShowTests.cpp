/*
 * Tests the show, whose rounds follow one another and in which won stages bring points and pets.
 * The fixture lets Ann enter and join a round; Win then takes a stage through the level
 * progression and the deposit at home, and Pets opens her yard to the tests. Some tests move the
 * clock by 49 hours, which is past the end of a round, and claim the old round before they join
 * the next. The last test adds a second device to see that both agree on the stage.
 */
#include "economy/ICurrencyInventory.h"
#include "events/CollectionManager.h"
#include "events/EventTest.h"
#include "events/GrandShow.h"
#include "people/SaveLureManager.h"
#include "people/UserStatsManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Vorsk::Shared
{

namespace
{

using namespace Online;
using testing::SizeIs;

// Ann has won all levels.
class InTheShow : public EventTest
{
protected:
    InTheShow()
    {
        Ann.MoveIn("Ann", PetType::Cat, 491);
        Ann.Get<GrandShow>().Enter();
        Join(Ann);
    }

    // Puts up the offer anew each time, so it also serves the next round and a second device. The
    // setup has to finish before the join. ASSERT_TRUE needs a function that returns void and
    // could not stand in the constructor itself.
    void Join(Neighbour& device)
    {
        auto& events = device.Get<OnlineEventManager>();
        Offer("show", 0);
        device.Device.GoOnline();
        ASSERT_TRUE(device.Finish(events.SetupEvent(EventId::EndOfContent, "show")));
        ASSERT_TRUE(device.Finish(events.Join(EventId::EndOfContent)));
        device.Device.Play(2s);
    }
    // Its pet is in the yard of whoever has won the stage, or at home when it is the player's own.
    const ShowGain& Win(Neighbour& device, std::int64_t pet = 0)
    {
        // The win is told twice: to the progression, which counts the stage, and as a stored
        // result, from which the deposit makes points and pets.
        auto& progression = device.Get<ILevelProgressionManager>();
        progression.StartingNewLevel();
        progression.CurrentLevelWin();
        GameToWorldContext level{.Empty = false, .CompletedLevel = true, .EndOfContent = true};
        if (pet != 0)
            level.SaveLureTarget = UserProfile{.id = pet};
        device.Get<IMutableStorage<GameToWorldContext>>().Data() = level;
        device.Get<CollectionManager>().DepositPostGame({});
        return device.Get<CollectionManager>().Show();
    }
    EoCLureData& Pets() { return Ann.Get<IMutableStorage<EoCLureData>>().Data(); }
};

// A stage without a pet gives 1 point; otherwise the points match the pets that are at home
// afterwards. In the second case these are the own one, 3, 4, 5 and 9, which makes 5. In the last
// case the own one is away, and 3, 4 and 9 make 3.
TEST_F(InTheShow, APetStageBringsAPointFromEachOtherPet)
{
    struct Case
    {
        const char* What;
        std::vector<std::int64_t> Caught;
        bool IsOwnAway;
        std::int64_t Target;
        std::int32_t Points;
    };
    for (const Case& stage : {Case{"without a pet", {3, 4}, false, 0, 1},
                              Case{"with the own pet and three others at home", {3, 4, 5}, false, 9, 5},
                              Case{"that brings the own pet home", {3, 4}, true, AnnsId, 3},
                              Case{"while the own pet is away", {3, 4}, true, 9, 3}})
    {
        // The yard is set anew for each case, because the stage before has changed it.
        Pets().LuredPets = stage.Caught;
        Pets().PlayerPetLured = stage.IsOwnAway;
        const std::int32_t before = Local().GetWorldEventState(EventId::EndOfContent)->TotalCollected();
        EXPECT_EQ(Win(Ann, stage.Target).Points, stage.Points) << stage.What;
        EXPECT_EQ(Local().GetWorldEventState(EventId::EndOfContent)->TotalCollected(), before + stage.Points);
    }
}

TEST_F(InTheShow, PointsThatAreWonWithoutAConnectionReachTheServerLater)
{
    Ann.Device.GoOffline();
    Win(Ann);
    Win(Ann);
    // Ann's device counts the points at once, without waiting for an answer.
    EXPECT_EQ(Server().Points(), 2);
    // The restart comes before the connection does, so the two wins have to be stored on the
    // device to be sent at all.
    Ann.Device.Restart();
    Ann.Device.GoOnline();
    Ann.Device.Play(5s);
    const auto& show = Town.State.Of(Tests::GameServer::World).at("events").at("show");
    EXPECT_EQ(show.at("items").at(0).at("score"), 2);
    // Still 2: what has been sent must not be added once more to what the server confirms.
    EXPECT_EQ(Server().Points(), 2);

    Ann.Device.GoOffline();
    Win(Ann);
    // The third win falls within the round but gets to the server after its end, so the score
    // stays at 2.
    Clock.Advance(49h);
    Ann.Device.GoOnline();
    Ann.Device.Play(5s);
    EXPECT_EQ(GetUserIdScore(*Server().Status(EventId::EndOfContent), AnnsId), 2) << "it was over";
}

TEST_F(InTheShow, TenPetsHaveRoom)
{
    for (std::int64_t pet = 101; pet <= 110; ++pet)
        EXPECT_EQ(Win(Ann, pet).WentHome, std::nullopt);
    // The pet that came first has to leave, so 102 to 111 stay.
    EXPECT_EQ(Win(Ann, 111).WentHome, 101);
    // Ten caught pets and the own one.
    EXPECT_EQ(Ann.Get<CollectionManager>().Show().Points, 11);
    EXPECT_THAT(Pets().LuredPets, SizeIs(10));
    EXPECT_EQ(Win(Ann, 111).WentHome, std::nullopt) << "it is here already";
    EXPECT_EQ(Pets().LuredPets.back(), 111);
    // Pets of the show do not turn up in the yard that belongs to the levels.
    EXPECT_TRUE(Ann.Get<CollectionManager>().Yard().Captured.CollectedPet == std::nullopt);
}

TEST_F(InTheShow, APetThatIsTakenSettlesThePrank)
{
    auto& pranks = Ann.Get<SaveLureManager>();
    for (const std::int64_t rival : {101, 102, 103})
        EXPECT_TRUE(pranks.AddRevengeTarget(rival));
    // Taking the pet of 102 strikes that name from the list, which is what makes room for 104.
    Win(Ann, 102);
    EXPECT_FALSE(pranks.IsRevengeTarget(102));
    EXPECT_TRUE(pranks.AddRevengeTarget(104)) << "there is a free place";
}

TEST_F(InTheShow, TheFirstTenPlacesWinAPrize)
{
    auto& wallet = Ann.Get<ICurrencyInventory>();
    auto& show = Ann.Get<GrandShow>();
    struct Case
    {
        std::int64_t Place;
        std::int32_t Coins;
    };
    // 0 and -1 are no places, and must not slip through as being among the first ten.
    for (const Case& end : {Case{1, 5000}, {4, 1500}, {10, 300}, {11, 0}, {0, 0}, {-1, 0}})
    {
        Pets().LuredPets = {3, 4};
        Pets().PlayerPetLured = true;
        const std::int32_t before = wallet.Amount(Consumable::Coin);
        show.EndRound(end.Place);
        EXPECT_EQ(show.TakePrize().has_value(), end.Coins > 0);
        EXPECT_FALSE(show.TakePrize()) << "it is shown once";
        // Measured after both calls of TakePrize, so a prize that is paid twice would show.
        EXPECT_EQ(wallet.Amount(Consumable::Coin) - before, end.Coins) << "place " << end.Place;
        EXPECT_THAT(Pets().LuredPets, SizeIs(0));
        EXPECT_FALSE(Pets().PlayerPetLured);
        EXPECT_TRUE(show.HasEntered());
    }
    // Of the six rounds one ended in first place and none in second.
    const auto stats = Ann.Get<UserStatsManager>().PlayerUserStats().stats;
    EXPECT_EQ(stats.at(Statistic::EoCTotalTop1), 1);
    EXPECT_FALSE(stats.contains(Statistic::EoCTotalTop2));
}

// The stage begins within the round but is won after the claim, when there is no round left to
// count it. It must not count as an ordinary level instead.
TEST_F(InTheShow, AStageThatOutlastsItsRoundIsNoLevel)
{
    auto& progression = Ann.Get<ILevelProgressionManager>();
    progression.StartingNewLevel();
    Clock.Advance(49h);
    ASSERT_TRUE(Ann.Finish(Server().Claim(EventId::EndOfContent)));
    progression.CurrentLevelWin();
    EXPECT_EQ(progression.CurrentLevel(), 491);
}

TEST_F(InTheShow, AStageThatWasLostInTheLastRoundIsNoTryInTheNext)
{
    auto& progression = Ann.Get<ILevelProgressionManager>();
    progression.StartingNewLevel();
    progression.CurrentLevelLose();
    Clock.Advance(49h);
    ASSERT_TRUE(Ann.Finish(Server().Claim(EventId::EndOfContent)));
    Join(Ann);
    progression.StartingNewLevel();
    // If the lost stage were carried over, this would be the second attempt.
    EXPECT_EQ(progression.CurrentLevelAttempt(), 1);
}

// On all devices of the player, also one that was in a drawer meanwhile.
TEST_F(InTheShow, EveryRoundBeginsAtItsFirstStage)
{
    Neighbour tablet(Town, AnnsId, Clock, InstallLiveEvents);
    const auto stageOf = [](Neighbour& device)
    { return device.Get<ILevelProgressionManager>().EndOfContentCurrentLevel(); };
    const auto settle = [&]
    {
        // Ann goes first, so that what her device sends is there when the tablet asks.
        Ann.Device.Play(5s);
        tablet.Device.Play(5s);
    };
    tablet.Get<OnlineEventManager>().Start();
    tablet.Device.GoOnline();
    settle();
    for (int stage = 0; stage < 5; ++stage)
        Win(Ann);
    settle();
    Join(tablet);
    settle();
    // Five wins from stage 1 on, all on Ann's other device, so the tablet can know of them only
    // through the server.
    EXPECT_EQ(stageOf(tablet), 6);
    ASSERT_TRUE(tablet.Get<GrandShow>().Enter());
    // A pet of the old round, which the tablet has to drop when it comes back later.
    tablet.Get<IMutableStorage<EoCLureData>>().Data().LuredPets = {101};
    Win(tablet);
    tablet.Device.Play(5s);
    EXPECT_EQ(stageOf(tablet), 7);

    tablet.Device.GoOffline();
    Clock.Advance(49h);
    ASSERT_TRUE(Ann.Finish(Server().Claim(EventId::EndOfContent)));
    EXPECT_EQ(stageOf(Ann), 1);
    Join(Ann);
    EXPECT_EQ(stageOf(Ann), 1);
    Win(Ann);
    Ann.Device.Play(5s);
    EXPECT_EQ(stageOf(Ann), 2);

    tablet.Device.GoOnline();
    settle();
    // The tablet takes over the stage that Ann has reached in the new round, while its own pets
    // and points of the old round are gone.
    EXPECT_EQ(stageOf(tablet), 2);
    EXPECT_THAT(tablet.Get<EndOfContentManager>().CaughtPets(), SizeIs(0));
    EXPECT_EQ(tablet.Get<WorldEventManager>().GetWorldEventState(EventId::EndOfContent)->TotalCollected(), 0);
    Win(Ann);
    settle();
    EXPECT_EQ(stageOf(Ann), 3);
}

} // namespace

} // namespace Vorsk::Shared

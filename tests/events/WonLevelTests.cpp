/*
 * Tests what a visit home books after a level: coins, progress in events, steps in races, pets and
 * missions. Win stores a result the way a finished level leaves it, and ComeHome lets the deposit
 * book it; without an argument ComeHome shows what a further visit does. Between storing and
 * booking, the tests kill the phone, change the account or move the clock. Paid measures the
 * wallet from one call to the next, so where it is called decides what it measures.
 */
#include "economy/ICurrencyInventory.h"
#include "events/CollectionManager.h"
#include "events/EventTest.h"
#include "events/WorldMissionManager.h"
#include "levels/GameLostFlag.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Vorsk::Shared
{

namespace
{

using namespace Online;
using Switcher::GridColor;
using Switcher::GridItemType;
using Switcher::PowerUpComboType;
using testing::ElementsAre;
using testing::IsEmpty;

// What home books of a level.
class WonLevels : public EventTest
{
protected:
    WonLevels()
    {
        Ann.MoveIn("Ann", PetType::Cat, 50);
        // Taken after moving in, so that the coins Ann starts with do not look like a payment.
        _coins = Coins();
    }

    static GameToWorldContext Won()
    {
        return {.Empty = false, .CompletedLevel = true, .GatheredCurrencies = {{Consumable::Coin, 40}}};
    }
    // The level is won, and saved.
    void Win(const GameToWorldContext& level)
    {
        auto& won = Ann.Get<IMutableStorage<GameToWorldContext>>();
        won.Data() = level;
        won.Save();
        // Without this a kill would take back the won level itself, and there would be nothing
        // left to book.
        Ann.Device.Preferences.Write();
    }
    // With the default nothing new is stored, and the deposit books only what an earlier visit has
    // left.
    CollectionManager& ComeHome(const GameToWorldContext& level = {})
    {
        if (!level.Empty)
            Win(level);
        Ann.Get<CollectionManager>().DepositPostGame({});
        return Ann.Get<CollectionManager>();
    }

    std::int32_t Coins() { return Ann.Get<ICurrencyInventory>().Amount(Consumable::Coin); }
    // Gives the change since the last call and moves the mark. With the mark at 100 and 220 coins
    // in the wallet it gives 120, and 0 when called again.
    std::int32_t Paid() { return Coins() - std::exchange(_coins, Coins()); }
    std::int32_t Collected(EventId event) { return Local().GetWorldEventState(event)->TotalCollected(); }
    WorldMissionParticipation& Missions()
    {
        return Ann.Get<IMutableStorage<WorldMissionParticipation>>().Data();
    }

private:
    std::int32_t _coins = 0;
};

TEST_F(WonLevels, AreBookedOnce)
{
    GameToWorldContext level = Won();
    // The multiplier applies to coins and pieces alike: 3 times 40 makes 120, and 3 times 5 makes
    // 15.
    level.Multiplier = 3;
    level.CollectedItems = {{{GridItemType::Piece, GridColor::Green}, 5}};
    CollectionManager& collection = ComeHome(level);
    EXPECT_EQ(Paid(), 120);
    EXPECT_THAT(collection.GatheredCurrencies(), ElementsAre(ConsumableAmount(Consumable::Coin, 120)));
    EXPECT_EQ(collection.Arriving(Consumable::Coin), 120);
    EXPECT_EQ(collection.EventGains.at(EventId::HatOfPossibility), 15);
    EXPECT_EQ(Collected(EventId::HatOfPossibility), 15);

    ComeHome();
    EXPECT_EQ(Paid(), 0);
    EXPECT_THAT(collection.GatheredCurrencies(), IsEmpty());

    // The phone dies in the frame that books it.
    Win(level);
    ComeHome();
    Ann.Device.Kill();
    EXPECT_EQ(Paid(), 120) << "which the next start does first of all";
    // After the kill the coins of the second level are there, but its 15 pieces are not. The next
    // visit home brings the event to 30.
    EXPECT_EQ(Collected(EventId::HatOfPossibility), 15);
    for (int visit = 0; visit < 2; ++visit)
    {
        ComeHome();
        EXPECT_EQ(Paid(), visit == 0 ? 50 : 0) << "the event's first reward";
        EXPECT_EQ(Collected(EventId::HatOfPossibility), 30);
        // With this moment of play before it, the kill undoes nothing: the second visit finds 30
        // again and pays no second reward.
        Ann.Device.Play(100ms);
        Ann.Device.Kill();
    }
}

TEST_F(WonLevels, CountInEveryEventThatCollects)
{
    for (const auto& [event, name] : Engine::NamedValues<EventId>)
    {
        const Switcher::GridItemTypeColor item = WorldEventManager::GetCollectionKey(event);
        // An event without an item of its own collects nothing from a level, so there is nothing
        // to check.
        if (item.Type == GridItemType::None)
            continue;
        SCOPED_TRACE(name);
        const auto start = Local().FetchNextEventStart(event);
        ASSERT_TRUE(start) << "it never has its turn";
        // The events take turns and the clock only moves forward, so the next start is asked for
        // anew in each pass.
        Clock.Advance(*start - Clock.UtcNow());
        GameToWorldContext level = Won();
        level.CollectedItems = {{item, 2}};
        ComeHome(level);
        ASSERT_TRUE(Local().IsParticipating(event));
        EXPECT_EQ(Collected(event), 2);
    }
}

TEST_F(WonLevels, AddNothingToAnEventThatIsFinished)
{
    GameToWorldContext level = Won();
    // Far more than the event needs, so that a single level finishes it. This first gain is still
    // told in full.
    level.CollectedItems = {{{GridItemType::Piece, GridColor::Green}, 100000}};
    EXPECT_EQ(ComeHome(level).EventGains.at(EventId::HatOfPossibility), 100000);
    ASSERT_TRUE(Local().GetWorldEventState(EventId::HatOfPossibility)->Finished());
    EXPECT_EQ(ComeHome(level).EventGains.at(EventId::HatOfPossibility), 0) << "or home would show it again";
}

TEST_F(WonLevels, StayWithWhoeverHasWonThem)
{
    Win(Won());
    Ann.Device.SignInAs(BensId);
    Ann.Device.Play(2s);
    // Moves the mark to Ben's wallet. Otherwise the difference between two accounts would look
    // like a payment.
    Paid();
    // Ben's visit must neither book Ann's level nor use it up, since she is still to be paid for
    // it when she is back.
    EXPECT_TRUE(Ann.Get<CollectionManager>().DepositPostGame({}).Empty);
    EXPECT_EQ(Paid(), 0);
    Ann.Device.SignInAs(AnnsId);
    Ann.Device.Play(2s);
    Paid();
    ComeHome();
    EXPECT_EQ(Paid(), 40);
}

TEST_F(WonLevels, BringAPetOrFeedOne)
{
    GameToWorldContext rescue = Won();
    rescue.SaveLureTarget = UserProfile{.id = -1100};
    rescue.Multiplier = 2;
    CollectionManager& collection = ComeHome(rescue);
    EXPECT_EQ(collection.Yard().Captured.CollectedPet->RemainingFoodAmount(), 2);
    EXPECT_FALSE(collection.Yard().ProgressedPet);

    GameToWorldContext inShow = Won();
    inShow.EndOfContent = true;
    EXPECT_FALSE(ComeHome(inShow).Yard().ProgressedPet) << "the show has a yard of its own";
    // The food that is missing goes from 2 to 1 here, as the level of the show has fed nobody. The
    // next level brings the last of it, and with it the meal.
    EXPECT_EQ(ComeHome(Won()).Yard().ProgressedPet->RemainingFoodAmount(), 1);
    EXPECT_FALSE(collection.Yard().Meal);

    ComeHome(Won());
    ASSERT_TRUE(collection.Yard().Meal);
    EXPECT_EQ(collection.Yard().Meal->CollectedAmount, 200);
    EXPECT_EQ(collection.Yard().Meal->CurrentRewardLevel, 1);
    EXPECT_EQ(collection.EventGains.at(EventId::Nurture), 200);
    EXPECT_EQ(collection.Rewards().at(EventId::Nurture).size(), 1u);
    EXPECT_FALSE(ComeHome(Won()).Yard().ProgressedPet) << "nobody is hungry";
}

TEST_F(WonLevels, BringTheCoinForTheFirstGift)
{
    Ann.Get<ILevelProgressionManager>().SetCurrentLevel(17);
    const auto gifts = [this] { return Ann.Get<ICurrencyInventory>().Amount(Consumable::SocialCoin); };
    const std::int32_t before = gifts();
    // Won brings plain coins only, so the one social coin must come from winning this very level.
    ComeHome(Won());
    EXPECT_EQ(gifts(), before + 1);
}

TEST_F(WonLevels, FeedPetsUntilThePeriodEnds)
{
    GameToWorldContext rescue = Won();
    // The order matters: the pet that came first gets its food first, so -1100 is full when the
    // period ends and -2100 is not.
    for (const std::int64_t owner : {-1100, -2100})
    {
        rescue.SaveLureTarget = UserProfile{.id = owner};
        ComeHome(rescue);
    }
    ComeHome(Won());
    auto& yard = Ann.Get<NurtureYard>();
    // Before its end a period cannot be closed. Twelve hours later it can, but only once, and the
    // last call gives nothing again.
    EXPECT_EQ(yard.ClosePeriod(), std::nullopt);
    Clock.Advance(12h);
    ComeHome();
    EXPECT_EQ(yard.ClosePeriod(), std::vector<std::int64_t>{-1100}) << "the other one is still hungry";
    EXPECT_EQ(Collected(EventId::Nurture), 0);
    EXPECT_EQ(yard.ClosePeriod(), std::nullopt);
}

TEST_F(WonLevels, AreStepsInARaceWhichALossEnds)
{
    Ann.Get<ILevelProgressionManager>().SetCurrentLevel(61);
    JoinRace();
    ComeHome(Won());
    Ann.Device.Play(1s);
    EXPECT_EQ(ServersScore(), 1);
    // A visit without a new level must not send the same step a second time.
    ComeHome();
    Ann.Device.Play(1s);
    EXPECT_EQ(ServersScore(), 1);

    // The game was closed in the middle of a level.
    JoinRace("run", EventId::EnduranceRace);
    EventManagerUtil::SetGameLostFlag(Ann.Get<Core::IKeyValueStore>());
    ComeHome();
    Ann.Device.Play(1s);
    EXPECT_FALSE(Server().Status(EventId::AgilityRace)->items[0].active);
    EXPECT_TRUE(Server().Status(EventId::EnduranceRace)->items[0].active) << "a long run goes on";

    EXPECT_TRUE(Ann.Finish(Server().TryAgain(EventId::AgilityRace)));
    // The visit before has used up the flag. If it still stood, this one would end the race that
    // Ann has just taken up again.
    ComeHome();
    Ann.Device.Play(1s);
    EXPECT_TRUE(Server().Status(EventId::AgilityRace)->items[0].active) << "one loss ends one race";
}

TEST_F(WonLevels, CountForTheMissionsOfTheDay)
{
    GameToWorldContext level = Won();
    level.MovesLeft = 4;
    level.SaveLureTarget = UserProfile{.id = -1100};
    level.CollectedItems = {{{GridItemType::Piece, GridColor::Red}, 7},
                            {{GridItemType::Piece, GridColor::Blue}, 20},
                            {{GridItemType::Piece, GridColor::None}, 100},
                            {{GridItemType::Colorbomb, GridColor::None}, 3},
                            {{GridItemType::Colorbomb, GridColor::Red}, 2}}; // swapped with a piece
    level.BoostersCreated = {{GridItemType::LineblastHorizontal, 2}, {GridItemType::LineblastVertical, 4}};
    level.BoosterMergeCreated = {{PowerUpComboType::BombBomb, 5}, {PowerUpComboType::ColorbombBomb, 1}};
    struct Case
    {
        std::int32_t Mission;
        std::int32_t Count;
    };
    // 27 is 7 red and 20 blue pieces, without the 100 that have no colour, and 20 is the blue ones
    // alone. 3 leaves out the two colour bombs that are listed with red, and 5 is the merges of
    // two bombs.
    for (const Case& mission :
         {Case{0, 0}, {1, 1}, {3, 1}, {5, 27}, {6, 20}, {7, 6}, {8, 3}, {10, 6}, {11, 5}, {12, 0}})
    {
        // An end date that still lies ahead keeps the visit from dealing new missions over the one
        // that is set here. The new entry also starts its count at zero.
        Missions().missionEndDate = January(6);
        Missions().missionData = {{.worldMissionIndex = mission.Mission}};
        ComeHome(level);
        EXPECT_EQ(Missions().missionData[0].currentCollected, mission.Count) << "mission " << mission.Mission;
    }
    // Mission 12 from the last case is still in place: 4 moves left gave it nothing, and 5 are
    // enough.
    level.MovesLeft = 5;
    ComeHome(level);
    EXPECT_EQ(Missions().missionData[0].currentCollected, 1) << "just as many as it asks for";
}

TEST_F(WonLevels, MissionsFollowTheCalendar)
{
    auto& missions = Ann.Get<WorldMissionManager>();
    ComeHome();
    EXPECT_EQ(Missions().weeklyEndDate, January(7));
    EXPECT_EQ(missions.GetCurrentDailyEndTime(), January(6));
    EXPECT_EQ(missions.FetchAllMissions().size(), WorldMissionManager::MaxDailyMissions);

    missions.SetMissionToClaimed(0);
    // A second visit within the same day must leave the missions as they are, with their claims.
    ComeHome();
    EXPECT_TRUE(Missions().missionData[0].isClaimed);
    const auto tiers = [&](std::int32_t added)
    {
        std::vector<std::int32_t> reached;
        for (const Reward& chest : missions.AppendWeeklyCollection(added))
            reached.push_back(chest.Tier);
        return reached;
    };
    // The calls add 4, 1, 16 and 1. Each gives only the chests that it newly reaches, so a big
    // step can bring two at once, and none comes again.
    EXPECT_THAT(tiers(4), IsEmpty());
    EXPECT_THAT(tiers(1), ElementsAre(2));
    EXPECT_THAT(tiers(16), ElementsAre(3, 4));
    EXPECT_THAT(tiers(1), IsEmpty());

    // 36 hours lead past both ends, that of the day on January 6 and that of the week on January
    // 7, so both start over.
    Clock.Advance(36h); // Sunday
    ComeHome();
    EXPECT_EQ(Missions().weeklyEndDate, January(14));
    EXPECT_EQ(missions.GetWeeklyCollection(), 0);
    EXPECT_FALSE(Missions().missionData[0].isClaimed);

    // Left alone, this date would hold the old missions until the 30th. The visit has to notice
    // that it is too far ahead and go back to the next end of a day, January 8.
    Missions().missionEndDate = January(30); // the clock was wrong
    Missions().missionData[0].worldMissionIndex = 99;
    ComeHome();
    EXPECT_EQ(missions.GetCurrentDailyEndTime(), January(8));
    EXPECT_EQ(missions.FetchAllMissions().size(), WorldMissionManager::MaxDailyMissions);
}

} // namespace

} // namespace Vorsk::Shared

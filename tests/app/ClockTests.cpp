/*
 * Sets the game's clock to wrong dates, restarts the game, and checks that a snapshot of what the
 * player has is unchanged. One test compares level, streak, lives and consumables, the other the
 * progress in events, missions and saved pets. The snapshot is taken once, before the clock is
 * touched, and all rounds are compared with it, so a slow drift shows too. After a wrong date
 * comes the right one, because damage may appear only on the way back.
 */
#include "app/PlayerAtHome.h"
#include "core/storage/Storage.h"
#include "engine/base/Json.h"
#include "events/WorldMissionManager.h"
#include "people/SaveLureManager.h"

#include <chrono>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

using WrongClocks = PlayerAtHome;

// A battery that was empty brings back 1970, and players set the clock by years to get lives.
TEST_F(WrongClocks, TakeAndGiveNothing)
{
    // Asks Game for its services on each call, since it runs again after restarts. The values are
    // compared by position, so their order has to stay the same between calls.
    const auto account = [this]
    {
        const auto& progression = Game.Get<ILevelProgressionManager>();
        std::vector<int> account{progression.CurrentLevel(), progression.LevelStreak(),
                                 Game.Get<LifeManager>().Life()};
        for (const auto& [consumable, name] : Engine::NamedValues<Consumable>)
            account.push_back(Owned(consumable));
        return account;
    };
    ComeHomeAt(41);
    Game.Get<ILevelProgressionManager>().SetLevelStreak(2);
    // Three lives and a streak of two can both rise and fall, so a change in either direction
    // shows.
    Game.Get<LifeManager>().SetLife(3);
    const std::vector<int> before = account();
    const Engine::DateTime today = Game.Clock.UtcNow();
    for (const int years : {5, -5, -56, 200})
        for (const int wrong : {years, 0})
        {
            SCOPED_TRACE(std::to_string(years) + " years, then " + std::to_string(wrong));
            // Counts from the saved date, so the shifts do not add up: 5 gives 1825 days ahead,
            // and the 0 after it gives today again.
            Game.Clock.SetUtcNow(today + std::chrono::days(365 * wrong));
            Game.Restart();
            EXPECT_TRUE(Game.StepUntilIn("World"));
            Game.Step(300);
            EXPECT_EQ(account(), before);
        }
}

TEST_F(WrongClocks, EndNoPeriod)
{
    ComeHomeAt(41);
    auto& events = Game.Get<WorldEventManager>();
    events.UpdateParticipations();
    for (const EventParticipation& event : events.GetParticipation())
        events.Collect(event.WorldEventId, 7, false);
    // Has to come before the first restart, as the restarted game is compared with this progress.
    events.SaveParticipation();
    Game.Get<WorldMissionManager>().AppendWeeklyCollection(3);
    Game.Get<SaveLureManager>().TrySavePet(
        Game.Get<IUserProfileManager>().RandomUserProfile(Online::PetType::Cat, -1000), 2);

    const auto progress = [this]
    {
        std::string all;
        for (const EventParticipation& event : Game.Get<WorldEventManager>().GetParticipation())
            all += Engine::ToJson(event) + '\n';
        const auto& missions = Game.Get<IMutableStorage<WorldMissionParticipation>>();
        return all + Engine::ToJson(missions.Data()) + '\n' +
               Engine::ToJson(Game.Get<SaveLureManager>().CollectedPets().SavedPets);
    };
    const std::string before = progress();
    const Engine::DateTime today = Game.Clock.UtcNow();
    for (const Engine::DateTime wrong :
         {Engine::DateTime::FromUnixMilliseconds(0), Engine::DateTime::Parse("2023-12-31T12:00:00Z").value()})
        for (const Engine::DateTime& now : {wrong, today})
        {
            SCOPED_TRACE(now.ToString());
            Game.Clock.SetUtcNow(now);
            Game.Restart();
            EXPECT_TRUE(Game.StepUntilIn("World"));
            Game.Step(300);
            EXPECT_EQ(progress(), before);
        }
}

} // namespace Vorsk::Shared

#include "app/PlayerAtHome.h"

#include <chrono>
#include <vector>

namespace Vorsk::Shared
{

using WrongClocks = PlayerAtHome;

// A battery that was empty brings back 1970, and players set the clock by years to get lives.
TEST_F(WrongClocks, TakeAndGiveNothing)
{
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
    Game.Get<LifeManager>().SetLife(3);
    const std::vector<int> before = account();
    const Engine::DateTime today = Game.Clock.UtcNow();
    for (const int years : {5, -5, -56, 200})
        for (const int wrong : {years, 0})
        {
            SCOPED_TRACE(std::to_string(years) + " years, then " + std::to_string(wrong));
            Game.Clock.SetUtcNow(today + std::chrono::days(365 * wrong));
            Game.Restart();
            EXPECT_TRUE(Game.StepUntilIn("World"));
            Game.Step(300);
            EXPECT_EQ(account(), before);
        }
}

} // namespace Vorsk::Shared

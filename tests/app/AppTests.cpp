#include "app/PlayedGame.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace Vorsk::Shared
{

namespace
{

// Removes the most pieces of the goal's colour.
Switcher::MatchFound ChooseWell(Switcher::SwitcherSimulation& simulation)
{
    return Switcher::FindPossibleSwaps(simulation.Grid()).front();
}

} // namespace

TEST(App, TakesANewPlayerIntoTheFirstLevelAndThenHome)
{
    PlayedGame game;
    ASSERT_TRUE(game.Agree());
    ASSERT_TRUE(game.StepUntilIn("Game"));
    EXPECT_EQ(game.Get<ILevelProgressionManager>().CurrentLevel(), 1);
    const int coins = game.Get<ICurrencyInventory>().Amount(Consumable::Coin);

    game.PlayLevel(ChooseWell);
    ASSERT_TRUE(game.StepUntilIn("World"));
    EXPECT_EQ(game.Get<ILevelProgressionManager>().CurrentLevel(), 2);
    EXPECT_GT(game.Get<ICurrencyInventory>().Amount(Consumable::Coin), coins);

    game.Restart();
    ASSERT_TRUE(game.StepUntilIn("World"));
    EXPECT_EQ(game.Get<ILevelProgressionManager>().CurrentLevel(), 2);
    game.Step(60); // until the cover has gone
    game.Tap(*game.Home()->Play);
    EXPECT_TRUE(game.StepUntilIn("Game"));
    EXPECT_EQ(game.Get<LifeManager>().Life(), LifeManager::MaxLives - 1);
}

} // namespace Vorsk::Shared

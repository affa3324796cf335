#include "LongRun.h"
#include "developer/PlayerByTouch.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Vorsk::Developer
{

// From the first start on: through the intro, the pet maker, levels of both kinds, and all that home shows.
//     SWITCHER_LONG_TESTS=1 build/release/developer_tests --gtest_filter='SelfPlay.*' --gtest_random_seed=7
void PlayFromTheStart(Whims whims)
{
    const int first = testing::UnitTest::GetInstance()->random_seed();
    for (int seed = first; seed < first + (IsLongRun ? 10 : 1) && !testing::Test::HasFailure(); ++seed)
    {
        PlayerByTouch player(seed, whims);
        EXPECT_TRUE(player.PlayUntil(13)) << "seed " << seed << '\n' << player.Tell();
        EXPECT_THAT(player.Errors, testing::IsEmpty()) << "seed " << seed << '\n' << player.Tell();
    }
}

TEST(SelfPlay, LeadsFromLevelToLevel)
{
    PlayFromTheStart({});
}

TEST(SelfPlay, LeadsOnWhateverThePlayerPresses)
{
    PlayFromTheStart({.RandomMoves = 30, .RandomButtons = 20});
}

TEST(SelfPlay, LeadsOnAfterLossesAndKills)
{
    PlayFromTheStart({.RandomMoves = 100, .RandomButtons = 5, .Restarts = 10});
}

} // namespace Vorsk::Developer

/*
 * Splits lists of rewards with RewardPanelContents and compares the tier of the chest and the
 * number of amounts inside and beside it. A table drives it: each case is turned into rewards,
 * combined with one event and judged by counts alone.
 */
#include "events/ladder/RewardPanelView.h"

#include <gtest/gtest.h>

#include <vector>

namespace Vorsk::Shared
{

TEST(RewardPanel, ShowsTheBestChestWithWhatIsInIt)
{
    const auto rewards = [](const std::vector<std::pair<int, int>>& amountsAndTiers)
    {
        std::vector<Reward> all;
        for (const auto& [amounts, tier] : amountsAndTiers)
            all.push_back(
                {std::vector(static_cast<std::size_t>(amounts), ConsumableAmount(Consumable::Coin, 1)),
                 tier});
        return all;
    };
    struct Case
    {
        std::vector<std::pair<int, int>> AmountsAndTiers;
        Online::EventId Event;
        int Tier;
        std::size_t InChest;
        std::size_t Plain;
    };
    using enum Online::EventId;
    // Two lots of two at tier 1 and one at tier 3 give a chest of tier 3 with 2 amounts and 4
    // beside it. Once two rewards share tier 3, all 6 go inside. A lone reward of tier 0 gets a
    // chest at Nurture, but tier -1 and an empty chest at HatOfPossibility.
    const Case cases[] = {{{{2, 1}, {2, 1}, {2, 3}}, HatOfPossibility, 3, 2, 4},
                          {{{2, 3}, {2, 3}, {2, 1}}, HatOfPossibility, 3, 6, 0},
                          {{{2, 3}, {2, 1}, {1, 0}}, HatOfPossibility, 3, 2, 3},
                          {{{1, 0}}, HatOfPossibility, -1, 0, 1},
                          {{{1, 0}}, Nurture, 0, 1, 0},
                          {{{2, 3}, {1, 0}}, Nurture, 3, 2, 1},
                          {{{1, -2}}, Nurture, RewardPanelContents::MaxedOutTier, 0, 1}};
    for (const Case& each : cases)
    {
        const RewardPanelContents contents(rewards(each.AmountsAndTiers), each.Event);
        EXPECT_EQ(contents.ChestTier, each.Tier);
        EXPECT_EQ(contents.InChest.size(), each.InChest);
        EXPECT_EQ(contents.Plain.size(), each.Plain);
    }
}

} // namespace Vorsk::Shared

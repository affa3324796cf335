/*
 * Checks that the map keeps the order of insertion through inserting, overwriting and erasing, and
 * that lookups behave at its edges. The first test makes random changes to the map and to a plain
 * list alike and compares both after each one.
 */
#include "engine/base/OrderedMap.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace
{

using Engine::OrderedMap;

// Against a plain list of pairs, while the map grows past the size where it builds an index and shrinks
// again.
TEST(OrderedMap, KeepsTheOrderOfInsertionAtEverySize)
{
    OrderedMap<std::string, int> map;
    std::vector<std::pair<std::string, int>> expected;
    std::mt19937 random(25);
    for (int round = 0; round < 4000; ++round)
    {
        // Keys run from 0 to 79, so "80", looked up below, is absent at every size.
        const std::string key = std::to_string(random() % 80);
        const auto known = std::ranges::find(expected, key, &std::pair<std::string, int>::first);
        // The direction changes every 500 rounds: three of four steps insert while the map grows,
        // and three of four erase while it shrinks.
        const bool grows = round / 500 % 2 == 0;
        if (random() % 4 == 0 ? grows : !grows)
        {
            EXPECT_EQ(map.erase(key), known != expected.end() ? 1u : 0u);
            if (known != expected.end())
                expected.erase(known);
        }
        else
        {
            EXPECT_EQ(map.insert_or_assign(key, round).second, known == expected.end());
            if (known != expected.end())
                known->second = round;
            else
                expected.emplace_back(key, round);
        }
        ASSERT_TRUE(std::ranges::equal(map, expected)) << round;
        for (const auto& [present, value] : expected)
            ASSERT_EQ(map.at(present), value);
        ASSERT_FALSE(map.contains("80"));
    }
}

TEST(OrderedMap, LooksUpWithoutInserting)
{
    // The repeated key 2 keeps its first place but takes the last value, 21.
    OrderedMap<int, int> map = {{2, 20}, {1, 10}, {2, 21}};
    EXPECT_THROW(map.at(3), Engine::KeyNotFoundError);
    EXPECT_EQ(map.size(), 2u);
    EXPECT_EQ(map[2], 21);
    EXPECT_EQ(map[3], 0);
    // The map now holds 2, 1, 3 in this order, so equality does not depend on the order.
    EXPECT_EQ(map, (OrderedMap<int, int>{{3, 0}, {1, 10}, {2, 21}}));
}

} // namespace

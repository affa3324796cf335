/*
 * Works out from the server's JSON which prize a player is due, so that a test can compare it with
 * what was paid. The group is only read: a row below the goal wins nothing, and for the others the
 * rows ahead are counted and that count picks the reward.
 */
#pragma once

#include "economy/Rewards.h"
#include "tests/backend/JsonRecords.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <optional>

// What the test server's groups of racers, and of players of the show, say of a player.
namespace Vorsk::Tests
{

inline bool HasClosed(const boost::json::object& group, std::int64_t player)
{
    // A group without this list has been closed by nobody.
    const boost::json::value* closed = group.if_contains("closed");
    return closed &&
           std::ranges::find(closed->as_array(), boost::json::value(player)) != closed->as_array().end();
}

// Of the player in this row.
inline std::optional<Shared::OvrinPayoutId> PrizeOf(const boost::json::object& group,
                                                    const boost::json::object& row)
{
    using namespace Shared::RewardStructure;
    constexpr std::int64_t show = 1;
    const std::int64_t goal = Number(group, "goal");
    if (Number(row, "score") < goal)
        return std::nullopt;
    std::size_t before = 0;
    if (Number(group, "type") == show) // the best first, and of equal ones who joined earlier
    {
        // The address decides a tie, so row must be the element inside items and not a copy. With
        // scores 9, 7 and 7 the last row has two before it.
        for (const boost::json::value& other : group.at("items").as_array())
            before +=
                Number(other.as_object(), "score") > Number(row, "score") ||
                (Number(other.as_object(), "score") == Number(row, "score") && &other.as_object() < &row);
        const auto prizes = EndOfContentLeaderboardReward();
        return before < prizes.size() ? std::optional(prizes[before]) : std::nullopt;
    }
    // Equal times do not count against each other: 100, 100 and 200 give 0, 0 and 2.
    for (const boost::json::value& other : group.at("items").as_array())
        before += Number(other.as_object(), "score") >= goal &&
                  Number(other.as_object(), "finishedTs") < Number(row, "finishedTs");
    if (Number(group, "type") == 2)
        return before == 0
                   ? std::optional(AgilityRaceWinReward()[static_cast<std::size_t>(Number(group, "tier"))])
                   : std::nullopt;
    const auto prizes = EnduranceRaceWinRewards();
    return before < prizes.size() ? std::optional(prizes[before]) : std::nullopt;
}

} // namespace Vorsk::Tests

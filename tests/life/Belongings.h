#pragma once

#include "online/ProgressRecords.h"
#include "tests/backend/GameState.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>

namespace Engine
{
class Scope;
}

namespace Vorsk::Shared
{
class RewardDataController;
}

// What the server knows of a player's belongings, and how it differs from what others say. An answer is empty
// when they agree.
namespace Vorsk::Tests
{

using Amounts = std::map<std::string, std::int64_t>; // by "item: reason"

std::int64_t AmountOf(const boost::json::object& account, Shared::Online::Statistic statistic);
// Statistics are only sums. When an answer is lost and the other phone adds meanwhile, nobody can tell
// whether a sending has arrived.
constexpr std::int64_t DoubtfulCounts = 5;

std::set<std::int64_t> LivesOfFriends(const boost::json::object& account);
// For places in events, which the server knows.
Amounts PrizesOfPlaces(GameState& server, PlayerId player, const Shared::RewardDataController& rewards);

// All that anybody has booked, and nothing else, is in the wallet.
std::string CompareWallet(const std::string& who, const boost::json::object& account, const Amounts& booked,
                          std::int64_t coinsAtFirst);
// What a phone shows.
std::string Compare(const std::string& phone, Engine::Scope& services, GameState& server);

} // namespace Vorsk::Tests

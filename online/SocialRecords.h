/*
 * Plain records of the player's friendships, friend requests, invite code and pet actions.
 * BOOST_DESCRIBE gives each struct and the enum a description that generic code can walk by name,
 * so a new member or value must go into that list as well, or it stays unseen there.
 */
#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What players are to each other.
namespace Vorsk::Shared::Online
{

struct FriendRequest
{
    std::int64_t userId = 0;
    bool fromCode = false;
};
BOOST_DESCRIBE_STRUCT(FriendRequest, (), (userId, fromCode))

enum class FriendshipType : std::int32_t
{
    Default = 0,
    Assigned = 1,
    Code = 2
};
BOOST_DESCRIBE_ENUM(FriendshipType, Default, Assigned, Code)

struct PlayerFriendship
{
    std::int64_t id = 0;
    std::int64_t since = 0;
    FriendshipType type = FriendshipType::Default;
};
BOOST_DESCRIBE_STRUCT(PlayerFriendship, (), (id, since, type))

struct PlayerFriends
{
    std::int64_t assignedCount = 0;
    std::vector<PlayerFriendship> list = {};
    // They take up friend slots just as those in list do, see
    // FriendManager::GetAvailableFriendSlots.
    std::vector<PlayerFriendship> pending = {};
};
BOOST_DESCRIBE_STRUCT(PlayerFriends, (), (assignedCount, list, pending))

struct InviteCode
{
    std::optional<std::string> code = {};
    std::int64_t expiryTime = 0;
};
BOOST_DESCRIBE_STRUCT(InviteCode, (), (code, expiryTime))

// A pet was saved or lured away.
struct ActionSummary
{
    std::int64_t id = 0; // whose pet it was
    std::int64_t time = 0;
};
BOOST_DESCRIBE_STRUCT(ActionSummary, (), (id, time))

} // namespace Vorsk::Shared::Online

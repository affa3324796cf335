#pragma once

#include "online/EventRecords.h"
#include "online/ProgressRecords.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// The player's inbox, and what its messages carry. The content of a message is the JSON text of the payload
// whose TypeId is the message's type.
namespace Vorsk::Shared::Online
{

struct InboxPosition
{
    std::int64_t position = 0;
};
BOOST_DESCRIBE_STRUCT(InboxPosition, (), (position))

struct UserInboxMessage
{
    std::int64_t type = 0;
    std::int64_t position = 0;
    std::optional<std::string> content = {};
};
BOOST_DESCRIBE_STRUCT(UserInboxMessage, (), (type, position, content))

struct UserInbox
{
    std::vector<UserInboxMessage> messages = {};
};
BOOST_DESCRIBE_STRUCT(UserInbox, (), (messages))

enum class FriendRequestOperation : std::int32_t
{
    Requested = 1,
    Accepted = 2,
    Removed = 3,
    Assigned = 4
};
BOOST_DESCRIBE_ENUM(FriendRequestOperation, Requested, Accepted, Removed, Assigned)

struct FriendRequestMessage
{
    static constexpr std::int64_t TypeId = 101;

    std::int64_t fromUserId = 0;
    FriendRequestOperation operation = {};
    bool fromCode = false;
};
BOOST_DESCRIBE_STRUCT(FriendRequestMessage, (), (fromUserId, operation, fromCode))

struct ReceivedSocialGiftMessage
{
    static constexpr std::int64_t TypeId = 102;

    std::int64_t fromUserId = 0;
};
BOOST_DESCRIBE_STRUCT(ReceivedSocialGiftMessage, (), (fromUserId))

struct AddedToRevengeListMessage
{
    static constexpr std::int64_t TypeId = 104;

    std::int64_t fromUserId = 0;
};
BOOST_DESCRIBE_STRUCT(AddedToRevengeListMessage, (), (fromUserId))

struct PetLuredMessage
{
    static constexpr std::int64_t TypeId = 200;

    std::int64_t byUserId = 0;
    std::int64_t time = 0;
};
BOOST_DESCRIBE_STRUCT(PetLuredMessage, (), (byUserId, time))

struct WorldEventPetLuredMessage
{
    static constexpr std::int64_t TypeId = 300;

    std::int64_t byUserId = 0;
    std::int64_t petUserId = 0;
    std::int64_t time = 0;
};
BOOST_DESCRIBE_STRUCT(WorldEventPetLuredMessage, (), (byUserId, petUserId, time))

struct WorldEventFinishedInstanceEntry
{
    static constexpr std::int64_t TypeId = 302;

    std::optional<std::string> eventId = {};
    std::optional<std::string> eventInstanceId = {};
    std::int64_t endsAt = 0;
    std::int64_t endedAt = 0;
    std::vector<LeaderboardEntry> items = {};
    bool didWin = false;
    std::int64_t place = 0;
};
BOOST_DESCRIBE_STRUCT(WorldEventFinishedInstanceEntry, (),
                      (eventId, eventInstanceId, endsAt, endedAt, items, didWin, place))

struct CustomerSupport
{
    static constexpr std::int64_t TypeId = 31337;

    std::optional<ConsumablesInventory> compensation = {};
};
BOOST_DESCRIBE_STRUCT(CustomerSupport, (), (compensation))

} // namespace Vorsk::Shared::Online

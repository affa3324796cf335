/*
 * Plain records and enums for the exchange with the backend, without behaviour of their own.
 * Boost.Describe lists their fields by name, and IRequestSender compares these names with the
 * members of an answer. For an event, an offer describes it and an instance entry carries the
 * player's standing together with the leaderboard; for a duel, a list of requests brings a list of
 * responses, and progress is a record for a single level.
 */
#pragma once

#include "engine/base/OrderedMap.h"
#include "online/PlayerRecords.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// Live events: the plugins that run them, their offers and leaderboards, and duels. The spellings lvGiud and
// orignalOwnerId are those of the backend.
namespace Vorsk::Shared::Online
{

// Not interchangeable with EventId: a duel is 4 here and 3 there, the agility race 2 here and 5
// there. Convert by name, never by a cast.
enum class PluginId : std::int32_t
{
    UNSUPPORTED = 0,
    END_OF_CONTENT = 1,
    AGILITY_RACE = 2,
    ENDURANCE_RACE = 3,
    DUEL = 4,
    ECONOMY = 5,
    NURTURE = 6
};
// Boost.Describe knows just what is listed here, so a new enumerator has to be added to this list
// as well.
BOOST_DESCRIBE_ENUM(PluginId, UNSUPPORTED, END_OF_CONTENT, AGILITY_RACE, ENDURANCE_RACE, DUEL, ECONOMY,
                    NURTURE)

struct PluginIdList
{
    std::vector<PluginId> ids = {};
};
// The same holds for fields: one that is missing from the list stays invisible to code that goes
// through the description.
BOOST_DESCRIBE_STRUCT(PluginIdList, (), (ids))

struct PluginConfig
{
    // Being optional, an id that is absent can be told from one that is empty. The other optional
    // texts below work the same way.
    std::optional<std::string> id = {};
    std::int64_t version = 0;
};
BOOST_DESCRIBE_STRUCT(PluginConfig, (), (id, version))

struct PluginClientState
{
    // Keyed by plugin, so there is at most one configuration for each.
    Engine::OrderedMap<PluginId, PluginConfig> state = {};
};
BOOST_DESCRIBE_STRUCT(PluginClientState, (), (state))

struct PluginConfigId
{
    std::optional<std::string> id = {};
};
BOOST_DESCRIBE_STRUCT(PluginConfigId, (), (id))

struct WorldEventConfigId
{
    std::optional<std::string> id = {};
    // Starts as UNSUPPORTED, so whoever fills the record has to set the type along with the id.
    PluginId type = PluginId::UNSUPPORTED;
};
BOOST_DESCRIBE_STRUCT(WorldEventConfigId, (), (id, type))

struct WorldEventOffer
{
    std::optional<std::string> eventId = {};
    PluginId type = PluginId::UNSUPPORTED;
    std::int64_t startTime = 0;
    std::int64_t endTime = 0;
    std::int64_t tier = 0;
    std::int64_t goalNumberOfLevels = 0;
};
BOOST_DESCRIBE_STRUCT(WorldEventOffer, (), (eventId, type, startTime, endTime, tier, goalNumberOfLevels))

struct LeaderboardEntry
{
    std::int64_t userId = 0;
    std::int64_t score = 0;
    std::int64_t finishedTs = 0;
    bool active = false;
};
BOOST_DESCRIBE_STRUCT(LeaderboardEntry, (), (userId, score, finishedTs, active))

struct Leaderboard
{
    std::vector<LeaderboardEntry> items = {};
};
BOOST_DESCRIBE_STRUCT(Leaderboard, (), (items))

enum class WorldEventStatus : std::int32_t
{
    // Zero is a real state and not a missing one. The values leave a gap between 2 and 10, so they
    // can't serve as indexes.
    Running = 0,
    Finished = 1,
    FinishedLevelUp = 2,
    NotFound = 10,
    NotActive = 11,
    NotStarted = 12
};
BOOST_DESCRIBE_ENUM(WorldEventStatus, Running, Finished, FinishedLevelUp, NotFound, NotActive, NotStarted)

// A player's part in an event: players are spread over instances of it, each with its own leaderboard.
struct WorldEventInstanceEntry
{
    // A record that nobody filled in says Running. The status alone therefore doesn't prove that
    // the event was found.
    WorldEventStatus status = WorldEventStatus::Running;
    std::optional<std::string> eventId = {};
    std::optional<std::string> eventInstanceId = {};
    std::int64_t endsAt = 0;
    std::int64_t endedAt = 0;
    std::vector<LeaderboardEntry> items = {};
    bool didWin = false;
    std::int64_t place = 0;
};
// An answer such as {"message":"overloaded"} names none of these fields and is refused by
// IRequestSender, while {"status":10} names one and is read. Renaming a field changes that check.
BOOST_DESCRIBE_STRUCT(WorldEventInstanceEntry, (),
                      (status, eventId, eventInstanceId, endsAt, endedAt, items, didWin, place))

struct WorldEventProgressRequest
{
    std::optional<std::string> eventId = {};
    PluginId type = PluginId::UNSUPPORTED;
    std::int64_t count = 0;
};
BOOST_DESCRIBE_STRUCT(WorldEventProgressRequest, (), (eventId, type, count))

struct UserJoinedWorldEvent
{
    std::optional<std::string> instanceId = {};
    std::optional<std::string> eventId = {};
    std::int64_t userId = 0;
};
BOOST_DESCRIBE_STRUCT(UserJoinedWorldEvent, (), (instanceId, eventId, userId))

struct WorldEventLurePetResponse
{
    std::int64_t orignalOwnerId = 0;
    std::int64_t currentOwnerId = 0;
};
BOOST_DESCRIBE_STRUCT(WorldEventLurePetResponse, (), (orignalOwnerId, currentOwnerId))

struct WorldEventPetLuredEventIdReq
{
    std::optional<std::string> eventId = {};
    std::int64_t userId = 0;
};
BOOST_DESCRIBE_STRUCT(WorldEventPetLuredEventIdReq, (), (eventId, userId))

enum class ProgressContext : std::int32_t
{
    Normal = 0,
    EndOfContent = 1
};
BOOST_DESCRIBE_ENUM(ProgressContext, Normal, EndOfContent)

// In a duel the player's result on a level meets the one that another player left on the same level.
struct WorldEventDuelRequest
{
    // The level, its context, lvGiud and lvVersion return in the response, so an answer can be
    // matched with its request by these values instead of by its place in the list.
    std::int64_t level = 0;
    ProgressContext progressContext = ProgressContext::Normal;
    std::optional<std::string> lvGiud = {};
    std::int64_t lvVersion = 0;
    PetType requestedPetType = PetType::NotChosen;
};
BOOST_DESCRIBE_STRUCT(WorldEventDuelRequest, (),
                      (level, progressContext, lvGiud, lvVersion, requestedPetType))

struct WorldEventDuelRequestList
{
    std::vector<WorldEventDuelRequest> levels = {};
};
BOOST_DESCRIBE_STRUCT(WorldEventDuelRequestList, (), (levels))

struct WorldEventDuelResponse
{
    std::int64_t userId = 0;
    PetType requestedPetType = PetType::NotChosen;
    std::int64_t numberOfMoves = 0;
    std::int64_t level = 0;
    ProgressContext progressContext = ProgressContext::Normal;
    std::optional<std::string> lvGiud = {};
    std::int64_t lvVersion = 0;
};
BOOST_DESCRIBE_STRUCT(WorldEventDuelResponse, (),
                      (userId, requestedPetType, numberOfMoves, level, progressContext, lvGiud, lvVersion))

struct WorldEventDuelResponseList
{
    std::vector<WorldEventDuelResponse> levels = {};
};
BOOST_DESCRIBE_STRUCT(WorldEventDuelResponseList, (), (levels))

struct WorldEventDuelLeveProgress
{
    // Has the fields of a response except userId, and the pet is called petType instead of
    // requestedPetType. Copy field by field when one is made from the other.
    std::int64_t numberOfMoves = 0;
    std::int64_t level = 0;
    ProgressContext progressContext = ProgressContext::Normal;
    std::optional<std::string> lvGiud = {};
    std::int64_t lvVersion = 0;
    PetType petType = PetType::NotChosen;
};
BOOST_DESCRIBE_STRUCT(WorldEventDuelLeveProgress, (),
                      (numberOfMoves, level, progressContext, lvGiud, lvVersion, petType))

} // namespace Vorsk::Shared::Online

#pragma once

#include "core/storage/Backend.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// Who the players are. As in all backend records, times are Unix times in milliseconds, and a text or record
// that the backend may leave out is optional.
namespace Vorsk::Shared::Online
{

struct PlayerIdList
{
    std::vector<PlayerId> ids = {};
};
BOOST_DESCRIBE_STRUCT(PlayerIdList, (), (ids))

struct PlayerName
{
    std::int64_t id = 0;
    std::optional<std::string> name = {};
};
BOOST_DESCRIBE_STRUCT(PlayerName, (), (id, name))

struct PlayerAvatar
{
    std::int64_t headId = 0;
    std::int64_t skinToneId = 0;
    std::int64_t hairId = 0;
    std::int64_t hairColorId = 0;
    std::int64_t eyeColorId = 0;
    std::int64_t eyeBrowId = 0;
    std::int64_t accessoryId = 0;
    std::int64_t facialHairId = 0;
    std::int64_t facialHairColorId = 0;
};
BOOST_DESCRIBE_STRUCT(PlayerAvatar, (),
                      (headId, skinToneId, hairId, hairColorId, eyeColorId, eyeBrowId, accessoryId,
                       facialHairId, facialHairColorId))

struct PlayerNameAndAvatar
{
    std::optional<std::string> name = {};
    std::optional<PlayerAvatar> avatar = {};
};
BOOST_DESCRIBE_STRUCT(PlayerNameAndAvatar, (), (name, avatar))

// Also the player's team.
enum class PetType : std::int32_t
{
    NotChosen = 0,
    Cat = 100,
    Dog = 200
};
BOOST_DESCRIBE_ENUM(PetType, NotChosen, Cat, Dog)

struct PlayerPet
{
    std::optional<std::string> name = {};
    PetType type = PetType::NotChosen;
    std::int64_t bodyId = 0;
    std::int64_t patternId = 0;
    std::int64_t colorId = 0;
};
BOOST_DESCRIBE_STRUCT(PlayerPet, (), (name, type, bodyId, patternId, colorId))

struct UserProfile
{
    std::int64_t id = 0;
    std::optional<std::string> name = {};
    std::optional<std::string> country = {};
    std::optional<PlayerAvatar> avatar = {};
    std::optional<PlayerPet> pet = {};
    std::int64_t level = 0;
    std::int64_t lastSeen = 0;
    std::int64_t created = 0;
};
BOOST_DESCRIBE_STRUCT(UserProfile, (), (id, name, country, avatar, pet, level, lastSeen, created))

struct PlayerOnline
{
    std::int64_t id = 0;
    bool online = false;
};
BOOST_DESCRIBE_STRUCT(PlayerOnline, (), (id, online))

struct PlayerLevelProgression
{
    std::int64_t id = 0;
    std::int64_t level = 0;
};
BOOST_DESCRIBE_STRUCT(PlayerLevelProgression, (), (id, level))

} // namespace Vorsk::Shared::Online

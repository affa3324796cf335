#pragma once

#include "online/PlayerRecords.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What the sign-in over HTTPS says and answers.
namespace Vorsk::Shared::Online
{

struct LoginRequest
{
    std::string deviceId = {};
    std::string clientVersion = {};
    std::int64_t sessionId = 0;
    std::string platform = "Android";
};
BOOST_DESCRIBE_STRUCT(LoginRequest, (), (deviceId, clientVersion, sessionId, platform))

struct LoginResponse
{
    std::string token = {}; // presented to the backend from now on; a secret
    std::int64_t userId = 0;
    bool newProfile = true; // this login has created the account
    std::optional<std::string> issuer = {};
    std::vector<std::string> roles = {};

    // For logs.
    std::string ToString() const
    {
        return "userId: " + std::to_string(userId) + ", newProfile: " + (newProfile ? "True" : "False");
    }
};
BOOST_DESCRIBE_STRUCT(LoginResponse, (), (token, userId, newProfile, issuer, roles))

// The device that an account belongs to, to be asked at the environment's DeviceIdUrl.
// Nothing in the game uses this.
struct DeviceIdRequest
{
    std::int64_t userId = 0;
};
BOOST_DESCRIBE_STRUCT(DeviceIdRequest, (), (userId))

struct DeviceIdResponse
{
    std::string deviceId = {};
};
BOOST_DESCRIBE_STRUCT(DeviceIdResponse, (), (deviceId))

struct BindRequest
{
    std::string deviceId = {};
    std::string authProvider = {};
    std::string authToken = {};
    std::int64_t selectProfile = 0; // 0 while the player has not chosen one
};
BOOST_DESCRIBE_STRUCT(BindRequest, (), (deviceId, authProvider, authToken, selectProfile))

struct ProfileSummary
{
    std::int64_t userId = 0;
    std::int64_t level = 0;
    std::int64_t coins = 0;
    std::int64_t lastSeen = 0;
    std::optional<std::string> name = {};
    std::optional<PlayerAvatar> avatar = {};
    std::optional<PlayerPet> pet = {};
};
BOOST_DESCRIBE_STRUCT(ProfileSummary, (), (userId, level, coins, lastSeen, name, avatar, pet))

enum class SignInResponseCode : std::int32_t
{
    Ok = 200,      // the identity now belongs to this account
    Found = 302,   // it belongs to another account, which the next login returns
    Conflict = 409 // both accounts hold progress: the player must choose one of the profiles
};
BOOST_DESCRIBE_ENUM(SignInResponseCode, Ok, Found, Conflict)

struct BindResponse
{
    SignInResponseCode code = {};
    std::optional<std::string> message = {};
    std::vector<ProfileSummary> profiles = {}; // this device's account, then the other one
};
BOOST_DESCRIBE_STRUCT(BindResponse, (), (code, message, profiles))

} // namespace Vorsk::Shared::Online

#pragma once

#include "engine/base/DateTime.h"
#include "online/EventRecords.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What the device keeps of the events that the server runs.
namespace Vorsk::Shared
{

// The server's offer of an event.
struct OnlineEventInfo
{
    std::optional<std::string> eventId = {};
    std::optional<std::string> eventInstanceId = {}; // the player has joined it
    Online::PluginId eventIdType = Online::PluginId::UNSUPPORTED;
    Engine::DateTime startTime = {};
    Engine::DateTime eventEndTime = {};
    bool isActive = false;
    std::int32_t tier = 0;
    std::int32_t numberOfLevels = 0;
    bool isClosing = false; // the server was asked to take back the instance, and nobody knows whether it has
    std::int64_t graceTime = 0; // by which the instance ends later for this device, whose clock is ahead
    bool isNew = false;         // home hasn't shown it yet
    bool hasShownEnd = false;   // of the instance
};
BOOST_DESCRIBE_STRUCT(OnlineEventInfo, (),
                      (eventId, eventInstanceId, eventIdType, startTime, eventEndTime, isActive, tier,
                       numberOfLevels, isClosing, graceTime, isNew, hasShownEnd))

// What the player has done in an event that the server hasn't heard of yet.
struct OnlineEventOfflineProgress
{
    std::optional<std::string> OnlineEventId = {};
    std::optional<std::string> EventInstanceId = {};
    std::int32_t ProgressCount = 0;
    bool DidLoose = false;
    Online::PluginId PluginId = Online::PluginId::UNSUPPORTED;
    std::int32_t Retries = 0;
    std::int32_t SentCount = 0; // of the last sending, as long as nobody knows whether it has arrived
    std::int64_t SentScore = 0; // which the player has on the server when it has
};
BOOST_DESCRIBE_STRUCT(OnlineEventOfflineProgress, (),
                      (OnlineEventId, EventInstanceId, ProgressCount, DidLoose, PluginId, Retries, SentCount,
                       SentScore))

struct DuelMetaData
{
    bool forceFirstDuel = false;
};
BOOST_DESCRIBE_STRUCT(DuelMetaData, (), (forceFirstDuel))

// Where the pets are in the show for those who have played all levels.
struct EoCLureData
{
    Engine::DateTime PlayerPetLureTime = {}; // of its last change
    bool PlayerPetLured = false;
    std::int64_t PlayerPetLuredId = 0;        // who holds it
    std::vector<std::int64_t> LuredPets = {}; // by their owners, the oldest first
};
BOOST_DESCRIBE_STRUCT(EoCLureData, (), (PlayerPetLureTime, PlayerPetLured, PlayerPetLuredId, LuredPets))

} // namespace Vorsk::Shared

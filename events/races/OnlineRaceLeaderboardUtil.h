#pragma once

#include "engine/base/Task.h"
#include "online/EventId.h"
#include "online/EventRecords.h"
#include "online/PlayerRecords.h"

#include <cstdint>
#include <map>
#include <vector>

// What all leaderboards of the server's events do alike.
namespace Vorsk::Shared
{

class IOnlineEventManager;
class IUserProfileManager;

// By the ids of the players. Each has an avatar and a pet.
using RacerProfiles = std::map<std::int64_t, Online::UserProfile>;

// Who can't be found, or has no name, face or pet, gets what everybody starts with.
Engine::Task<Online::UserProfile> FindRacer(std::int64_t userId, IUserProfileManager& userProfileManager);
Engine::Task<RacerProfiles> SetupLeaderboard(std::vector<Online::LeaderboardEntry> leaderboardEntries,
                                             IUserProfileManager& userProfileManager);

// The first of an event, as many as there is room for. A player who is further down takes the last room.
struct Standings
{
    std::vector<Online::LeaderboardEntry> Shown; // none without the player
    int PlayerPlace = -1;                        // on the whole list, from 0
};
Standings FindStandings(const IOnlineEventManager& events, Online::EventId eventId, std::int64_t playerId,
                        std::size_t room);

} // namespace Vorsk::Shared

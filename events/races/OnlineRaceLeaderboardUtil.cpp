#include "events/races/OnlineRaceLeaderboardUtil.h"

#include "core/Debug.h"
#include "events/OnlineEventManager.h"
#include "people/IUserProfileManager.h"
#include "people/UserProfileExtensions.h"

#include <algorithm>
#include <optional>
#include <string>
#include <utility>

namespace Vorsk::Shared
{

using Online::UserProfile;

namespace
{

UserProfile Complete(std::int64_t userId, std::optional<UserProfile> found)
{
    const std::string user = std::to_string(userId);
    if (!found)
        Debug::LogError("Profile is null for user", user);
    UserProfile profile = found ? *std::move(found) : UserProfile{.id = userId, .name = "Player"};
    if (!profile.avatar)
    {
        Debug::LogError("Avatar is null for user", user);
        profile.avatar.emplace();
    }
    if (!HasValidPet(&profile))
    {
        Debug::LogError("Pet is null for user", user);
        profile.pet = Online::PlayerPet{.name = "Pet", .type = Online::PetType::Cat};
    }
    return profile;
}

} // namespace

bool ShouldCleanup(const Online::WorldEventInstanceEntry& state, Engine::DateTime now)
{
    return DoseEventNeedCleanup(state, now);
}

Engine::Task<RacerProfiles> SetupLeaderboard(std::vector<Online::LeaderboardEntry> leaderboardEntries,
                                             IUserProfileManager& userProfileManager)
{
    std::vector<std::pair<std::int64_t, DeferredProfile>> lookups; // all under way at once
    for (const Online::LeaderboardEntry& entry : leaderboardEntries)
        lookups.emplace_back(entry.userId, userProfileManager.FindUserProfileSecure(entry.userId));
    RacerProfiles profiles;
    for (const auto& [userId, lookup] : lookups)
    {
        std::optional<UserProfile> found = co_await lookup->Result();
        if (profiles.contains(userId))
            Debug::LogError("Double add??", std::to_string(userId));
        else
            profiles.emplace(userId, Complete(userId, std::move(found)));
    }
    co_return profiles;
}

Standings FindStandings(const IOnlineEventManager& events, Online::EventId eventId, std::int64_t playerId,
                        std::size_t room)
{
    const auto instance = events.Status(eventId);
    if (!instance)
    {
        Debug::LogError("Could not open Leaderboard");
        return {};
    }
    std::vector<Online::LeaderboardEntry> entries = instance->items;
    const auto player = std::ranges::find(entries, playerId, &Online::LeaderboardEntry::userId);
    if (player == entries.end())
    {
        Debug::LogError("Could not find self in leaderboard");
        return {};
    }
    const auto place = static_cast<std::size_t>(player - entries.begin());
    if (place >= room)
        entries[room - 1] = *player;
    if (entries.size() > room)
        entries.resize(room);
    return {std::move(entries), static_cast<int>(place)};
}

} // namespace Vorsk::Shared

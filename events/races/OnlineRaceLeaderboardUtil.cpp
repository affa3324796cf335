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

// A lookup that found nothing still yields a profile with the right id; the steps below then fill
// it like one that has gaps.
UserProfile Complete(std::int64_t userId, std::optional<UserProfile> found)
{
    const std::string user = std::to_string(userId);
    if (!found)
        Debug::LogError("Profile is null for user", user);
    UserProfile profile = found ? *std::move(found) : UserProfile{.id = userId};
    profile.name = NameOf(profile);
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

Engine::Task<UserProfile> FindRacer(std::int64_t userId, IUserProfileManager& userProfileManager)
{
    const DeferredProfile lookup = userProfileManager.FindUserProfileSecure(userId);
    co_return Complete(userId, co_await lookup->Result());
}

// The entries are taken by value, so the coroutine owns them across its waits. The manager is only
// referred to and must outlive the task.
Engine::Task<RacerProfiles> SetupLeaderboard(std::vector<Online::LeaderboardEntry> leaderboardEntries,
                                             IUserProfileManager& userProfileManager)
{
    std::vector<std::pair<std::int64_t, Engine::Task<UserProfile>>> lookups; // all under way at once
    for (const Online::LeaderboardEntry& entry : leaderboardEntries)
        lookups.emplace_back(entry.userId, FindRacer(entry.userId, userProfileManager));
    RacerProfiles profiles;
    // For a user listed twice, the first profile stays and the second is logged and dropped,
    // though its lookup is awaited as well.
    for (auto& [userId, lookup] : lookups)
        if (!profiles.emplace(userId, co_await std::move(lookup)).second)
            Debug::LogError("Double add??", std::to_string(userId));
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
    // Rows count from 1, and 0 means that the player is not on the list.
    const std::int32_t row = GetUserIdPlace(entries, playerId);
    if (row == 0)
    {
        Debug::LogError("Could not find self in leaderboard");
        return {};
    }
    const auto place = static_cast<std::size_t>(row) - 1;
    // Keeps the player visible: with room for 5 and the player at place 7, his entry overwrites
    // entry 4 before the list is cut to 5. The copy must come before the cut, and room must be at
    // least 1.
    if (place >= room)
        entries[room - 1] = entries[place];
    if (entries.size() > room)
        entries.resize(room);
    // The place is the one in the full list, so in that example it is still 7 and must not be used
    // as an index into the shortened entries.
    return {std::move(entries), static_cast<int>(place)};
}

} // namespace Vorsk::Shared

/*
 * Compares how far friends are now with the level stored for each when last seen.
 * RecordLastSeenLevel and CleanUp write that map, the other methods here only read it.
 */
#include "people/BackToSocialManager.h"

#include <algorithm>

namespace Vorsk::Shared
{

using Online::UserProfile;

std::int64_t BackToSocialManager::LastSeenLevel(std::int64_t userId) const
{
    const auto& levels = _storage.Data().LevelByUserId;
    const auto seen = levels.find(userId);
    return seen == levels.end() ? NeverSeen : seen->second;
}

void BackToSocialManager::RecordLastSeenLevel(std::int64_t userId, std::int64_t level)
{
    _storage.Data().LevelByUserId[userId] = level;
    _storage.Save();
}

void BackToSocialManager::CleanUp(std::span<const UserProfile> friends)
{
    auto& levels = _storage.Data().LevelByUserId;
    // A copy to walk over, since erasing from the map during its own loop could upset the
    // iteration.
    const auto seen = levels;
    for (const auto& [userId, level] : seen)
        if (std::ranges::find(friends, userId, &UserProfile::id) == friends.end())
            levels.erase(userId);
    if (levels.size() != seen.size())
        _storage.Save();
}

// Of several who are equally far, the one whom the player has met last was in front.
bool BackToSocialManager::IsNewLeader(const UserProfile& first) const
{
    const auto& levels = _storage.Data().LevelByUserId;
    auto leader = levels.begin();
    // With >=, a later entry wins a tie: for levels 12, 15, 15 in that order the third is the
    // leader.
    for (auto seen = levels.begin(); seen != levels.end(); ++seen)
        if (seen->second >= leader->second)
            leader = seen;
    // With nobody seen yet, leader is end(), and anyone in front counts as new.
    return leader == levels.end() || leader->first != first.id;
}

int BackToSocialManager::CalculateNumAlerts(std::span<const UserProfile> friends) const
{
    // NeverSeen is -1, so a friend not yet seen counts even at level 0.
    return static_cast<int>(std::ranges::count_if(friends, [this](const UserProfile& player)
                                                  { return player.level > LastSeenLevel(player.id); }));
}

} // namespace Vorsk::Shared

/*
 * Keeps extra lives as a stored list of the givers' ids, one entry a life, and turns entries into
 * lives of the LifeManager. TryReceiveExtraLife appends, so the front is the oldest;
 * TryConsumeExtraLife takes the one of a given friend, ClaimExtraLives as many from the front as
 * there is room for.
 */
#include "people/ExtraLifeManager.h"

#include "economy/LifeManager.h"
#include "online/PlayerIdListStorages.h"
#include "people/IFriendManager.h"

#include <algorithm>

namespace Vorsk::Shared
{

using Online::PlayerId;

ExtraLifeManager::ExtraLifeManager(Online::ExtraLifeOnlineOffline& storage, LifeManager& lives,
                                   const IFriendManager& friends)
    : _storage(storage)
    , _lives(lives)
    , _friends(friends)
{
    LoadOrReset(_storage);
}

const std::vector<PlayerId>& ExtraLifeManager::ExtraLives() const
{
    return _storage.Data().ids;
}

bool ExtraLifeManager::CanReceiveExtraLifeFrom(std::int64_t fromUserId) const
{
    // ExtraLives returns one vector by reference, so the result of find and end() belong together.
    return _friends.IsFriend(fromUserId) &&
           std::ranges::find(ExtraLives(), fromUserId, &PlayerId::id) == ExtraLives().end();
}

bool ExtraLifeManager::TryReceiveExtraLife(std::int64_t fromUserId)
{
    if (!CanReceiveExtraLifeFrom(fromUserId))
        return false;
    _storage.Data().ids.push_back({fromUserId});
    _storage.Save();
    return true;
}

bool ExtraLifeManager::TryConsumeExtraLife(std::int64_t fromUserId)
{
    std::vector<PlayerId>& lives = _storage.Data().ids;
    const auto life = std::ranges::find(lives, fromUserId, &PlayerId::id);
    // When lives are full or infinite, the gift stays in the list for later.
    if (life == lives.end() || _lives.HasMaxLives() || _lives.InfiniteLives)
        return false;
    lives.erase(life);
    _lives.SetLife(_lives.Life() + 1);
    _storage.Save();
    return true;
}

int ExtraLifeManager::ClaimExtraLives()
{
    // With room for 2 and 3 held, the 2 oldest are used and the newest stays.
    const int count = std::min(LifeManager::MaxLives - _lives.Life(), SumExtraLives());
    std::vector<PlayerId>& lives = _storage.Data().ids;
    lives.erase(lives.begin(), lives.begin() + count);
    _storage.Save();
    _lives.SetLife(_lives.Life() + count);
    return count;
}

} // namespace Vorsk::Shared

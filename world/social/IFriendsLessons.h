#pragma once

#include "engine/base/Task.h"

namespace Vorsk::World
{

// What the friends' page teaches when it opens.
class IFriendsLessons
{
public:
    virtual ~IFriendsLessons() = default;

    // Answers false at once when the player has no friend to show it with.
    virtual Engine::Task<bool> ShowUnlockFeatureModal() = 0;
    // Before and after the way to that page.
    virtual void UnlockFirstFriendStep1() = 0;
    virtual Engine::Task<> UnlockFirstFriendStep2() = 0;
    virtual Engine::Task<> UnlockSocialCoin() = 0;
};

} // namespace Vorsk::World

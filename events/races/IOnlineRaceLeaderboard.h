#pragma once

#include "engine/base/Task.h"
#include "online/EventRecords.h"

#include <cstdint>

namespace Engine
{
class Rect;
}

namespace Vorsk::Shared
{

// How the player left the leaderboard of an event.
enum class EventExitType : std::int32_t
{
    None = 0,
    Failed = 1,
    TriggerPlayPopup = 2,
    DidClaimOrExit = 3,
    TryAgainWanted = 4
};

// The popup of an event that the player shares with others.
class IOnlineRaceLeaderboard
{
public:
    virtual ~IOnlineRaceLeaderboard() = default;

    // Ends when it is closed. The first one after joining leads on into a level.
    virtual Engine::Task<EventExitType> Show(Online::WorldEventInstanceEntry state, bool firstShow,
                                             bool allowSocialBoosters) = 0;
    // Others have got on while it is shown.
    virtual void Update(Online::WorldEventInstanceEntry state) = 0;
    virtual void Hide() = 0;
    virtual bool IsShown() const = 0;
    // The last time that it was shown.
    virtual bool DidUseSocialBoosters() const = 0;
    // The player has closed it to be asked for the next race.
    virtual bool WantsNextRace() const { return false; }
    virtual Engine::Rect& GetLeaderboardTransform() = 0;
};

} // namespace Vorsk::Shared

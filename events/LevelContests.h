#pragma once

#include "engine/base/TaskScope.h"
#include "events/EndOfContentManager.h"

#include <cstdint>
#include <optional>

namespace Vorsk::Core
{
class IKeyValueStore;
}

namespace Vorsk::Shared
{

class DuelEventManager;
class IFeatureUnlockManager;
class IUserProfileManager;
class OnlineEventManager;
struct GameToWorldContext;

// What a won level has changed in the show after the last level.
struct ShowGain
{
    EndOfContentCapture Capture = {};
    std::optional<std::int64_t> WentHome = {}; // whose pet has made way for the new one
    std::int32_t Points = 0;
};

// What a level means for the events in which players stand against each other.
class LevelContests
{
public:
    LevelContests(OnlineEventManager& events, EndOfContentManager& show, DuelEventManager& duels,
                  const IUserProfileManager& profiles, const IFeatureUnlockManager& features,
                  Core::IKeyValueStore& preferences);

    // As soon as a level is won: the race that it ends may be over before the player is home.
    void FinishRaces();
    // A step in each race, and points in the show.
    ShowGain Win(const GameToWorldContext& level);
    // Whatever became of the last level: one that was begun and not won ends the race, and the next is a duel
    // of its own.
    void Close();

private:
    std::int32_t CountPoints(const GameToWorldContext& level) const;

    OnlineEventManager& _events;
    EndOfContentManager& _show;
    DuelEventManager& _duels;
    const IUserProfileManager& _profiles;
    const IFeatureUnlockManager& _features;
    Core::IKeyValueStore& _preferences;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::Shared

#pragma once

#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

#include <optional>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Shared
{
class IFeatureUnlockManager;
class ILevelProgressionManager;
class IUserProfileManager;
class SaveLureManager;

namespace Online
{
class IInboxManager;
struct UserProfile;
} // namespace Online
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeSequenceHandler;
class RescueLesson;

// Somebody may have lured the player's pet while he was away. In one early level somebody always does.
class LuresWhileAway
{
public:
    LuresWhileAway(Shared::SaveLureManager& saveLure, Shared::Online::IInboxManager& inbox,
                   Shared::IUserProfileManager& profiles, const Shared::IFeatureUnlockManager& features,
                   const Shared::ILevelProgressionManager& progression, Engine::FrameClock& clock,
                   HomeSequenceHandler& sequences, RescueLesson& lesson)
        : _saveLure(saveLure)
        , _inbox(inbox)
        , _profiles(profiles)
        , _features(features)
        , _progression(progression)
        , _clock(clock)
        , _sequences(sequences)
        , _lesson(lesson)
    {
    }

    // Ends when the player has seen it.
    Engine::Task<> UpdateSaveLureState() { return _tasks.Run(UpdateAsync()); }

private:
    Engine::Task<> UpdateAsync();
    // The first who can be found of those whom the player hasn't seen.
    Engine::Task<std::optional<Shared::Online::UserProfile>> FindLurerAsync();

    Shared::SaveLureManager& _saveLure;
    Shared::Online::IInboxManager& _inbox;
    Shared::IUserProfileManager& _profiles;
    const Shared::IFeatureUnlockManager& _features;
    const Shared::ILevelProgressionManager& _progression;
    Engine::FrameClock& _clock;
    HomeSequenceHandler& _sequences;
    RescueLesson& _lesson;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World

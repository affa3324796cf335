#pragma once

#include "engine/base/Task.h"
#include "engine/base/TaskScope.h"

namespace Vorsk::Shared
{
class IFeatureUnlockManager;
class ILevelProgressionManager;
class IUserProfileManager;
class SaveLureManager;

namespace Online
{
class IInboxManager;
}
} // namespace Vorsk::Shared

namespace Vorsk::World
{

// Somebody may have lured the player's pet while he was away. In one early level somebody always does.
class LuresWhileAway
{
public:
    LuresWhileAway(Shared::SaveLureManager& saveLure, Shared::Online::IInboxManager& inbox,
                   Shared::IUserProfileManager& profiles, const Shared::IFeatureUnlockManager& features,
                   const Shared::ILevelProgressionManager& progression)
        : _saveLure(saveLure)
        , _inbox(inbox)
        , _profiles(profiles)
        , _features(features)
        , _progression(progression)
    {
    }

    // Ends when the player has seen it.
    Engine::Task<> UpdateSaveLureState() { return _tasks.Run(UpdateAsync()); }

private:
    Engine::Task<> UpdateAsync();

    Shared::SaveLureManager& _saveLure;
    Shared::Online::IInboxManager& _inbox;
    Shared::IUserProfileManager& _profiles;
    const Shared::IFeatureUnlockManager& _features;
    const Shared::ILevelProgressionManager& _progression;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World

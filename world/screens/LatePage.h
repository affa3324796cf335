#pragma once

#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Ref.h"
#include "levels/FeatureId.h"

#include <functional>

namespace Engine
{
class Object;
}

namespace Vorsk::Shared
{
class IFeatureUnlockManager;
class ILevelProgressionManager;
class LazyPrefab;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class MetaScreenLockedView;

// A page that opens when the player has come far enough. Until then a closed door stands in front of it.
class LatePage
{
public:
    LatePage(const Shared::IFeatureUnlockManager& features,
             const Shared::ILevelProgressionManager& progression, Shared::FeatureId feature)
        : _features(features)
        , _progression(progression)
        , _feature(feature)
    {
    }

    // Calls `open` once: now, or when the server knows that the player is further than this device does.
    void Start(Engine::Object& page, Shared::LazyPrefab& door, std::function<void()> open);
    bool IsOpen() const { return _isOpen; }

private:
    Engine::Task<> CloseAsync(Shared::LazyPrefab& door);

    const Shared::IFeatureUnlockManager& _features;
    const Shared::ILevelProgressionManager& _progression;
    const Shared::FeatureId _feature;
    bool _isOpen = false;
    Engine::Ref<MetaScreenLockedView> _door;
    Engine::Connection _progressed;
    Engine::TaskScope _tasks;
};

} // namespace Vorsk::World

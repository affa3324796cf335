#pragma once

#include "scenes/PluginManager.h"
#include "scenes/PluginPrefabIndex.h"

namespace Engine
{
class Object;
}

namespace Vorsk::Shared
{

class ILevelProgressionManager;

// Brings the active plugins into a scene that has just been built.
class PluginPrefabLoader
{
public:
    PluginPrefabLoader(PluginManager& pluginManager, const PluginPrefabIndex& pluginPrefabIndex,
                       const ILevelProgressionManager& levelProgressionManager, Engine::Assets& assets)
        : _pluginManager(pluginManager)
        , _pluginPrefabIndex(pluginPrefabIndex)
        , _levelProgressionManager(levelProgressionManager)
        , _assets(assets)
    {
    }

    // They become children of the scene's object, whose services they use. Ends when the last one is
    // configured. One that fails is left out.
    Engine::Task<> Load(PluginType pluginType, Engine::Object& scene);

private:
    Engine::Task<> AddAsync(PluginType pluginType, Engine::Object& scene, PluginConfigs configs);
    Engine::Task<Engine::Object*> MakeAsync(PluginType pluginType, Engine::Object& scene,
                                            Online::PluginId id);

    PluginManager& _pluginManager;
    const PluginPrefabIndex& _pluginPrefabIndex;
    const ILevelProgressionManager& _levelProgressionManager;
    Engine::Assets& _assets;
};

} // namespace Vorsk::Shared

#include "scenes/PluginPrefabLoader.h"

#include "core/Debug.h"
#include "engine/stage/Stage.h"
#include "levels/ILevelProgressionManager.h"
#include "scenes/IPlugin.h"

#include <utility>
#include <vector>

namespace Vorsk::Shared
{

// Guests are fed with every server and without any, so that waits for none.
Engine::Task<> PluginPrefabLoader::Load(PluginType pluginType, Engine::Object& scene)
{
    constexpr auto feeding = Online::PluginId::NURTURE;
    const Online::PluginConfig* known = _pluginManager.GetPluginConfig(feeding);
    co_await AddAsync(pluginType, scene, {{feeding, known ? *known : Online::PluginConfig{.id = "default"}}});
    PluginConfigs others =
        co_await _pluginManager.GetActivePluginConfigs(_levelProgressionManager.IsInEndOfContent());
    others.erase(feeding);
    co_await AddAsync(pluginType, scene, std::move(others));
}

Engine::Task<> PluginPrefabLoader::AddAsync(PluginType pluginType, Engine::Object& scene,
                                            PluginConfigs configs)
{
    std::vector<std::pair<Engine::Object*, Online::PluginConfig>> plugins;
    for (const auto& [id, config] : configs)
        try
        {
            if (Engine::Object* plugin = co_await MakeAsync(pluginType, scene, id))
                plugins.emplace_back(plugin, config);
        }
        catch (const std::exception&)
        {
            Debug::LogException(std::current_exception());
        }
    for (const auto& [plugin, config] : plugins)
        try
        {
            co_await plugin->Get<IPlugin>().Configure(config);
        }
        catch (const std::exception&)
        {
            Debug::LogException(std::current_exception());
        }
}

// None when it has nothing to do in this scene.
Engine::Task<Engine::Object*> PluginPrefabLoader::MakeAsync(PluginType pluginType, Engine::Object& scene,
                                                            Online::PluginId id)
{
    const PluginPrefabContainer* container = _pluginPrefabIndex.GetPluginPrefabContainer(id);
    if (!container)
    {
        Debug::LogError("Container missing for plugin " + std::string(Engine::EnumName(id)));
        co_return nullptr;
    }
    const auto source = container->GetPluginPrefabReference(pluginType);
    if (!source)
        co_return nullptr;
    co_return &scene.Stage().Instantiate(co_await _assets.GetAsync<Engine::Template>(source.Path), scene);
}

} // namespace Vorsk::Shared

#include "scenes/PluginPrefabLoader.h"

#include "core/Debug.h"
#include "engine/stage/Stage.h"
#include "levels/ILevelProgressionManager.h"
#include "scenes/IPlugin.h"
#include "scenes/PluginManager.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace Vorsk::Shared
{

Engine::Task<> PluginPrefabLoader::Load(PluginType pluginType, Engine::Object& scene)
{
    const PluginConfigs active =
        co_await _pluginManager.GetActivePluginConfigs(_levelProgressionManager.IsInEndOfContent());
    std::vector<std::pair<Online::PluginId, Online::PluginConfig>> ordered(active.begin(), active.end());
    std::ranges::stable_partition(ordered, [](const auto& plugin)
                                  { return plugin.first == Online::PluginId::NURTURE; });

    std::vector<std::pair<Engine::Object*, Online::PluginConfig>> plugins;
    for (const auto& [id, config] : ordered)
    {
        const PluginPrefabContainer* container = _pluginPrefabIndex.GetPluginPrefabContainer(id);
        if (!container)
            Debug::LogError("Container missing for plugin " + std::string(Engine::EnumName(id)));
        else if (const auto source = container->GetPluginPrefabReference(pluginType))
            plugins.emplace_back(
                &scene.Stage().Instantiate(co_await _assets.GetAsync<Engine::Template>(source.Path), scene),
                config);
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

} // namespace Vorsk::Shared

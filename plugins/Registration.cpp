#include "plugins/Registration.h"

#include "economy/ILevelProgressionManager.h"
#include "engine/base/Container.h"
#include "engine/base/FrameClock.h"
#include "engine/stage/ComponentType.h"
#include "online/IRPCHandler.h"
#include "plugins/EconomyPlugin.h"
#include "plugins/PluginManager.h"
#include "plugins/PluginPrefabLoader.h"

#include <memory>

namespace Vorsk::Shared
{

void AddPlugins(Engine::ComponentRegistry& components)
{
    components.Add<EconomyPlugin>();
}

void InstallPlugins(Engine::ContainerBuilder& builder, const std::filesystem::path& content,
                    Engine::Assets& assets)
{
    builder.Instance(std::make_unique<PluginPrefabIndex>(
        Engine::ReadRecordFile<PluginPrefabIndex>(content, "lookups/Plugins.json", assets)));
    builder.Single<PluginPrefabLoader>();
    builder.Single<PluginManager>();
    builder.OnBuilt([](Engine::Scope& scope) { scope.Get<PluginManager>(); }); // hears the first connection
}

} // namespace Vorsk::Shared

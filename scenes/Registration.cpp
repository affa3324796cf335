#include "scenes/Registration.h"

#include "engine/base/FrameClock.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/InstallRecord.h"
#include "levels/ILevelProgressionManager.h"
#include "online/IRPCHandler.h"
#include "scenes/EconomyPlugin.h"
#include "scenes/PluginManager.h"
#include "scenes/PluginPrefabLoader.h"

namespace Vorsk::Shared
{

void AddPlugins(Engine::ComponentRegistry& components)
{
    components.Add<EconomyPlugin>();
}

void InstallPlugins(Engine::ContainerBuilder& builder, const std::filesystem::path& content)
{
    Engine::InstallRecord<PluginPrefabIndex>(builder, content, "lookups/Plugins.json");
    builder.Single<PluginPrefabLoader>();
    builder.Single<PluginManager>();
    builder.OnBuilt([](Engine::Scope& scope) { scope.Get<PluginManager>(); }); // hears the first connection
}

} // namespace Vorsk::Shared

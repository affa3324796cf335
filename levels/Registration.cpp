/*
 * Tells the container how to build the level services, two of them bound to the interfaces through
 * which others use them.
 */
#include "levels/Registration.h"

#include "core/KeyValueStore.h"
#include "engine/base/Container.h"
#include "engine/base/Worker.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/IEndOfContentEvent.h"
#include "levels/LevelDataLoader.h"
#include "levels/LevelProgressionManager.h"
#include "levels/LevelRuntimeManager.h"
#include "online/ReleaseMetaDataCache.h"

#include <memory>

namespace Vorsk::Shared
{

void InstallLevels(Engine::ContainerBuilder& builder, const std::filesystem::path& content)
{
    // Needs a factory of its own because the folder comes from the content path. That path is
    // captured by value, since the factory may run after this function has returned.
    builder.Single<LevelRuntimeManager>(
        [content](Engine::Scope& scope) {
            return std::make_unique<LevelRuntimeManager>(content / "levels",
                                                         scope.Get<Core::IKeyValueStore>());
        });
    builder.Single<LevelDataLoader>();
    builder.Single<LevelProgressionManager>().As<ILevelProgressionManager>();
    builder.Single<FeatureUnlockManager>().As<IFeatureUnlockManager>();
}

} // namespace Vorsk::Shared

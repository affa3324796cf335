#include "world/Registration.h"

#include "core/audio/AudioBankLoader.h"
#include "core/audio/AudioService.h"
#include "engine/base/Container.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "scenes/loading/LoadingScreen.h"
#include "world/WorldEntryPoint.h"

namespace Vorsk::World
{

void AddWorld(Engine::ComponentRegistry&) {}

void InstallWorld(Engine::ContainerBuilder& builder, Engine::Object&)
{
    builder.Single<WorldEntryPoint>();
}

} // namespace Vorsk::World

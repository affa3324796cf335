#include "world/Registration.h"

#include "core/audio/AudioBankLoader.h"
#include "core/audio/AudioService.h"
#include "engine/base/Container.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "scenes/loading/LoadingScreen.h"
#include "ui/effects/CanvasEffectPlayer.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"
#include "ui/views/RewardItemView.h"
#include "world/WorldEntryPoint.h"
#include "world/screens/Registration.h"
#include "world/unlocks/Registration.h"

namespace Vorsk::Shared
{

void AddWorld(Engine::ComponentRegistry&) {}

void InstallWorld(Engine::ContainerBuilder& builder, Engine::Object& world)
{
    builder.Instance(world.GetInTree<Engine::Camera>());
    builder.Instance(world.GetInTree<CanvasEffectPlayer>());
    builder.Single<WorldInputToggler>();
    builder.Single<LazyPrefabLoader>();
    builder.Single<RewardIconFactory>();
    InstallUnlocks(builder, world);
    InstallHomeScreens(builder, world);
    // InstallYard(builder, world);
    builder.Single<WorldEntryPoint>();
}

} // namespace Vorsk::Shared

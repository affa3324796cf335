#include "world/yard/Registration.h"

#include "core/Random.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/base/Container.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "people/IUserProfileManager.h"
#include "people/avatars/AvatarFactory.h"
#include "people/pets/PetFactory.h"
#include "ui/screen/GlobalInputHandler.h"
#include "world/yard/AmbientMotion.h"
#include "world/yard/EndOfContentLureEffectController.h"
#include "world/yard/HomeScreenController.h"
#include "world/yard/HomeScreenView.h"
#include "world/yard/HomeSequenceHandler.h"
#include "world/yard/HomeView.h"
#include "world/yard/InspectPetView.h"
#include "world/yard/IntroAnimation.h"
#include "world/yard/MetaAmbienceHandler.h"
#include "world/yard/PetPlace.h"
#include "world/yard/ShortScreenRise.h"
#include "world/yard/WorldGeometryContainer.h"

namespace Vorsk::World
{

void AddYard(Engine::ComponentRegistry& components)
{
    components.Add<AnimationRandomOffset>();
    components.Add<CloudMovement>();
    components.Add<EyeAnimationRandomOffset>();
    components.Add<MetaAmbienceHandler>();
    components.Add<PetPlace>();
    components.Add<ShortScreenRise>();
    components.Add<WorldGeometryContainer>();
    components.Add<HomeSequenceHandler>();
    components.Add<EndOfContentLureEffectController>();
    components.Add<IntroAnimation>();
    components.Add<IntroAnimationController>();
    components.Add<InspectPetView>();
}

void InstallYard(Engine::ContainerBuilder& builder, Engine::Object& world)
{
    builder.Instance(world.GetInTree<WorldGeometryContainer>());
    builder.Instance(world.GetInTree<MetaAmbienceHandler>());
    builder.Instance(world.GetInTree<HomeSequenceHandler>());
    builder.Single<HomeView>();
}

} // namespace Vorsk::World

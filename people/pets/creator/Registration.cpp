/*
 * Makes the two pet views known to the component registry, and the controller with its parties to
 * a container.
 */
#include "people/pets/creator/Registration.h"

#include "analytics/TutorialFunnelManager.h"
#include "analytics/events/Meta.h"
#include "analytics/events/Shared.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "engine/base/Container.h"
#include "engine/stage/Camera.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "levels/ILevelProgressionManager.h"
#include "people/pets/creator/PetCreatorController.h"
#include "people/pets/creator/PetCreatorView.h"
#include "people/pets/creator/PetSelectorView.h"
#include "ui/screen/LazyPrefab.h"
#include "ui/screen/WorldInputToggler.h"

namespace Vorsk::Shared
{

void AddPetCreator(Engine::ComponentRegistry& components)
{
    components.Add<PetCreatorView>();
    components.Add<PetSelectorView>();
}

void InstallPetCreator(Engine::ContainerBuilder& builder, Engine::Object& workshop)
{
    // The camera comes from the workshop's own tree and fills MainCamera in Parties. The other
    // parties must be provided around this container.
    builder.Instance(workshop.GetInTree<Engine::Camera>());
    // The controller's constructor takes Parties whole, so the container must be able to build
    // that too.
    builder.Single<PetCreatorController::Parties>();
    builder.Single<PetCreatorController>();
}

} // namespace Vorsk::Shared

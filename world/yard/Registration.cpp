/*
 * Makes the yard known to the engine in two steps. AddYard gives the registry the component types,
 * and InstallYard fills the container with the services of the home screen. Components that
 * already stand in the tree below `world` go in as instances, while the other classes go in by
 * type alone, for the container to build. Where a service takes its references bundled in a
 * Parties struct, that struct is registered just before it.
 */
#include "world/yard/Registration.h"

#include "analytics/TutorialFunnelManager.h"
#include "core/DateTimeProvider.h"
#include "core/Debug.h"
#include "core/Random.h"
#include "core/VorskHaptics.h"
#include "core/audio/AudioService.h"
#include "core/storage/Storage.h"
#include "economy/ICurrencyInventory.h"
#include "economy/store/EndlessOffersManager.h"
#include "engine/base/Container.h"
#include "engine/stage/BoxCollider.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "events/EndOfContentManager.h"
#include "events/EventIdExtensions.h"
#include "events/PetWhereabouts.h"
#include "events/WorldEventManager.h"
#include "events/ladder/EventBarView.h"
#include "events/ladder/EventPopups.h"
#include "events/nurture/NurtureBowlView.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/LevelDataLoader.h"
#include "levels/start/PlayButtonView.h"
#include "levels/start/PlayPopupController.h"
#include "online/IInboxManager.h"
#include "online/InboxRecords.h"
#include "people/IUserProfileManager.h"
#include "people/SaveLureManager.h"
#include "people/UserProfileExtensions.h"
#include "people/avatars/AvatarFactory.h"
#include "people/cards/AvatarContainerView.h"
#include "people/pets/PetAnimator.h"
#include "people/pets/PetFactory.h"
#include "people/pets/PetSequencer.h"
#include "people/pets/PetView.h"
#include "people/social/GroltToasterView.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/screen/FastForward.h"
#include "ui/screen/GlobalInputHandler.h"
#include "ui/screen/WorldInputToggler.h"
#include "ui/tutorial/TutorialPanelView.h"
#include "ui/views/EventIconView.h"
#include "ui/views/SaveToasterView.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/EndOfContentBarView.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaTextTutorialPop.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/NavBarView.h"
#include "world/screens/WorldUIController.h"
#include "world/unlocks/ForeshadowBarView.h"
#include "world/unlocks/ForeshadowManager.h"
#include "world/unlocks/HomeLessons.h"
#include "world/yard/AmbientMotion.h"
#include "world/yard/EndOfContentLureEffectController.h"
#include "world/yard/HomeScreenController.h"
#include "world/yard/HomeScreenView.h"
#include "world/yard/HomeSequenceHandler.h"
#include "world/yard/HomeView.h"
#include "world/yard/IEventIcons.h"
#include "world/yard/InspectPetButton.h"
#include "world/yard/InspectPetView.h"
#include "world/yard/IntroAnimation.h"
#include "world/yard/LuredPet.h"
#include "world/yard/LuresWhileAway.h"
#include "world/yard/MetaAmbienceHandler.h"
#include "world/yard/NextLevelButton.h"
#include "world/yard/NurtureVisuals.h"
#include "world/yard/OwnHouse.h"
#include "world/yard/PetPlace.h"
#include "world/yard/RescueLesson.h"
#include "world/yard/ScreenPlaces.h"
#include "world/yard/WorldGeometryContainer.h"
#include "world/yard/YardPets.h"

namespace Vorsk::World
{

// Deals in types only, so it needs no object from the tree. Types with settings, such as PetPlace,
// list their fields with BOOST_DESCRIBE_STRUCT in their headers; a field left out there can't be
// found through the description.
void AddYard(Engine::ComponentRegistry& components)
{
    components.Add<AnimationRandomOffset>();
    components.Add<CloudMovement>();
    components.Add<EyeAnimationRandomOffset>();
    components.Add<MetaAmbienceHandler>();
    components.Add<PetPlace>();
    // This one and AboveLowerEdge share the base ScreenPlace. The base leaves Place pure virtual,
    // so it can't be created and has no line of its own.
    components.Add<ShortScreenFit>();
    components.Add<AboveLowerEdge>();
    components.Add<WorldGeometryContainer>();
    components.Add<HomeSequenceHandler>();
    components.Add<EndOfContentLureEffectController>();
    components.Add<IntroAnimation>();
    components.Add<IntroAnimationController>();
    components.Add<InspectPetButton>();
    components.Add<InspectPetView>();
}

// The tree below `world` has to be complete by now, because the arguments of the Instance lines
// look their components up at once. The Single lines name only a type and touch nothing in the
// tree here.
void InstallYard(Engine::ContainerBuilder& builder, Engine::Object& world)
{
    // OwnHouse holds a plain reference to this component, so the tree has to outlive the services
    // built on it.
    builder.Instance(world.GetInTree<WorldGeometryContainer>());
    builder.Instance(world.GetInTree<MetaAmbienceHandler>());
    builder.Instance(world.GetInTree<HomeSequenceHandler>());
    // Built by the container rather than found in the tree. NurtureVisuals and OwnHouse both take
    // it by reference, so they have to be given the same yard.
    builder.Single<HomeView>();
    builder.Instance(world.GetInTree<InspectPetView>());
    builder.Instance(world.GetInTree<Shared::GroltToasterView>());
    builder.Instance(world.GetInTree<Shared::NurtureBowlView>());
    builder.Instance(world.GetInTree<IntroAnimationController>());
    builder.Instance(world.GetInTree<Shared::AboveDimmer>());
    builder.Instance(world.GetInTree<SaveToasterView>());
    builder.Single<HomeScreenView::Parties>();
    builder.Single<HomeScreenView>();
    // Takes its six references directly in the constructor, hence no Parties. Two of them, the
    // dimmer and the toaster, are instances from the tree given above.
    builder.Single<RescueLesson>();
    builder.Single<LuredPet::Parties>();
    builder.Single<LuredPet>();
    builder.Single<LuresWhileAway>();
    builder.Single<YardPets::Parties>();
    builder.Single<YardPets>();
    builder.Single<NurtureVisuals::Parties>();
    builder.Single<NurtureVisuals>();
    // OwnHouse copies this struct into its _with. The struct itself may be gone afterwards, but
    // the nine services it refers to must stay.
    builder.Single<OwnHouse::Parties>();
    builder.Single<OwnHouse>();
    builder.Single<NextLevelButton::Parties>();
    builder.Single<NextLevelButton>();
    builder.Single<HomeScreenController::Parties>();
    builder.Single<HomeScreenController>();
}

} // namespace Vorsk::World

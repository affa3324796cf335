/*
 * Makes home's screens known to the engine in two steps. AddHomeScreens registers the component
 * types, and InstallHomeScreens puts the views found in the scene into the container, together
 * with the controllers and helpers that work on them. The controllers take those views by
 * reference in their constructors, so a view they need has to be offered here too.
 */
#include "world/screens/Registration.h"

#include "analytics/events/Meta.h"
#include "core/audio/AudioService.h"
#include "core/storage/Backend.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "engine/base/Container.h"
#include "engine/stage/Stage.h"
#include "events/CollectionManager.h"
#include "events/WorldEventManager.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/start/PlayButtonView.h"
#include "people/AlertManager.h"
#include "people/IUserProfileManager.h"
#include "people/avatars/AvatarFactory.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/popups/ErrorPopupView.h"
#include "ui/tutorial/TutorialPanelView.h"
#include "world/screens/AlertItemView.h"
#include "world/screens/AlertScreenView.h"
#include "world/screens/EndOfContentBarView.h"
#include "world/screens/EventBars.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/screens/IconColumns.h"
#include "world/screens/MetaEventContainerView.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaScreenLockedView.h"
#include "world/screens/MetaScreensView.h"
#include "world/screens/MetaTextTutorialPop.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/MetaTopAreaView.h"
#include "world/screens/NavBarView.h"
#include "world/screens/OnlineCheck.h"
#include "world/screens/SnappingWorldCameraController.h"
#include "world/screens/WorldUIController.h"

namespace Vorsk::World
{

// Registers types only and touches no scene. A new component of these screens needs its line here,
// even if it is never installed below, as with NavBarButton, of which the bar alone has five.
void AddHomeScreens(Engine::ComponentRegistry& components)
{
    components.Add<AlertItemView>();
    components.Add<AlertScreenView>();
    components.Add<EndOfContentBarView>();
    components.Add<HomeSettingsButtonView>();
    components.Add<IconColumns>();
    components.Add<MetaEventContainerView>();
    components.Add<MetaScreenLockedView>();
    components.Add<MetaScreensView>();
    components.Add<MetaTopAreaView>();
    components.Add<NavBarButton>();
    components.Add<NavBarView>();
    components.Add<SnappingWorldCameraController>();
    components.Add<WorldUIController>();
}

// Expects a scene whose tree already holds these views. PlayButtonView is looked up here too,
// although AddHomeScreens doesn't register it.
void InstallHomeScreens(Engine::ContainerBuilder& builder, const Engine::Object& scene)
{
    builder.Instance(scene.GetInTree<SnappingWorldCameraController>());
    builder.Instance(scene.GetInTree<MetaScreensView>());
    builder.Instance(scene.GetInTree<NavBarView>());
    builder.Instance(scene.GetInTree<MetaTopAreaView>());
    builder.Instance(scene.GetInTree<HomeSettingsButtonView>());
    builder.Instance(scene.GetInTree<MetaEventContainerView>());
    builder.Instance(scene.GetInTree<AlertScreenView>());
    builder.Instance(scene.GetInTree<EndOfContentBarView>());
    builder.Instance(scene.GetInTree<Shared::PlayButtonView>());
    builder.Instance(scene.GetInTree<WorldUIController>());
    // Offered under both types, so that code which knows only INavigation can also ask for it.
    builder.Single<MetaNavigationController>().AsSelf().As<Shared::INavigation>();
    builder.Single<MetaTopAreaController>();
    builder.Single<OnlineCheck>();
    builder.Single<EventBars>();
    // Takes the tutorial panel, the profiles and the texts, which aren't added here, so the
    // builder has to get them elsewhere.
    builder.Single<MetaTextTutorialPop>();
}

} // namespace Vorsk::World

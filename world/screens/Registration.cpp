#include "world/screens/Registration.h"

#include "analytics/events/Meta.h"
#include "core/audio/AudioService.h"
#include "economy/ICurrencyInventory.h"
#include "economy/LifeManager.h"
#include "engine/base/Container.h"
#include "engine/stage/Stage.h"
#include "events/CollectionManager.h"
#include "world/screens/HomeSettingsButtonView.h"
#include "world/screens/MetaEventContainerView.h"
#include "world/screens/MetaNavigationController.h"
#include "world/screens/MetaScreenLockedView.h"
#include "world/screens/MetaScreensView.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/MetaTopAreaView.h"
#include "world/screens/NavBarView.h"
#include "world/screens/SnappingWorldCameraController.h"

namespace Vorsk::Shared
{

void AddHomeScreens(Engine::ComponentRegistry& components)
{
    components.Add<HomeSettingsButtonView>();
    components.Add<MetaEventContainerView>();
    components.Add<MetaScreenLockedView>();
    components.Add<MetaScreensView>();
    components.Add<MetaTopAreaView>();
    components.Add<NavBarButton>();
    components.Add<NavBarView>();
    components.Add<SnappingWorldCameraController>();
}

void InstallHomeScreens(Engine::ContainerBuilder& builder, const Engine::Object& scene)
{
    builder.Instance(scene.GetInTree<SnappingWorldCameraController>());
    builder.Instance(scene.GetInTree<MetaScreensView>());
    builder.Instance(scene.GetInTree<NavBarView>());
    builder.Instance(scene.GetInTree<MetaTopAreaView>());
    builder.Instance(scene.GetInTree<HomeSettingsButtonView>());
    builder.Instance(scene.GetInTree<MetaEventContainerView>());
    builder.Single<MetaNavigationController>().AsSelf().As<INavigation>();
    builder.Single<MetaTopAreaController>();
}

} // namespace Vorsk::Shared

/*
 * Makes the foreshadow views known to the engine as components, and fills the container with what
 * works behind them. The bar is looked up in the scene, whereas the manager, the ladder's
 * controller and the lessons are registered as singles by type.
 */
#include "world/unlocks/Registration.h"

#include "analytics/events/Meta.h"
#include "engine/base/Container.h"
#include "engine/stage/Object.h"
#include "events/WorldEventManager.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "ui/screen/LazyPrefab.h"
#include "world/unlocks/ForeshadowBarView.h"
#include "world/unlocks/ForeshadowConfig.h"
#include "world/unlocks/ForeshadowLadderController.h"
#include "world/unlocks/ForeshadowLadderView.h"
#include "world/unlocks/ForeshadowManager.h"
#include "world/unlocks/HomeLessons.h"

namespace Vorsk::World
{

void AddUnlocks(Engine::ComponentRegistry& components)
{
    components.Add<ForeshadowBarView>();
    components.Add<ForeshadowContainerView>();
    components.Add<ForeshadowLadderView>();
}

void InstallUnlocks(Engine::ContainerBuilder& builder, const Engine::Object& scene)
{
    // The scene must already contain the bar when this runs, since the lookup happens here.
    builder.Instance(scene.GetInTree<ForeshadowBarView>());
    builder.Single<ForeshadowManager>();
    builder.Single<ForeshadowLadderController>();
    builder.Single<HomeLessons>();
}

} // namespace Vorsk::World

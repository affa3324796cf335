#include "world/missions/Registration.h"

#include "economy/ICurrencyInventory.h"
#include "engine/base/Container.h"
#include "engine/stage/Object.h"
#include "events/CollectionManager.h"
#include "events/missions/WorldMissionView.h"
#include "levels/FeatureUnlockManager.h"
#include "levels/ILevelProgressionManager.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/missions/WorldMissionController.h"
#include "world/plugins/WorldRewardDelivery.h"
#include "world/screens/MetaTopAreaController.h"
#include "world/screens/NavBarView.h"

namespace Vorsk::World
{

void InstallMissions(Engine::ContainerBuilder& builder, const Engine::Object& scene)
{
    builder.Instance(scene.GetInTree<Shared::WorldMissionView>());
    builder.Single<WorldMissionController::Parties>();
    builder.Single<WorldMissionController>();
}

} // namespace Vorsk::World

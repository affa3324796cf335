#include "game/plugins/Registration.h"

#include "analytics/events/WorldEvent.h"
#include "core/KeyValueStore.h"
#include "core/audio/AudioService.h"
#include "economy/ICurrencyInventory.h"
#include "economy/WorldToGameContext.h"
#include "engine/base/Container.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "events/OnlineEventManager.h"
#include "game/SwitcherGameController.h"
#include "game/hud/GameScreenView.h"
#include "game/hud/InGamePlayerAnimation.h"
#include "game/plugins/DuelGamePlugin.h"
#include "game/plugins/InGameSocialBoosterSave.h"
#include "game/plugins/RaceGamePlugin.h"
#include "game/session/GamePluginManager.h"
#include "game/session/LevelResult.h"
#include "game/session/SessionState.h"
#include "game/views/LoadedLevelContainer.h"
#include "levels/ILevelProgressionManager.h"
#include "levels/start/PlayPopupView.h"
#include "people/IUserProfileManager.h"
#include "ui/lookups/LocalizationUtil.h"
#include "ui/lookups/UISpriteLookup.h"

namespace Vorsk::Game
{

void AddLevelPlugins(Engine::ComponentRegistry& components)
{
    components.Add<DuelAvatarBgView>();
    components.Add<DuelGamePlugin>();
    components.Add<DuelGameSwipeView>();
    components.Add<DuelMovesContainerView>();
    components.Add<InGameSocialBoosterSave>();
    components.Add<RaceGamePlugin>();
}

void InstallLevelPlugins(Engine::ContainerBuilder& builder, Engine::Object& scene)
{
    builder.Instance(scene.GetInTree<InGameSocialBoosterSave>()).As<IRaceSave>();
    builder.Single<DuelGamePlugin::Parties>();
}

} // namespace Vorsk::Game

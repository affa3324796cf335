#include "game/plugins/Registration.h"

#include "analytics/events/WorldEvent.h"
#include "core/audio/AudioService.h"
#include "economy/WorldToGameContext.h"
#include "engine/base/Container.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Object.h"
#include "game/SwitcherGameController.h"
#include "game/hud/GameScreenView.h"
#include "game/hud/InGamePlayerAnimation.h"
#include "game/plugins/DuelGamePlugin.h"
#include "game/session/GamePluginManager.h"
#include "game/session/LevelResult.h"
#include "game/session/SessionState.h"
#include "game/views/LoadedLevelContainer.h"
#include "levels/ILevelProgressionManager.h"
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
}

void InstallLevelPlugins(Engine::ContainerBuilder& builder, Engine::Object&)
{
    builder.Single<DuelGamePlugin::Parties>();
}

} // namespace Vorsk::Game

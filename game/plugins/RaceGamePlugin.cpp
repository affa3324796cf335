#include "game/plugins/RaceGamePlugin.h"

#include "engine/base/TaskScope.h"
#include "events/OnlineEventManager.h"
#include "game/session/GamePluginManager.h"
#include "levels/start/PlayPopupView.h"

namespace Vorsk::Game
{

Engine::Task<> RaceGamePlugin::Configure(Shared::Online::PluginConfig pluginConfig)
{
    _plugins->RegisterPlugin(eventId, *this);
    // The level doesn't wait for the server.
    _app->Start(_events->SetupEvent(eventId, pluginConfig.id.value_or("")));
    _playPopup->RegisterBottomAttachment(eventId, *racePopup);
    co_return;
}

void RaceGamePlugin::OnDestroy()
{
    _playPopup->RemoveBottomAttachment(eventId);
}

} // namespace Vorsk::Game

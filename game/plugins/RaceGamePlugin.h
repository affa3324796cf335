#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "events/races/PlayPopupBottomRace.h"
#include "game/session/IGamePlugin.h"
#include "online/EventId.h"

#include <boost/describe/class.hpp>

namespace Engine
{
class TaskScope;
}

namespace Vorsk::Shared
{
class OnlineEventManager;
class PlayPopupView;
} // namespace Vorsk::Shared

namespace Vorsk::Game
{

class GamePluginManager;

// Shows how the race stands below the play popup, when the player is to try a level again.
class RaceGamePlugin : public Engine::Component, public IGamePlugin
{
public:
    Shared::Online::EventId eventId = Shared::Online::EventId::None;
    Engine::Ref<Shared::PlayPopupBottomRace> racePopup;

    Engine::Task<> Configure(Shared::Online::PluginConfig pluginConfig) override;

    void Construct(GamePluginManager& plugins, Shared::PlayPopupView& playPopup,
                   Shared::OnlineEventManager& events, Engine::TaskScope& app)
    {
        _plugins = &plugins;
        _playPopup = &playPopup;
        _events = &events;
        _app = &app;
    }
    void OnDestroy() override;

private:
    GamePluginManager* _plugins = nullptr;
    Shared::PlayPopupView* _playPopup = nullptr;
    Shared::OnlineEventManager* _events = nullptr;
    Engine::TaskScope* _app = nullptr;
};
BOOST_DESCRIBE_STRUCT(RaceGamePlugin, (), (eventId, racePopup))

} // namespace Vorsk::Game

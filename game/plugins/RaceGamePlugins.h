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
    Engine::Ref<Shared::PlayPopupBottomRace> racePopup;

    Engine::Task<> Configure(Shared::Online::PluginConfig pluginConfig) override;
    Engine::Task<> OnGameSessionStart() override { co_return; }
    Engine::Task<> OnGamePostStart() override { co_return; }
    Engine::Task<> OnGamePreWon() override { co_return; }
    Engine::Task<> OnGameQuitToWorld(bool) override { co_return; }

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
    virtual Shared::Online::EventId Id() const = 0;

    GamePluginManager* _plugins = nullptr;
    Shared::PlayPopupView* _playPopup = nullptr;
    Shared::OnlineEventManager* _events = nullptr;
    Engine::TaskScope* _app = nullptr;
};
BOOST_DESCRIBE_STRUCT(RaceGamePlugin, (), (racePopup))

class AgilityRaceGamePlugin final : public RaceGamePlugin
{
    Shared::Online::EventId Id() const override { return Shared::Online::EventId::AgilityRace; }
};
BOOST_DESCRIBE_STRUCT(AgilityRaceGamePlugin, (RaceGamePlugin), ())

class EnduranceRaceGamePlugin final : public RaceGamePlugin
{
    Shared::Online::EventId Id() const override { return Shared::Online::EventId::EnduranceRace; }
};
BOOST_DESCRIBE_STRUCT(EnduranceRaceGamePlugin, (RaceGamePlugin), ())

} // namespace Vorsk::Game

#pragma once

#include "analytics/FastClock.h"
#include "analytics/ScriptedPlayer.h"
#include "analytics/SessionIdProvider.h"
#include "analytics/TrackingService.h"
#include "core/SharedEngineCallbacks.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/base/Worker.h"
#include "engine/net/Network.h"
#include "online/OnlineEnvironment.h"
#include "tests/backend/GameServer.h"
#include "tests/backend/IngestionServer.h"

#include <functional>
#include <optional>
#include <vector>

namespace Vorsk::Tests
{

// A game that reports to a real server.
class TrackedGame
{
public:
    TrackedGame()
    {
        Engine::SetUserDataFolder(Folder / "");
        Environment.DorvikEndpoint = Server.Url();
        Environment.DorvikAuthToken = "token";
        Restart();
    }

    void Restart()
    {
        Tracking.reset();
        _sessions.emplace(_clock, _callbacks);
        Tracking.emplace(Settings, Environment, SignIn, *_sessions, _network, _clock);
    }

    bool PlayUntil(const std::function<bool()>& condition)
    {
        return Tests::PlayUntil([this] { Tracking->Tick(); }, condition);
    }

    // All that the server has got, once it is so many.
    std::vector<Dorvik::Client::RawEvent> PlayUntilArrived(std::size_t count)
    {
        PlayUntil([&] { return Server.Events().size() >= count; });
        std::vector<Dorvik::Client::RawEvent> events;
        for (const std::string& event : Server.Events())
            events.push_back(Engine::FromJson<Dorvik::Client::RawEvent>(event));
        return events;
    }

    Engine::TemporaryFolder Folder;
    IngestionServer Server;
    Shared::AnalyticsSettings Settings;
    Shared::Online::OnlineEnvironment Environment;
    ScriptedSignIn SignIn;

private:
    FastClock _clock;
    Engine::Worker _worker;
    Engine::Network _network{_worker};
    Core::SharedEngineCallbacks _callbacks;
    std::optional<Shared::SessionIdProvider> _sessions;

public:
    std::optional<Shared::TrackingService> Tracking;
};

} // namespace Vorsk::Tests

#pragma once

#include "ResultOf.h"
#include "analytics/events/IEventProducer.h"
#include "analytics/events/ISessionIdProvider.h"
#include "core/DateTimeProvider.h"
#include "core/KeyValueStore.h"
#include "engine/base/Application.h"
#include "engine/base/Clock.h"
#include "engine/base/Container.h"
#include "engine/base/FrameClock.h"
#include "engine/base/Log.h"
#include "engine/base/PlatformSignIn.h"
#include "engine/base/Preferences.h"
#include "engine/base/SecretStore.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/base/Worker.h"
#include "engine/net/Network.h"
#include "online/IRPCHandler.h"
#include "online/OnlineEnvironment.h"
#include "online/VersionUpdateService.h"
#include "tests/backend/GameServer.h"

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Vorsk::Shared::Online
{

// What the rest of the game and the platform tell the online client, and a record of what they hear.
struct FakeSurroundings final : Engine::IApplication,
                                Dorvik::Client::ISessionIdProvider,
                                Dorvik::Client::IEventProducer,
                                IUpdateGamePopup
{
    std::string Version() const override { return ClientVersion; }
    std::string DeviceModel() const override { return "Phone"; }
    std::string DeviceId() const override { return Device; }
    bool OpenLink(const std::string& url) override
    {
        Events.push_back("open " + url);
        return KnowsLinks;
    }
    void Quit() override { Events.push_back("quit"); }

    std::int64_t GetSession() override { return 77; }
    std::int64_t NewSession() override { return 77; }
    void Submit(std::int64_t id, std::int32_t priority, std::string group,
                Dorvik::Client::Fields fields) override;
    Engine::Task<> ShowAsync() override
    {
        Events.push_back("popup");
        co_await UpdatePressed;
    }

    std::string ClientVersion = "1.24.3";
    std::string Device = "Ann's phone";
    bool KnowsLinks = true;
    std::vector<std::string> Events;
    Engine::Completion<> UpdatePressed;
};

struct ReadablePreferences final : Engine::MemoryPreferences
{
    std::string Text() const;
};

// A game that plays online: the client as the application builds it, on a device of its own. Whatever a test
// does with it, no secret may end up in the log or the preferences.
class OnlineGame
{
public:
    explicit OnlineGame(const Tests::GameServer& server, Engine::NetworkSettings network = {});
    explicit OnlineGame(OnlineEnvironment environment, Engine::NetworkSettings network = {});

    ~OnlineGame();

    // Ends the game and starts it again on the same device.
    void Restart();

    template <class T>
    T& Get()
    {
        return _scope->Get<T>();
    }

    IRPCHandler& Rpc() { return Get<IRPCHandler>(); }

    void PlayFrame();
    bool PlayUntil(const std::function<bool()>& condition,
                   std::chrono::milliseconds limit = std::chrono::minutes(1));
    bool PlayUntilConnected();

    template <class T>
    std::optional<T> Finish(Engine::Task<T> task)
    {
        if (!PlayUntil([&] { return task.IsDone(); }))
            return {};
        return ResultOf(std::move(task));
    }

    // How fast the game's time passes, so that nobody waits for its time-outs.
    double Speed = 1;

    Engine::TemporaryFolder Folder;
    OnlineEnvironment Environment;
    FakeSurroundings Surroundings;
    ReadablePreferences Preferences;
    Engine::Worker Worker;
    Engine::FileSecretStore Secrets;
    Engine::PlatformSignIn Platform;
    Engine::ManualClock Clock;
    Engine::FrameClock GameTime;
    std::string LogText;

private:
    void Install(Engine::ContainerBuilder& builder);

    Engine::LogSink _log;
    Engine::Network _network;
    std::chrono::steady_clock::time_point _lastFrame;
    std::unique_ptr<Engine::Scope> _scope;
};

} // namespace Vorsk::Shared::Online

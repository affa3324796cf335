#pragma once

#include "core/storage/RetryTimer.h"
#include "core/storage/Storage.h"
#include "engine/base/Event.h"
#include "engine/base/TaskScope.h"
#include "online/EventRecords.h"

#include <cstdint>
#include <optional>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Shared
{

namespace Online
{
class IConnectionHandler;
class ICurrentUser;
class IRPCHandler;
} // namespace Online

using PluginConfigs = Engine::OrderedMap<Online::PluginId, Online::PluginConfig>;

// Which features the server has switched on for the player. It is asked with the first connection of a run;
// until it answers, the last run's answer holds.
class PluginManager
{
public:
    PluginManager(Engine::FrameClock& clock, Online::IRPCHandler& rpcHandler,
                  IMutableStorage<Online::PluginClientState>& stateStorage,
                  Online::IConnectionHandler& connectionHandler, const Online::ICurrentUser& user);

    // The nurture event is always among them. Who has no answer from any run waits 3 seconds at most for the
    // one that is on its way, and on request for a connection too.
    Engine::Task<PluginConfigs> GetActivePluginConfigs(bool tryWaitForLoadIfNeverLoaded);

    // These tell at once what is known now.
    bool IsPluginActive(Online::PluginId id) const { return GetPluginConfig(id) != nullptr; }
    const Online::PluginConfig* GetPluginConfig(Online::PluginId id) const;

private:
    void Load();
    Engine::Task<> LoadAsync();
    bool HasLoaded() const;

    Engine::FrameClock& _clock;
    Online::IRPCHandler& _rpcHandler;
    IMutableStorage<Online::PluginClientState>& _stateStorage;
    const Online::ICurrentUser& _user;
    std::optional<std::int64_t> _loadedFor; // the player, in this run
    Engine::Connection _connected;
    RetryTimer _retry;
    Engine::TaskScope _loads;
};

} // namespace Vorsk::Shared

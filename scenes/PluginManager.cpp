#include "scenes/PluginManager.h"

#include "engine/base/FrameClock.h"
#include "engine/base/WaitAtMost.h"
#include "online/IRPCHandler.h"

#include <array>
#include <chrono>

namespace Vorsk::Shared
{

using Online::PluginId;

PluginManager::PluginManager(Engine::FrameClock& clock, Online::IRPCHandler& rpcHandler,
                             IMutableStorage<Online::PluginClientState>& stateStorage,
                             Online::IConnectionHandler& connectionHandler, const Online::ICurrentUser& user)
    : _clock(clock)
    , _rpcHandler(rpcHandler)
    , _stateStorage(stateStorage)
    , _user(user)
    , _retry(connectionHandler, clock, [this] { Load(); })
{
    LoadOrReset(_stateStorage);
    _connected = connectionHandler.OnConnected.Connect([this] { Load(); });
}

void PluginManager::Load()
{
    if (!HasLoaded())
        _loads.Start(LoadAsync());
}

bool PluginManager::HasLoaded() const
{
    return _loadedFor == _user.UserId();
}

Engine::Task<> PluginManager::LoadAsync()
{
    Online::PluginIdList known;
    for (const auto& [id, name] : Engine::NamedValues<PluginId>)
        known.ids.push_back(id);
    const std::int64_t player = _user.UserId();
    Online::Result<Online::PluginClientState> answer = co_await _rpcHandler.PluginStateService.Load(known);
    if (answer.HasError())
        _retry.Start();
    else if (answer.Value && player == _user.UserId())
    {
        _stateStorage.Data() = *std::move(answer.Value);
        _stateStorage.Save();
        _loadedFor = player;
    }
}

Engine::Task<PluginConfigs> PluginManager::GetActivePluginConfigs(bool tryWaitForLoadIfNeverLoaded)
{
    const PluginConfigs& known = _stateStorage.Data().state;
    const auto isSettled = [=, this]
    { return HasLoaded() || (_loads.IsEmpty() && !tryWaitForLoadIfNeverLoaded); };
    if (known.empty())
        co_await Engine::WaitAtMost(_clock, std::chrono::seconds(3), isSettled);
    PluginConfigs active = known;
    if (!active.contains(PluginId::NURTURE))
        active[PluginId::NURTURE] = {.id = "default"};
    co_return active;
}

const Online::PluginConfig* PluginManager::GetPluginConfig(PluginId id) const
{
    const PluginConfigs& known = _stateStorage.Data().state;
    const auto found = known.find(id);
    return found == known.end() ? nullptr : &found->second;
}

} // namespace Vorsk::Shared

#include "economy/EconomySettingsManager.h"

#include "online/IRPCHandler.h"

namespace Vorsk::Shared
{

EconomySettingsManager::EconomySettingsManager(Online::IRPCHandler& rpcHandler,
                                               IMutableStorage<LocalEconomySettings>& storage)
    : _rpcHandler(rpcHandler)
    , _storage(storage)
{
    LoadOrReset(_storage);
}

Online::EconomySettings EconomySettingsManager::Settings() const
{
    return _storage.Data().Settings.value_or(Online::EconomySettings{.petMultiplierEnabled = true});
}

Engine::Task<> EconomySettingsManager::Configure(Online::PluginConfig pluginConfig)
{
    if (_storage.Data().ConfigurationId == pluginConfig.id)
        co_return;
    const Online::Result<Online::EconomySettings> settings =
        co_await _rpcHandler.EconomyPluginService.Load({pluginConfig.id});
    if (settings.HasError() || !settings.Value)
        co_return;
    _storage.Data() = {pluginConfig.id, settings.Value};
    _storage.Save();
    FinishedSetup = true;
}

} // namespace Vorsk::Shared

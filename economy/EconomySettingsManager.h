#pragma once

#include "core/storage/Storage.h"
#include "engine/base/Task.h"
#include "online/EventRecords.h"
#include "online/ProgressRecords.h"

#include <boost/describe/class.hpp>

#include <optional>
#include <string>

namespace Vorsk::Shared
{

namespace Online
{
class IRPCHandler;
}

struct LocalEconomySettings
{
    std::optional<std::string> ConfigurationId = {};
    std::optional<Online::EconomySettings> Settings = {};
};
BOOST_DESCRIBE_STRUCT(LocalEconomySettings, (), (ConfigurationId, Settings))

// What the server switches about the economy. Each configuration is asked for once.
class EconomySettingsManager
{
public:
    EconomySettingsManager(Online::IRPCHandler& rpcHandler, IMutableStorage<LocalEconomySettings>& storage);

    // Nothing in the game uses this: to switch the multiplier off on the server changes nothing for players.
    Online::EconomySettings Settings() const;
    Engine::Task<> Configure(Online::PluginConfig pluginConfig);

    bool FinishedSetup = false;

private:
    Online::IRPCHandler& _rpcHandler;
    IMutableStorage<LocalEconomySettings>& _storage;
};

} // namespace Vorsk::Shared

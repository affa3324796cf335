#pragma once

#include "economy/EconomySettingsManager.h"
#include "engine/stage/Component.h"
#include "scenes/IPlugin.h"

namespace Vorsk::Shared
{

// Hands the economy its settings: plugins/Economy.
class EconomyPlugin : public Engine::Component, public IPlugin
{
public:
    void Construct(EconomySettingsManager& settings) { _settings = &settings; }
    Engine::Task<> Configure(Online::PluginConfig pluginConfig) override
    {
        return _settings->Configure(std::move(pluginConfig));
    }

private:
    EconomySettingsManager* _settings = nullptr;
};
BOOST_DESCRIBE_STRUCT(EconomyPlugin, (), ())

} // namespace Vorsk::Shared

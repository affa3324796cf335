#pragma once

#include "engine/base/Task.h"
#include "online/EventRecords.h"

namespace Vorsk::Shared
{

// A feature that the server switches on. It is a component on the root of its template, and ends with the
// scene.
class IPlugin
{
public:
    virtual ~IPlugin() = default;

    // Once, before the next plugin is configured.
    virtual Engine::Task<> Configure(Online::PluginConfig pluginConfig) = 0;
};

} // namespace Vorsk::Shared

/*
 * Offers a single typed method for plugin states; the private base keeps the general Submit out of
 * callers' reach.
 */
#pragma once

#include "analytics/events/EventGroup.h"

namespace Vorsk::Dorvik::Events
{

// Features that the server switches.
class PluginTracking final : EventGroup
{
public:
    explicit PluginTracking(Client::IEventProducer& eventProducer)
        : EventGroup(eventProducer, "PluginTracking")
    {
    }

    void PluginState(std::int64_t pluginId, std::int64_t state, std::int64_t change);
};

} // namespace Vorsk::Dorvik::Events

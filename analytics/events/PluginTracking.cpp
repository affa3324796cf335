/*
 * Sends a plugin's id, state and change as the three whole numbers of event 51.
 */
#include "analytics/events/PluginTracking.h"

namespace Vorsk::Dorvik::Events
{

void PluginTracking::PluginState(std::int64_t pluginId, std::int64_t state, std::int64_t change)
{
    Submit(51, {{"pluginId", pluginId}, {"state", state}, {"change", change}});
}

} // namespace Vorsk::Dorvik::Events

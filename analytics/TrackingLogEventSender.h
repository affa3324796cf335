#pragma once

#include "analytics/IEventDispatcherHandler.h"
#include "engine/base/EntryPoints.h"

#include <string>
#include <vector>

namespace Vorsk::Shared
{

// Shows the game's makers in the log what is reported, every tenth frame. Writing the log costs more than
// reporting, so it is for a build that is to be watched.
// Nothing in the game uses this.
class TrackingLogEventSender final : public Engine::ITickable
{
public:
    explicit TrackingLogEventSender(IEventDispatcherHandler& handler);

    void Tick() override;

private:
    std::vector<std::string> _lines;
    int _tickCounter = 0;
    Engine::Connection _eventJournaled;
};

} // namespace Vorsk::Shared

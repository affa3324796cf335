#pragma once

#include "analytics/client/RawEvent.h"
#include "engine/base/Event.h"

#include <functional>

namespace Vorsk::Shared
{

class IEventDispatcherHandler
{
public:
    virtual ~IEventDispatcherHandler() = default;

    // Tells of every event that the journal has taken for a known player: on the main thread, in a later
    // frame, in the order of the journal.
    virtual Engine::Connection Add(std::function<void(const Dorvik::Client::RawEvent&)> dispatcher) = 0;
};

} // namespace Vorsk::Shared

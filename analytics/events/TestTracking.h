#pragma once

#include "analytics/events/EventGroup.h"

namespace Vorsk::Dorvik::Events
{

// Trying out the way of an event.
class TestTracking final : EventGroup
{
public:
    explicit TestTracking(Client::IEventProducer& eventProducer)
        : EventGroup(eventProducer, "TestTracking")
    {
    }

    void TestEvent(Text message);
};

} // namespace Vorsk::Dorvik::Events

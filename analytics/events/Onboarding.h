#pragma once

#include "analytics/events/EventGroup.h"

namespace Vorsk::Dorvik::Events
{

// The steps of a new player.
class Onboarding final : EventGroup
{
public:
    explicit Onboarding(Client::IEventProducer& eventProducer)
        : EventGroup(eventProducer, "Onboarding")
    {
    }

    void TutorialFunnel(std::int64_t stepId, Text stepName, Text value);
};

} // namespace Vorsk::Dorvik::Events

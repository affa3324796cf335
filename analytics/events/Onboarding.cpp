/*
 * Reports a step of the tutorial as event 13; a missing stepName or value is sent as null.
 */
#include "analytics/events/Onboarding.h"

#include <utility>

namespace Vorsk::Dorvik::Events
{

void Onboarding::TutorialFunnel(std::int64_t stepId, Text stepName, Text value)
{
    Submit(13, {{"stepId", stepId}, {"stepName", std::move(stepName)}, {"value", std::move(value)}});
}

} // namespace Vorsk::Dorvik::Events

/*
 * Gives the game one method for each event about tests, and hides Submit behind a private base.
 */
#pragma once

#include "analytics/events/EventGroup.h"

namespace Vorsk::Dorvik::Events
{

// Tests with groups of players.
class AbTestTracking final : EventGroup
{
public:
    // The producer is kept by reference and must outlive this object.
    explicit AbTestTracking(Client::IEventProducer& eventProducer)
        : EventGroup(eventProducer, "AbTestTracking")
    {
    }

    void AbCaseAssigned(Text abtest, std::int64_t version, std::int64_t casenum);
    void AbTestCase(Text abtest, std::int64_t version, std::int64_t casenum, double weight, Text description);
    void AbTestVersion(Text abtest, std::int64_t version, std::int64_t cases, Text description);
};

} // namespace Vorsk::Dorvik::Events

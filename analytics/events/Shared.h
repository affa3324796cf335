/*
 * Declares the typed calls for funnels and item transactions. Callers choose among the transaction
 * methods by the values they have, since each has its own list of arguments and its own event
 * number.
 */
#pragma once

#include "analytics/events/EventGroup.h"

namespace Vorsk::Dorvik::Events
{

// What belongs to several areas: funnels and everything that a wallet gains or loses.
class Shared final : EventGroup
{
public:
    // The name handed to the base is the group's, the same for all four events.
    explicit Shared(Client::IEventProducer& eventProducer)
        : EventGroup(eventProducer, "Shared")
    {
    }

    void CustomFunnel(Text funnelName, std::int64_t stepId, Text stepName, Text value, std::int64_t amount);
    void ItemTransaction(Text item, Text itemType, Text transactionType, Text levelId, Text placement,
                         std::int64_t amount, std::int64_t duration);
    void ItemTransaction2(Text item, Text itemType, Text transactionType, Text levelId, Text placement,
                          std::int64_t amount, std::int64_t duration, std::int64_t inventoryAfter);
    // Differs from the two above in the type of levelId, which is whole here.
    void ItemTransaction3(Text item, Text itemType, Text transactionType, std::int64_t levelId,
                          std::int64_t progressContext, Text placement, std::int64_t amount,
                          std::int64_t duration, std::int64_t inventoryAfter);
};

} // namespace Vorsk::Dorvik::Events

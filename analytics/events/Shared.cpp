/*
 * Sends funnel steps and item transactions, each call as one event with a fixed number and named
 * values through the base's Submit. The three transaction methods use separate numbers, 16, 38 and
 * 48, and each later one carries more than the one before. Nothing is stored here, so no call
 * depends on an earlier one.
 */
#include "analytics/events/Shared.h"

#include <utility>

namespace Vorsk::Dorvik::Events
{

// The funnel is named by the caller, so many funnels can share event 15 and are told apart by
// funnelName.
void Shared::CustomFunnel(Text funnelName, std::int64_t stepId, Text stepName, Text value,
                          std::int64_t amount)
{
    Submit(15, {{"funnelName", std::move(funnelName)},
                {"stepId", stepId},
                {"stepName", std::move(stepName)},
                {"value", std::move(value)},
                {"amount", amount}});
}

void Shared::ItemTransaction(Text item, Text itemType, Text transactionType, Text levelId, Text placement,
                             std::int64_t amount, std::int64_t duration)
{
    Submit(16, {{"item", std::move(item)},
                {"itemType", std::move(itemType)},
                {"transactionType", std::move(transactionType)},
                {"levelId", std::move(levelId)},
                {"placement", std::move(placement)},
                {"amount", amount},
                {"duration", duration}});
}

// Adds inventoryAfter to the values of ItemTransaction. It is taken as given and not worked out
// from amount, so the caller must read the inventory after the change.
void Shared::ItemTransaction2(Text item, Text itemType, Text transactionType, Text levelId, Text placement,
                              std::int64_t amount, std::int64_t duration, std::int64_t inventoryAfter)
{
    Submit(38, {{"item", std::move(item)},
                {"itemType", std::move(itemType)},
                {"transactionType", std::move(transactionType)},
                {"levelId", std::move(levelId)},
                {"placement", std::move(placement)},
                {"amount", amount},
                {"duration", duration},
                {"inventoryAfter", inventoryAfter}});
}

// Here levelId is a number and no longer a text, and progressContext follows it, ahead of
// placement. A call to ItemTransaction2 therefore can't be switched over by its name alone.
void Shared::ItemTransaction3(Text item, Text itemType, Text transactionType, std::int64_t levelId,
                              std::int64_t progressContext, Text placement, std::int64_t amount,
                              std::int64_t duration, std::int64_t inventoryAfter)
{
    Submit(48, {{"item", std::move(item)},
                {"itemType", std::move(itemType)},
                {"transactionType", std::move(transactionType)},
                {"levelId", levelId},
                {"progressContext", progressContext},
                {"placement", std::move(placement)},
                {"amount", amount},
                {"duration", duration},
                {"inventoryAfter", inventoryAfter}});
}

} // namespace Vorsk::Dorvik::Events

#pragma once

#include "analytics/events/IEventProducer.h"

#include <boost/describe/enum.hpp>

#include <utility>
#include <vector>

namespace Vorsk::Shared
{

// What the outside service knows all apps by. An implementation turns these into its own names.
enum class StandardEvent
{
    TutorialBegin,
    TutorialComplete,
    LevelStart,
    LevelEnd,
    Purchase
};
BOOST_DESCRIBE_ENUM(StandardEvent, TutorialBegin, TutorialComplete, LevelStart, LevelEnd, Purchase)

enum class StandardParameter
{
    LevelName,
    Success,
    Currency,
    Value,
    TransactionId,
    Items
};
BOOST_DESCRIBE_ENUM(StandardParameter, LevelName, Success, Currency, Value, TransactionId, Items)

// The outside service that compares this app with others. For the main thread only.
class IAppAnalyticsSdk
{
public:
    using Parameters = std::vector<std::pair<StandardParameter, Dorvik::Client::FieldValue>>;

    virtual ~IAppAnalyticsSdk() = default;

    virtual void LogEvent(StandardEvent event, const Parameters& parameters) = 0;
};

} // namespace Vorsk::Shared

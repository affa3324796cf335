/*
 * Sends a single text as event 5, under the key message.
 */
#include "analytics/events/TestTracking.h"

#include <utility>

namespace Vorsk::Dorvik::Events
{

void TestTracking::TestEvent(Text message)
{
    Submit(5, {{"message", std::move(message)}});
}

} // namespace Vorsk::Dorvik::Events

/*
 * Brings the server's answers about an event instance into one form: a value that is no real
 * instance is dropped, and a finished one gets an end time, so that callers can go by Value and
 * endedAt.
 */
#include "events/InstanceAnswer.h"

#include "online/SamePlayer.h"

#include <algorithm>
#include <cstdint>
#include <utility>

namespace Vorsk::Shared
{

using namespace Online;
using Instance = WorldEventInstanceEntry;

Engine::Task<Result<Instance>> ForInstance(const ICurrentUser& user, Engine::Task<Result<Instance>> call)
{
    Result<Instance> answer = co_await ForSamePlayer(user, std::move(call));
    if (answer.Value && !IsInstance(*answer.Value))
        answer.Value.reset();
    if (answer.Value && (answer.Value->status == WorldEventStatus::Finished ||
                         answer.Value->status == WorldEventStatus::FinishedLevelUp))
        MarkAsEnded(*answer.Value);
    co_return answer;
}

bool IsInstance(const Instance& answer)
{
    return answer.status < WorldEventStatus::NotFound && !answer.eventInstanceId.value_or("").empty();
}

void MarkAsEnded(Instance& instance)
{
    // Zero stands for not ended, so an endsAt of 0 gives 1 here.
    if (instance.endedAt == 0)
        instance.endedAt = std::max<std::int64_t>(instance.endsAt, 1);
}

} // namespace Vorsk::Shared

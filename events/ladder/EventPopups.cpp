/*
 * Finds the popup of an event or feature in a map and loads it as the wanted view. The four
 * queries differ just in the map and the view type; LoadAsync does the work. Callers must be ready
 * for null.
 */
#include "events/ladder/EventPopups.h"

#include "events/ladder/EventStartView.h"
#include "events/ladder/EventTutorialView.h"
#include "events/ladder/RewardLadderView.h"
#include "events/ladder/TakeoverPopupView.h"

namespace Vorsk::Shared
{

namespace
{

template <class View, class Id>
Engine::Task<View*> LoadAsync(const Core::SerializedDictionary<Id, Engine::Ref<LazyPrefab>>& places, Id id)
{
    const auto found = places.find(id);
    // An id without an entry is an ordinary case, not an error.
    if (found == places.end())
        co_return nullptr;
    // An entry that exists must refer to a prefab.
    co_return co_await found->second->template LoadAsync<View>();
}

} // namespace

Engine::Task<RewardLadderView*> EventPopups::QueryRewardLadderView(Online::EventId id)
{
    return LoadAsync<RewardLadderView>(Ladders, id);
}

Engine::Task<EventStartView*> EventPopups::QueryEventStartView(Online::EventId id)
{
    return LoadAsync<EventStartView>(Starts, id);
}

Engine::Task<EventTutorialView*> EventPopups::QueryTutorialView(FeatureId id)
{
    return LoadAsync<EventTutorialView>(Tutorials, id);
}

Engine::Task<TakeoverPopupView*> EventPopups::QueryPopupTakeoverView(FeatureId id)
{
    return LoadAsync<TakeoverPopupView>(Takeovers, id);
}

} // namespace Vorsk::Shared

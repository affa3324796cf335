#pragma once

#include "core/SerializedDictionary.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "levels/FeatureId.h"
#include "online/EventId.h"
#include "ui/screen/LazyPrefab.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

class EventStartView;
class EventTutorialView;
class RewardLadderView;
class TakeoverPopupView;

// The popups of the live events at home. Each is made when it is first asked for; nothing where there is
// none.
class EventPopups : public Engine::Component
{
public:
    Core::SerializedDictionary<Online::EventId, Engine::Ref<LazyPrefab>> Ladders;
    Core::SerializedDictionary<Online::EventId, Engine::Ref<LazyPrefab>> Starts;
    Core::SerializedDictionary<FeatureId, Engine::Ref<LazyPrefab>> Tutorials;
    Core::SerializedDictionary<FeatureId, Engine::Ref<LazyPrefab>> Takeovers;
    Core::SerializedDictionary<Online::EventId, Engine::Ref<LazyPrefab>> Leaderboards; // of races

    Engine::Task<RewardLadderView*> QueryRewardLadderView(Online::EventId id);
    Engine::Task<EventStartView*> QueryEventStartView(Online::EventId id);
    Engine::Task<EventTutorialView*> QueryTutorialView(FeatureId id);
    Engine::Task<TakeoverPopupView*> QueryPopupTakeoverView(FeatureId id);
};
BOOST_DESCRIBE_STRUCT(EventPopups, (), (Ladders, Starts, Tutorials, Takeovers, Leaderboards))

} // namespace Vorsk::Shared

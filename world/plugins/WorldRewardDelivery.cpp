#include "world/plugins/WorldRewardDelivery.h"

#include "events/CollectionManager.h"
#include "events/ladder/RewardPanelView.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/screens/WorldUIController.h"

#include <utility>

namespace Vorsk::World
{

Engine::Task<bool> WorldRewardDelivery::DeliverRewards(const Engine::Completion<>& skip)
{
    if (skip.IsDone())
        co_return false;
    auto& waiting = _collection.Rewards();
    while (!waiting.empty())
    {
        auto [event, rewards] = std::move(*waiting.begin());
        waiting.erase(waiting.begin());
        if (Shared::EventBarView* bar = _views.QueryEventView(event))
            co_await bar->AwaitUpdateEventBar(); // it still shows what has led to them
        const Shared::DeferredAction open = _toggler.EnableInput(Shared::StateLock::WorldEntry);
        co_await _panel.StartEventHandoutPanel(std::move(rewards), event);
    }
    co_return true;
}

} // namespace Vorsk::World

/*
 * Shows the collected rewards event by event, and erases each entry only after the call that shows
 * its panel has finished. Calls may overlap: _isShowing lets one of them show while another waits
 * frame by frame and then looks at the list anew, which may be empty by then.
 */
#include "world/plugins/WorldRewardDelivery.h"

#include "events/CollectionManager.h"
#include "events/ladder/RewardPanelView.h"
#include "levels/start/PlayPopupView.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/screens/WorldUIController.h"

namespace Vorsk::World
{

Engine::Task<bool> WorldRewardDelivery::DeliverRewards(const Engine::Completion<>& skip)
{
    if (skip.IsDone())
        co_return false;
    auto& waiting = _collection.Rewards();
    while (!waiting.empty())
    {
        if (_isShowing || _playPopup.IsShown())
        {
            co_await _playPopup.Clock().NextFrame();
            continue;
        }
        _isShowing = true;
        const Shared::DeferredAction done([this] { _isShowing = false; });
        // The pair is copied, so that it stays valid should the list change during the waits
        // below.
        const auto [event, rewards] = *waiting.begin();
        if (Shared::EventBarView* bar = _views.QueryEventView(event))
            co_await bar->AwaitUpdateEventBar(); // it still shows what has led to them
        const Shared::DeferredAction open = _toggler.EnableInput(Shared::StateLock::WorldEntry);
        co_await _panel.StartEventHandoutPanel(rewards, event);
        waiting.erase(event);
    }
    co_return true;
}

} // namespace Vorsk::World

#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Task.h"

namespace Vorsk::Shared
{
class CollectionManager;
class PlayPopupView;
class RewardPanelView;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class WorldUIController;

// Hands out what the live events have brought, one event after the other. All of it is in the wallet already.
// Who goes on playing before that sees it at his next visit.
class WorldRewardDelivery
{
public:
    WorldRewardDelivery(Shared::CollectionManager& collection, const WorldUIController& views,
                        Shared::WorldInputToggler& toggler, Shared::RewardPanelView& panel,
                        const Shared::PlayPopupView& playPopup)
        : _collection(collection)
        , _views(views)
        , _toggler(toggler)
        , _panel(panel)
        , _playPopup(playPopup)
    {
    }

    // False, and nothing is shown, when the player has skipped it before. What comes meanwhile is shown too.
    Engine::Task<bool> DeliverRewards(const Engine::Completion<>& skip);

private:
    Shared::CollectionManager& _collection;
    const WorldUIController& _views;
    Shared::WorldInputToggler& _toggler;
    Shared::RewardPanelView& _panel;
    const Shared::PlayPopupView& _playPopup; // which would cover them
    bool _isShowing = false;
};

} // namespace Vorsk::World

/*
 * Hands rewards to the panel or to the flights of the world effects, and adds what each needs
 * around it: a coin label brought up to date afterwards, or input held back meanwhile.
 */
#include "world/effects/WorldRewardShow.h"

#include "economy/ICurrencyInventory.h"
#include "events/ladder/RewardPanelView.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/effects/WorldEffectSequencer.h"
#include "world/screens/MetaTopAreaController.h"

#include <utility>

namespace Vorsk::World
{

Engine::Task<> WorldRewardShow::StartGenericHandoutPanel(std::vector<Shared::Reward> rewards)
{
    co_await _panel.StartGenericHandoutPanel(std::move(rewards));
    _topArea.UpdateCoinLabel(_inventory.Amount(Shared::Consumable::Coin)); // no coins have flown there
}

Engine::Task<> WorldRewardShow::RewardSequence(std::vector<Shared::ConsumableAmount> rewards,
                                               std::vector<Engine::Vec3f> from)
{
    // A named local lives until the flights are over; an unnamed temporary would be destroyed
    // before they start.
    const Shared::DeferredAction lock = _toggler.DisableInput(Shared::StateLock::Reward);
    co_await _effects.RewardSequence(std::move(rewards), std::move(from), 1, true, true);
}

} // namespace Vorsk::World

/*
 * Implements IRewardShow by giving rewards out either in a panel or as flights over the interface.
 * The work is done by the panel and the sequencer passed to the constructor, and this class keeps
 * no state of its own between calls.
 */
#pragma once

#include "economy/shop/IRewardShow.h"

namespace Vorsk::Shared
{
class ICurrencyInventory;
class RewardPanelView;
class WorldInputToggler;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class MetaTopAreaController;
class WorldEffectSequencer;

// What was bought is handed out as what was won.
class WorldRewardShow final : public Shared::IRewardShow
{
public:
    WorldRewardShow(Shared::RewardPanelView& panel, WorldEffectSequencer& effects,
                    Shared::WorldInputToggler& toggler, MetaTopAreaController& topArea,
                    const Shared::ICurrencyInventory& inventory)
        : _panel(panel)
        , _effects(effects)
        , _toggler(toggler)
        , _topArea(topArea)
        , _inventory(inventory)
    {
    }

    Engine::Task<> StartGenericHandoutPanel(std::vector<Shared::Reward> rewards) override;
    Engine::Task<> RewardSequence(std::vector<Shared::ConsumableAmount> rewards,
                                  std::vector<Engine::Vec3f> from) override;

private:
    // These are references, so the objects behind them have to outlive this one and any task of it
    // that is still running.
    Shared::RewardPanelView& _panel;
    WorldEffectSequencer& _effects;
    Shared::WorldInputToggler& _toggler;
    MetaTopAreaController& _topArea;
    const Shared::ICurrencyInventory& _inventory;
};

} // namespace Vorsk::World

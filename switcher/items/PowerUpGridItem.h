#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

#include <functional>

namespace Vorsk::Switcher
{

// What bombs, colour bombs, line blasts and missiles have in common for their views and for the boosters that
// a player brings into a level.
class PowerUpGridItem : public GridItem
{
public:
    PowerUpGridItem(GridItemType type, GridItemConfig config)
        : GridItem(type, config, GridColor::None)
    {
    }

    // A kind without an effect of its own only has its turn.
    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;

    Engine::Event<> KillItem;  // the view has to go now
    Engine::Event<> Highlight; // a colour bomb has made it from a piece and armed it
    // Placed as a booster, with its place in the sequence. A win-streak booster calls back when its arrival
    // is shown.
    Engine::Event<int> PreGameBoosterSpawn;
    Engine::Event<int, std::function<void()>> PreGameBoosterStreakSpawn;

protected:
    // Whether an activation or a hit sets it off now. What a colour bomb has claimed waits for the colour
    // bomb; a queued activation comes before any hit.
    bool CanGoOff(GridItemOp op) const
    {
        return !HasAny(State(), GridItemState::PrebookedByItem | GridItemState::TargetedByColorBomb) &&
               !(op == GridItemOp::Damage && IsStateSet(GridItemState::MarkedForActivation));
    }
};

} // namespace Vorsk::Switcher

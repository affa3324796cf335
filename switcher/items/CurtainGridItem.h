#pragma once

#include "engine/base/Event.h"
#include "engine/base/Vector.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// Hides a part of the board until enough pieces of its colour have been collected. Touching curtains of one
// colour form a group that opens as one; the curtain in the group's middle counts for all.
class CurtainGridItem final : public GridItem
{
public:
    CurtainGridItem(GridColor color, GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;

    void SetCounter(int amountNeeded) { OnCounterSet.Raise(amountNeeded); }
    // A piece flies to the counter, which shows what is needed by the time it arrives.
    void ItemCollected(GridColor color, GridCoordinate from, const int& amountNeeded,
                       IInteractionContext& context);

    static constexpr int Health = 1; // no hit lowers it
    int Index = 0;                   // the number of the group
    bool CounterItem = false;        // counts for the group; the extent and the centre are the group's
    Engine::Vec2f CurtainDimension;
    Engine::Vec2f CenterPosition;

    Engine::Event<> OnKill;
    Engine::Event<int> OnCounterSet;
    Engine::Query<int(GridColor, GridCoordinate)> CurtainCollectHit; // how many milliseconds the piece flies

private:
    Engine::Task<> CountAsync(int milliseconds, const int& amountNeeded, IInteractionContext& context);
};

} // namespace Vorsk::Switcher

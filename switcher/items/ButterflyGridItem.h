#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// Flies in from the pet board, settles over an item and moves with it. The next hit on the cell catches the
// butterfly.
class ButterflyGridItem final : public GridItem
{
public:
    explicit ButterflyGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;

    int Health;
    Engine::Event<> OnHit;                                      // also when it found no place
    Engine::Event<GridCoordinate, GridCoordinate, int> OnSpawn; // from, to, ticks
};

} // namespace Vorsk::Switcher

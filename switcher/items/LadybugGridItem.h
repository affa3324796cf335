#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// Covers an item like a butterfly, but bears two hits.
class LadybugGridItem final : public GridItem
{
public:
    explicit LadybugGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;
    bool WillDieFromMissileHit(int hits) const override { return Health <= hits; }

    int Health;
    Engine::Event<> OnHit; // before the point is taken, and when it found no place
    Engine::Event<> OnRemove;
    Engine::Event<GridCoordinate, GridCoordinate, int> OnSpawn; // from, to, ticks

private:
    void TakeHit(GridCoordinate cell, IInteractionContext& context);
    Engine::Task<> FlyInAsync(GridCoordinate from, int ticks, IInteractionContext& context);
};

} // namespace Vorsk::Switcher

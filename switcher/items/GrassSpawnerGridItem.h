#pragma once

#include "engine/base/Event.h"
#include "switcher/board/MultiGridItem.h"

namespace Vorsk::Switcher
{

class CellGrid;

// A planter over 2 x 2 cells. Broken, it spreads grass over its own cells and those around them.
class GrassSpawnerGridItem final : public MultiGridItem
{
public:
    static constexpr int MaxHealth = 5;

    explicit GrassSpawnerGridItem(GridItemConfig config);

    // How many cells around it could take grass, if it stood at the top of its block.
    int CalculateGrassArea(const CellGrid& grid) const;
    int HealthDiff() const { return MaxHealth - Health; }
    bool WillDieFromMissileHit(int hits) const override { return Health <= hits; }

    int Health;
    Engine::Event<> OnHit;
    Engine::Event<GridCoordinate> OnSpawnGrass; // grass begins to grow in this cell

protected:
    Engine::Task<> MultiInteractAsync(ItemOperation operation, IInteractionContext& context) override;

private:
    void SpreadGrass(IInteractionContext& context);
    Engine::Task<> SpawnGrassAsync(GridCoordinate cell, IInteractionContext& context);
};

} // namespace Vorsk::Switcher

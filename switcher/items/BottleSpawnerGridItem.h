#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

#include <functional>

namespace Vorsk::Switcher
{

// Throws up to three bottles onto pieces at every fourth hit, as long as the level's bottle goal wants more
// of them than lie on the board. When that is covered, all bottle spawners of the board switch off for good.
class BottleSpawnerGridItem final : public GridItem
{
public:
    explicit BottleSpawnerGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;
    bool WillDieFromMissileHit(int) const override { return Disabled; }

    // Throws a bottle onto the piece of a cell that `validCoord` proposes. It is asked again until a bottle
    // has landed, so bottles can also keep to a column.
    Engine::Task<> SpawnAndMoveToCellPosition(std::function<GridCoordinate()> validCoord,
                                              IInteractionContext& context);
    // A spawner that was thrown at a cell throws a bottle there in its place.
    Engine::Task<> SpecialBottleSpawnLogic(GridCoordinate target, IInteractionContext& context);

    // What the bottle goal wants beyond the bottles on the board.
    static int GoalValuesLeft(IInteractionContext& context);
    static void DisableAllBottleSpawners(IInteractionContext& context);

    int Health; // hits until the next volley
    bool Disabled = false;
    Engine::Event<> OnHit;
    Engine::Event<GridCoordinate, GridCoordinate, int> OnSpawnBottle; // from, to, ticks
    Engine::Event<GridCoordinate, GridCoordinate, int>
        OnSpawnBottleSnap; // bounces on from a cell that was taken
    Engine::Event<> OnStateFlip;
    Engine::Event<> OnStateSet; // was off already

private:
    Engine::Task<> ThrowVolleyAsync(IInteractionContext& context);
    Engine::Task<bool> FlyAsync(GridCoordinate from, GridCoordinate target, IInteractionContext& context);
};

} // namespace Vorsk::Switcher

#pragma once

#include "switcher/items/PowerUpGridItem.h"
#include "switcher/items/ThrownItems.h"

namespace Vorsk::Switcher
{

// Blasts the 5 x 5 cells around it; swapped onto another bomb, 7 x 7 after a build-up. What a blast reaches
// below the board's bottom row it hits on the pet board.
class BombGridItem final : public PowerUpGridItem
{
public:
    explicit BombGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;

    // For bombs that a missile carries. They have no cell to leave.
    void SimpleBombActivation(IInteractionContext& context, GridCoordinate center, bool removeFromGrid);
    void SimpleBombActivationPetOnly(IInteractionContext& context, GridCoordinate petCell);

    Engine::Event<bool> BombExplode; // true for the big bomb
    Engine::Event<GridCoordinate> BombExplodePet;
    Engine::Event<bool, GridCoordinate> TileExplosionView;
    Engine::Event<> HideItem;
    Engine::Event<> BigBombAnimation;
    Engine::Event<> BigBombShakeTrigger;
    PetFlight OnPetSpawn;

private:
    Engine::Task<> ExplodeAsync(IInteractionContext& context, GridCoordinate center, bool removeFromGrid);
    Engine::Task<> ExplodeWithOtherBombAsync(IInteractionContext& context, GridCoordinate center);
    void BombTileDamage(IInteractionContext& context, GridCoordinate cell, int groupIndex);

    int _colorBombIndex = -1; // the colour bomb combo that made this bomb
};

} // namespace Vorsk::Switcher

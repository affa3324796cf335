#pragma once

#include "switcher/items/PowerUpGridItem.h"

namespace Vorsk::Switcher
{

// Blasts a small cross where it takes off, flies to the cell where a hit does most for the goals, and turns
// to another one when its target has gone. Merged with a bomb or a line blast it releases that where it
// arrives. On levels with a pet board it flies there instead. A missile that finds nothing to strike makes a
// celebration flight.
class MissileGridItem final : public PowerUpGridItem
{
public:
    explicit MissileGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;

    GridCoordinate TakeOffCoordinate = GridCoordinate::Null; // the middle of the cross
    bool DisableTakeOffBlast = false;                        // hits only its own cell
    int TickWaiting = 0;                                     // takes off so much later

    Engine::Event<GridCoordinate> MissileTargetHit;
    Engine::Event<> PetMissileTargetHit;
    Engine::Event<bool> Celebrate;
    // Ticks, target or null, cell.
    Engine::Event<int, GridItem*, GridCoordinate> MissileMoveTo;
    // ...and the cell where it was heading.
    Engine::Event<int, GridItem*, GridCoordinate, GridCoordinate> MissileRedirectMoveTo;
    Engine::Event<int, ZandorItem*, GridCoordinate> PetMissileMoveTo;
    Engine::Event<GridCoordinate> StartMove;
    Engine::Event<> StartTakeOffAnimationOnly;
    Engine::Event<GridItemType> MissileComboCreated;

private:
    void Launch(IInteractionContext& context, GridCoordinate cell, GridItem* partner, bool toPetBoard);
    void BlastOff(IInteractionContext& context, GridCoordinate cell, GridCoordinate center);
    Engine::Task<> FlyAsync(IInteractionContext& context, GridCoordinate from, bool toPetBoard);
    Engine::Task<> FlyToBoardAsync(IInteractionContext& context, GridCoordinate from);
    Engine::Task<> FlyMergedAsync(IInteractionContext& context, GridCoordinate from, GridItemType carried);
    Engine::Task<> FlyToPetBoardAsync(IInteractionContext& context, GridCoordinate from,
                                      GridItemType carried);
    void StrikePetBoard(IInteractionContext& context, ZandorItem& target, GridItemType carried);
    Engine::Task<> CelebrationFlight(IInteractionContext& context, GridCoordinate from, bool petMode);
};

} // namespace Vorsk::Switcher

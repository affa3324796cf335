#pragma once

#include "switcher/board/GridCoordinate.h"

namespace Vorsk::Switcher
{

class GridItem;
class IInteractionContext;

// Sets off a power-up by itself: tapped, or swapped with what now stands on the other cell.
void ActivatePowerUp(GridItem& item, GridCoordinate coordinate, GridCoordinate swappedCoordinate,
                     IInteractionContext& context);

// Two power-ups swapped onto each other. Both still lie in their own cells.
struct PowerUpPair
{
    GridItem* Target = nullptr; // swapped onto
    GridCoordinate TargetCoordinate;
    GridItem* Dragged = nullptr;
    GridCoordinate DraggedCoordinate;
};
void ActivateCombo(const PowerUpPair& pair, IInteractionContext& context);

} // namespace Vorsk::Switcher

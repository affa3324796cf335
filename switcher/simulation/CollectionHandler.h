#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/LevelData.h"

#include <vector>

namespace Vorsk::Switcher
{

class CellGrid;
class CurtainGridItem;
class IInteractionContext;

// Counts collected pieces into the level's covers: groups of curtains that open when enough pieces of their
// colour have been collected.
class CollectionHandler
{
public:
    CollectionHandler(CellGrid& grid, std::vector<LevelCovers> covers, IInteractionContext& context);

    // Once the views exist: every counting curtain learns its number.
    void PostViewInit();

    void CollectItem(GridItemType type, GridColor color, GridCoordinate coordinate);
    bool CanBeCollected(GridColor color) const;
    // The colour of the first cover that still wants pieces, or None.
    GridColor GetCollectableColor() const;

private:
    struct Cover
    {
        LevelCovers Covers;
        bool IsCompleted = false;
        CurtainGridItem* Counter = nullptr;
    };
    void Open(std::size_t index);

    CellGrid& _grid;
    std::vector<Cover> _covers;
    IInteractionContext& _context;
};

} // namespace Vorsk::Switcher

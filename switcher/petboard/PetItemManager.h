#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/PetItemCache.h"

#include <vector>

namespace Vorsk::Switcher
{

class IPetItemContext;
class PetCell;
class PetGrid;
class PlayerPetItem;

// Knows every item of the pet board and where it stands, and puts items into their cells and takes them out.
class PetItemManager
{
public:
    // Registers and initialises what the level's board holds.
    PetItemManager(PetGrid& grid, IPetItemContext& context);

    // An item that covers several cells brings its parts. One that has a place already is an error.
    void SetItemInGrid(GridCoordinate coordinate, ZandorItem& item);
    // Nothing happens to an item that has no place.
    void RemoveItemFromGrid(ZandorItem& item);
    void RemoveAndMoveToPositionInGrid(GridCoordinate coordinate, ZandorItem& item);

    // A piece left the match-3 board. Whoever collects pieces hears of it, but of the shields of its colour
    // one collects it: the first that the pet still has before it, else the nearest behind.
    void PieceRemoved(CollectedPiece piece, const PlayerPetItem& pet);

    const PetItemCache& ItemCache() const { return _cache; }

    Engine::Event<> ItemRemovedFromGrid;

private:
    void AddClawSpawner();
    std::vector<const PetCell*> TakeOut(const ZandorItem& item);
    void TellRemoval(const std::vector<const PetCell*>& opened);

    PetGrid& _grid;
    IPetItemContext& _context;
    PetItemCache _cache;
};

} // namespace Vorsk::Switcher

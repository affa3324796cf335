/*
 * Keeps the cells of the grid and the item cache in step: placing an item enters it in both, and
 * taking it out clears both. The constructor registers what the board holds and then adds a claw
 * spawner if the level needs one. Removal runs in two steps, first taking the item and its parts
 * out, then telling the items below that were uncovered, so that a move can put the item back in
 * between. The cache also serves to find who gets a collected piece.
 */
#include "switcher/petboard/PetItemManager.h"

#include "switcher/petboard/BasicShieldPetItem.h"
#include "switcher/petboard/ClawSpawnerPetItem.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/MultiZandorItem.h"
#include "switcher/petboard/PetClaw.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/PetItemFactory.h"
#include "switcher/petboard/PetShape.h"
#include "switcher/petboard/PlayerPetItem.h"

#include <limits>
#include <utility>
#include <vector>

namespace Vorsk::Switcher
{

PetItemManager::PetItemManager(PetGrid& grid, IPetItemContext& context)
    : _grid(grid)
    , _context(context)
{
    const auto add = [this](ZandorItem* item, GridCoordinate place)
    {
        if (!item)
            return;
        // While an item initialises, the cache holds just the items that came before it.
        item->Initialise(_context);
        _cache.Add(*item, place);
    };
    // This walk sets the starting order of the cache: column by column, each from row 0 up, and in
    // a cell the path first, then above, then below. Another order would change the course of a
    // level.
    for (int x = 0; x < grid.Width(); ++x)
        for (int y = 0; y < grid.Height(); ++y)
        {
            const PetCell& cell = *grid.Get(x, y);
            for (ZandorItem* item : cell.PathItems)
                add(item, {x, y});
            add(cell.Above, {x, y});
            add(cell.Below, {x, y});
        }
    // Has to come last, as it finds the claws of the level by searching the cache.
    AddClawSpawner();
}

// It stands in no cell.
void PetItemManager::AddClawSpawner()
{
    std::vector<PetClaw*> claws;
    for (ZandorItem* item : _cache.GetItems())
        if (auto* claw = dynamic_cast<PetClaw*>(item))
            claws.push_back(claw);
    const MetaSettings& settings = _context.GetMetaSettings();
    // A claw on the board is reason enough for a spawner, even if neither setting is there.
    if (claws.empty() && !settings.contains(MetaDataSettings::FixedClawSpawner) &&
        !settings.contains(MetaDataSettings::RandomClawSpawner))
        return;
    auto& spawner = _context.GetItemFactory().Make<ClawSpawnerPetItem>();
    spawner.InitialiseClaws(_context, std::move(claws));
    // These coordinates lie outside the grid, so placing and removing code finds no cell for the
    // spawner, while walks over the cache still reach it.
    _cache.Add(spawner, {-1, -1});
}

void PetItemManager::SetItemInGrid(GridCoordinate coordinate, ZandorItem& item)
{
    const auto place = [this](ZandorItem& part, GridCoordinate at)
    {
        _cache.Add(part, at);
        // An item outside the board is still listed in the cache. A large item can thus stand
        // partly over the edge.
        if (PetCell* cell = _grid.Get(at))
            cell->AddItem(part);
    };
    place(item, coordinate);
    const auto* multi = dynamic_cast<const MultiZandorItem*>(&item);
    // Of a wall just the given part is placed. The position of the item itself is not changed
    // here, in contrast to that of its parts below.
    if (!multi || !multi->Shape.IsRigid)
        return;
    for (std::size_t i = 0; i < multi->Children.size(); ++i)
    {
        // The first part of a rigid shape is the parent, so child i belongs to part i + 1. This
        // relies on the children having been added in the order of the parts. For a two by two
        // block set at (3, 0), child 0 goes to (4, 0), child 1 to (3, 0) on top of the parent, and
        // child 2 to (4, 0).
        const GridCoordinate cell = coordinate + multi->Shape.Parts[i + 1].Cell;
        multi->Children[i]->PlaceAt(cell);
        place(*multi->Children[i], cell);
    }
}

void PetItemManager::RemoveItemFromGrid(ZandorItem& item)
{
    // Without this check, an item that has no place would still raise the removal event.
    if (_cache.Contains(item))
        TellRemoval(TakeOut(item));
}

// A large item that moves by one column still covers a cell that it stood on.
void PetItemManager::RemoveAndMoveToPositionInGrid(GridCoordinate coordinate, ZandorItem& item)
{
    const std::vector<const PetCell*> opened = TakeOut(item);
    SetItemInGrid(coordinate, item);
    // Told late so that covered cells drop out: a block two wide that moves from column 3 to 2
    // opens columns 3 and 4, but covers 3 again, so just the item below in 4 hears of it.
    TellRemoval(opened);
}

// Answers the cells whose path is now empty over an item below.
std::vector<const PetCell*> PetItemManager::TakeOut(const ZandorItem& item)
{
    std::vector<const PetCell*> opened;
    const auto remove = [&](const ZandorItem& part)
    {
        // The place comes from the cache and not from the item's own position, which need not
        // agree with it.
        const GridCoordinate* place = _cache.Find(part);
        if (!place)
            return;
        PetCell* cell = _grid.Get(*place);
        if (cell && cell->RemoveItem(part, _context))
            opened.push_back(cell);
        _cache.Remove(part);
    };
    remove(item);
    if (const auto* multi = dynamic_cast<const MultiZandorItem*>(&item))
        for (const MultiZandorItem* child : multi->Children)
            remove(*child);
    return opened;
}

void PetItemManager::TellRemoval(const std::vector<const PetCell*>& opened)
{
    // The path is looked at again, since it may have been filled after the cell was noted.
    for (const PetCell* cell : opened)
        if (cell->Below && !cell->PathItems[0])
            cell->Below->ItemsAboveWasRemoved(_context);
    ItemRemovedFromGrid.Raise();
}

void PetItemManager::PieceRemoved(CollectedPiece piece, const PlayerPetItem& pet)
{
    ZandorItem* collector = nullptr;
    float best = std::numeric_limits<float>::max();
    for (ZandorItem* item : _cache.GetItems())
    {
        if (item->HasItemAttribute(PetItemType::PieceCollect) && item->Type != PetItemType::BasicShield)
            _context.Send(*item, {.Op = PetItemOp::PieceCollected, .Data = piece});
        // Shields are not served at once but compared, and those of another colour or without
        // health are left out.
        if (item->Type != PetItemType::BasicShield || item->Color != piece.Color ||
            static_cast<const BasicShieldPetItem&>(*item).LogicHealth <= 0)
            continue;
        const float ahead = (item->Position.x - pet.Position.x) * static_cast<float>(pet.GetDirection().X);
        // What lies behind ranks after what lies ahead. With the pet at x 2 facing right, a shield
        // at 4 ranks 2, while one at 1 is at -1 and ranks 9 + 1 = 10. Two cells ahead on the board
        // differ by 8 at most, so the groups do not mix.
        const float rank = ahead >= 0 ? ahead : PetGrid::MaxWidth - ahead;
        // On equal ranks the shield that comes first in the cache wins.
        if (rank < best)
        {
            best = rank;
            collector = item;
        }
    }
    if (collector)
        _context.Send(*collector, {.Op = PetItemOp::PieceCollected, .Data = piece});
}

} // namespace Vorsk::Switcher

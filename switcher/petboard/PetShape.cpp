/*
 * Describes the items that cover several cells and joins their parts into one parent with
 * children. The linking walks the path slots, picks out the parts that head a group and hands each
 * of them the other parts of the same type. Blocks are recognised by being complete, walls by
 * having nothing of their kind above them.
 */
#include "switcher/petboard/PetShape.h"

#include "switcher/petboard/MultiZandorItem.h"
#include "switcher/petboard/PetGrid.h"

#include <algorithm>

namespace Vorsk::Switcher
{

namespace
{

// A rigid shape has to list the parent's own place first, because PetItemManager skips that entry
// when it places the children.
constexpr PetSlot twoByTwoParts[] = {{{0, 0}, 0}, {{1, 0}, 0}, {{0, 0}, 1}, {{1, 0}, 1}};
constexpr PetSlot oneByTwoParts[] = {{{0, 0}, 0}, {{1, 0}, 0}};
// The parent is the top at offset 0, and the others reach down to three rows below it, which fills
// the full height of 4.
constexpr PetSlot wallParts[] = {{{0, -3}, 0}, {{0, -2}, 0}, {{0, -1}, 0}, {{0, 0}, 0}};

constexpr PetShape twoByTwo{twoByTwoParts};
constexpr PetShape oneByTwo{oneByTwoParts};
constexpr PetShape wall{wallParts, false};

MultiZandorItem* GetPart(const PetGrid& grid, PetSlot place, PetItemType type)
{
    const PetCell* cell = grid.Get(place.Cell);
    // Outside the board, above the highest slot or in an empty slot there is no part. Negative
    // slots are not checked: places are subtracted for walls alone, whose parts all have slot 0.
    ZandorItem* item = cell && place.Slot < PetCell::MaxItems ? cell->PathItems[place.Slot] : nullptr;
    return item && item->Type == type ? static_cast<MultiZandorItem*>(item) : nullptr;
}

// A block is headed by the part from which all others are found, a wall by its top.
bool IsParent(const PetGrid& grid, PetSlot place, const MultiZandorItem& item)
{
    if (item.Shape.IsRigid)
        return std::ranges::all_of(item.Shape.Parts,
                                   [&](PetSlot part) { return GetPart(grid, place + part, item.Type); });
    // The offsets point down, so subtracting them looks up: from (2, 1) the cells (2, 2), (2, 3)
    // and (2, 4) are searched. The part's own place is left out, as it would find itself there.
    return std::ranges::none_of(item.Shape.Parts, [&](PetSlot part)
                                { return part != PetSlot() && GetPart(grid, place - part, item.Type); });
}

} // namespace

const PetShape* GetShape(PetItemType type)
{
    switch (type)
    {
    case PetItemType::BigWoodenBox:
    case PetItemType::BigMushroom:
        return &twoByTwo;
    case PetItemType::Larva:
        return &oneByTwo;
    case PetItemType::RetractableObstacle:
        return &wall;
    default:
        return nullptr;
    }
}

void LinkMultiCellItems(PetGrid& grid)
{
    // Going from left to right matters for equal blocks side by side: with flat ones from x 3 to
    // 6, the part at 3 claims 4, which is then skipped as a child, and 5 heads the next.
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
            for (int slot = 0; slot < PetCell::MaxItems; ++slot)
            {
                auto* item = dynamic_cast<MultiZandorItem*>(grid.Get(x, y)->PathItems[slot]);
                const PetSlot place{{x, y}, slot};
                if (!item || item->IsChild() || !IsParent(grid, place, *item))
                    continue;
                // Missing parts of a wall are passed over. Children are added in the order of the
                // shape, on which later placing depends.
                for (const PetSlot part : item->Shape.Parts)
                    if (MultiZandorItem* child = GetPart(grid, place + part, item->Type);
                        child && child != item)
                        item->AddChild(*child);
            }
}

} // namespace Vorsk::Switcher

/*
 * Keeps the layers of one cell and passes hits and meetings on to the items in them. AddItem sorts
 * an item into a layer by its attributes; RemoveItem closes the gap in the stack and lays a trap
 * open once it reaches the ground. The path must stay without gaps, because the next free place
 * and the item underneath are found by index. DamageItems and NotifyCell change no layer
 * themselves but act through InteractAsync of the items.
 */
#include "switcher/petboard/PetCell.h"

#include "switcher/board/GridItem.h"
#include "switcher/items/IPetInteractionContext.h"
#include "switcher/petboard/IPetItemContext.h"
#include "switcher/petboard/MultiZandorItem.h"
#include "switcher/petboard/PlayerPetItem.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

// The pet walks into these and is caught.
bool CatchesPet(PetItemType type)
{
    return type == PetItemType::SnakeBasket || type == PetItemType::SmokeBarrel ||
           type == PetItemType::Snowball;
}

bool IsWallBelowTop(const ZandorItem& item)
{
    // The type test must come first, as it is what justifies the cast.
    return item.Type == PetItemType::RetractableObstacle &&
           static_cast<const MultiZandorItem&>(item).IsChild();
}

// The operation and the callback are taken by value, so the coroutine keeps its own copies if it
// outlives the call that started it. The callback runs only when the item reports that it took the
// hit.
Engine::Task<> DamageAsync(ZandorItem& item, PetOperation hit, std::function<void()> onDamage,
                           IPetItemContext& context)
{
    if (co_await item.InteractAsync(hit, context) && onDamage)
        onDamage();
}

} // namespace

void PetCell::AddItem(ZandorItem& item)
{
    if (item.HasItemAttribute(PetItemType::Above))
        Above = &item;
    else if (item.HasItemAttribute(PetItemType::Below))
        Below = &item;
    else if (item.HasItemAttribute(PetItemType::Pet))
        Pet = static_cast<PlayerPetItem*>(&item);
    else
        AddPathItem(item);
}

int PetCell::AddPathItem(ZandorItem& item)
{
    // On an empty path a trap goes straight to the ground and gets no place in the stack.
    if (!PathItems[0] && item.HasItemAttribute(PetItemType::Hazard))
        Below = &item;
    else if (!IsPathFull())
    {
        // With two items the top index is 1 and the new one gets 2; an empty path gives -1 + 1 =
        // 0.
        const int place = GetStackIndex() + 1;
        PathItems[place] = &item;
        return place;
    }
    return -1;
}

bool PetCell::RemoveItem(const ZandorItem& item, IPetItemContext& context)
{
    if (Above == &item)
        Above = nullptr;
    else if (Below == &item)
        Below = nullptr;
    else if (Pet == &item)
        Pet = nullptr;
    else if (const auto place = std::ranges::find(PathItems, &item); place != PathItems.end())
    {
        const auto takeOut = [this](auto from)
        {
            // The shift leaves a stale copy at the end: A, B, C, D without A becomes B, C, D, D,
            // so the last place must be cleared.
            std::shift_left(from, PathItems.end(), 1);
            PathItems.back() = nullptr;
        };
        takeOut(place);
        // A reference to the first slot, not a copy of the pointer: after a trap is taken out it
        // already names the item that followed.
        ZandorItem* const& lowest = PathItems.front();
        // A trap that has come down to the ground lies open.
        if (lowest && lowest->HasItemAttribute(PetItemType::Hazard))
        {
            Below = lowest;
            takeOut(PathItems.begin());
        }
        if (lowest)
            lowest->OnShuffleDown(context);
        // With a barrel under a trap, removing the barrel moves the trap to Below and empties the
        // path, so the answer is true.
        return !lowest && Below;
    }
    return false;
}

ZandorItem* PetCell::GetTopPathItem() const
{
    const int top = GetStackIndex();
    return top < 0 ? nullptr : PathItems[top];
}

ZandorItem* PetCell::GetLowestTarget() const
{
    const auto found =
        std::ranges::find_if(PathItems, [](const ZandorItem* item) { return item && item->CanBeHit(); });
    return found == PathItems.end() ? nullptr : *found;
}

int PetCell::GetStackIndex() const
{
    int top = MaxItems - 1;
    while (top >= 0 && !PathItems[top])
        --top;
    return top;
}

void PetCell::RemoveFromPathItemStack()
{
    // Clearing the top slot alone leaves no gap, so nothing has to shift.
    if (const int top = GetStackIndex(); top >= 0)
        PathItems[top] = nullptr;
}

int PetCell::GetIndexFromItem(const ZandorItem& item) const
{
    const auto place = std::ranges::find(PathItems, &item);
    return place == PathItems.end() ? -1 : static_cast<int>(place - PathItems.begin());
}

ZandorItem* PetCell::GetItemBeforeItem(const ZandorItem& item) const
{
    const int place = GetIndexFromItem(item);
    // Covers both an item that is not on the path (-1) and the lowest one (0), which stands on no
    // other.
    return place < 1 ? nullptr : PathItems[place - 1];
}

bool PetCell::DoesPathItemsBlockMovement() const
{
    // Items that catch the pet are left out even if they block, since the pet has to walk into
    // them to be caught.
    return std::ranges::any_of(PathItems, [](const ZandorItem* item)
                               { return item && !CatchesPet(item->Type) && item->BlocksMovement(); });
}

bool PetCell::DoesAboveItemsBlockMovement() const
{
    return Above && Above->BlocksMovement();
}

void PetCell::DamageItems(GridCoordinate coordinate, const PetHit& hit, const GridItem& source,
                          const std::function<void()>& onDamage, IPetItemContext& context) const
{
    const PetOperation operation{PetItemOp::Damage, coordinate, nullptr, coordinate, hit.Damage};
    const auto damage = [&](ZandorItem& item)
    { context.Start(DamageAsync(item, operation, onDamage, context)); };

    // A hit on the pet does not count as hasHit, so the layers below are still tried.
    if (Pet && Pet->CanBeHit())
        damage(*Pet);

    // A shield covers the path below it.
    if (!Above || Above->Type != PetItemType::BasicShield)
    {
        // Without AffectAll the hit stops at the first layer that takes it: path, then Above, then
        // Below. With AffectAll it goes through them all, except a path under a shield.
        bool hasHit = false;
        const auto items = PathItems; // a destroyed item leaves the stack at once
        for (ZandorItem* item : items)
        {
            // An earlier hit in this loop may have removed an item that the copied stack still
            // lists.
            if (!item || item->IsStateSet(PetItemState::Removed))
                continue;
            // The rays of a colour bomb strike a wall once, at its top.
            if (source.Type != GridItemType::Colorbomb || !IsWallBelowTop(*item))
            {
                damage(*item);
                hasHit = true;
            }
            // Ends after the lowest item present, even when that was a wall part that was passed
            // over. An empty path never gets here, so the hit goes on to the other layers.
            if (hit.BottomOnly)
                return;
        }
        if (hasHit && !hit.AffectAll)
            return;
    }
    if (Above)
    {
        damage(*Above);
        if (!hit.AffectAll)
            return;
    }
    if (Below)
        damage(*Below);
}

Engine::Task<bool> PetCell::NotifyCell(ZandorItem& pet, GridCoordinate coordinate, bool allowBelowNotify,
                                       IPetItemContext& context) const
{
    ZandorItem* met = nullptr;
    // Only one of the two is met: what hangs above hides what lies below.
    if (allowBelowNotify)
        met = Above ? Above : Below;
    if (!met)
    {
        met = PathItems[0];
        // On a mushroom that is down the pet meets the barrel that stands there.
        if (met && met->IsHidden())
        {
            // The barrel is looked for at index 2 over a big mushroom and at index 1 over a small
            // one. If there is none, the hidden item itself is still told of the pet.
            ZandorItem* onTop = met->Type == PetItemType::BigMushroom ? PathItems[2]
                                : met->Type == PetItemType::Mushroom  ? PathItems[1]
                                                                      : nullptr;
            if (onTop && onTop->Type == PetItemType::SmokeBarrel)
                met = onTop;
        }
    }
    if (!met)
        co_return false;
    co_return co_await met->InteractAsync({PetItemOp::PetInteract, coordinate, &pet, coordinate, {}},
                                          context);
}

} // namespace Vorsk::Switcher

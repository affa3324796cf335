#pragma once

#include "engine/base/Task.h"
#include "switcher/board/Flags.h"
#include "switcher/board/GridCoordinate.h"

#include <array>
#include <cstdint>
#include <functional>

namespace Vorsk::Switcher
{

class GridItem;
class IPetItemContext;
class PlayerPetItem;
class ZandorItem;
struct PetHit;

enum class PetCellState : std::int32_t
{
    None = 0,
    ToBeOccupied = 1 // something is about to come down here; a fleeing pet stays away
};
template <>
inline constexpr bool IsFlags<PetCellState> = true;

// One cell of the pet board with its layers: what lies under the path, the stack on it, what hangs over it,
// and the player's pet.
class PetCell
{
public:
    static constexpr int MaxItems = 4;

    ZandorItem* Below = nullptr;
    std::array<ZandorItem*, MaxItems> PathItems{}; // the lowest first, without gaps
    ZandorItem* Above = nullptr;
    PlayerPetItem* Pet = nullptr;
    PetCellState State = PetCellState::None;

    void SetState(PetCellState state) { State |= state; }
    void ClearState(PetCellState state) { State &= ~state; }
    bool IsStateSet(PetCellState state) const { return HasAll(State, state); }

    // Into the item's own layer.
    void AddItem(ZandorItem& item);
    // On top of the stack: answers the place there. A trap waits on it until it comes down to the ground. -1
    // when the trap has done so at once, and for a full path, which takes nothing more.
    int AddPathItem(ZandorItem& item);
    // What stood on the item moves down. Answers whether the path is now empty over an item below.
    bool RemoveItem(const ZandorItem& item, IPetItemContext& context);

    bool IsPathFull() const { return PathItems.back() != nullptr; }
    ZandorItem* GetTopPathItem() const;
    // The lowest on the path that can be hit, or null: pieces from below reach it first.
    ZandorItem* GetLowestTarget() const;
    // The place of that item, or -1.
    int GetStackIndex() const;
    // Takes it away, and tells nobody.
    void RemoveFromPathItemStack();
    // -1 when it is not on the path.
    int GetIndexFromItem(const ZandorItem& item) const;
    // What an item on the path stands on, or null.
    ZandorItem* GetItemBeforeItem(const ZandorItem& item) const;

    // Whether something on the path keeps the pet from entering or leaving; what would catch it does not.
    bool DoesPathItemsBlockMovement() const;
    bool DoesAboveItemsBlockMovement() const;

    // A power-up reaches the cell. `onDamage` is called for every item that it hits.
    void DamageItems(GridCoordinate coordinate, const PetHit& hit, const GridItem& source,
                     const std::function<void()>& onDamage, IPetItemContext& context) const;

    // The player's pet meets what is here, and hears whether it was caught: by what hangs over the cell or
    // lies under it, if allowed, else by the lowest item on the path.
    Engine::Task<bool> NotifyCell(ZandorItem& pet, GridCoordinate coordinate, bool allowBelowNotify,
                                  IPetItemContext& context) const;
};

} // namespace Vorsk::Switcher

#pragma once

#include "engine/base/Task.h"
#include "engine/base/Vector.h"
#include "switcher/board/Flags.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/PetItemType.h"
#include "switcher/petboard/PetOperation.h"

#include <cstdint>

namespace Vorsk::Switcher
{

class IPetItemContext;

enum class PetItemState : std::int32_t
{
    None = 0,
    Removed = 1,            // destroyed, about to leave the board
    MarkedForActivation = 2 // has yet to act in this turn; until then the level is not lost
};
template <>
inline constexpr bool IsFlags<PetItemState> = true;

// Everything that stands on the pet board, hangs over it, lies under it or flies into it. Items live in the
// level's PetItemFactory until the level ends, so plain pointers to them stay valid after they have left the
// board.
class ZandorItem
{
public:
    ZandorItem(PetItemType type, PetItemConfig config, GridColor color);
    virtual ~ZandorItem() = default;
    ZandorItem(const ZandorItem&) = delete;
    ZandorItem& operator=(const ZandorItem&) = delete;

    // The item's reaction, which may span many ticks. It answers whether the operation took effect: the hit
    // landed, the pet was caught. An item under the path answers a hit within the call, since projectiles
    // wait for it.
    virtual Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context);

    // --- What others may ask

    virtual bool BlocksMovement() const { return HasItemAttribute(PetItemType::BlocksMovement); }
    virtual bool CanBeHit() const { return true; }
    virtual bool TakesProjectileDamage() const { return true; }
    // Whether its view follows its position in every frame.
    virtual bool ShouldUpdatePetView() const { return false; }
    // Whether so much damage destroys the item, so that no other missile needs to fly there. Every item that
    // a missile can destroy answers from its health.
    virtual bool WillDieFromMissileHit(int damage) const;
    // Closed or pulled back into the ground: the pet takes no notice of it, and missiles look elsewhere.
    virtual bool IsHidden() const { return false; }

    // --- What it is told

    // When the board has been built.
    virtual void Initialise(IPetItemContext& context);
    // When the level has started.
    virtual Engine::Task<> PostStartInvoke(IPetItemContext& context);
    // It is now the lowest item on the path of its cell.
    virtual void OnShuffleDown(IPetItemContext& context);
    // The path over it is now empty.
    virtual void ItemsAboveWasRemoved(IPetItemContext& context);
    // For input listeners: right after each move of the player, and when all that the move sent to the pet
    // board has arrived.
    virtual void PrePlayerInputInvocation() {}
    virtual Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context);

    const PetItemType Type;
    const PetItemConfig Config;
    GridColor Color;

    // In cells; a resting item stands exactly on its cell's coordinate. Views draw between the two.
    Engine::Vec2f Position;
    Engine::Vec2f PreviousPosition;
    PetItemState State = PetItemState::None;

    // Stands on this cell, and has stood there.
    void PlaceAt(GridCoordinate coordinate) { Position = PreviousPosition = coordinate.ToVector2(); }
    GridCoordinate GetCoordinate() const { return ToGridCoord(Position); }

    bool HasItemAttribute(PetItemType attribute) const { return Switcher::HasItemAttribute(Type, attribute); }
    void SetState(PetItemState state) { State |= state; }
    void ClearState(PetItemState state) { State &= ~state; }
    bool IsStateSet(PetItemState state) const { return HasAll(State, state); }

protected:
    // Destroyed.
    void LeaveBoard(IPetItemContext& context);
    // Takes the item's turn and finishes it.
    Engine::Task<> ActivateAsync(IPetItemContext& context);
    // It is no longer MarkedForActivation.
    void FinishTurn(IPetItemContext& context);
    // Catches the pet, and lets it go again. A mushroom may catch something else that stands on it.
    Engine::Task<bool> Hold(ZandorItem& caught, StuckTriggerType how, GridCoordinate from, GridCoordinate at,
                            IPetItemContext& context);
    void LetGo(ZandorItem& caught, StuckTriggerType how, IPetItemContext& context);
};

// A projectile counts for nothing on an item of another colour. Missiles and other power-ups have no colour.
bool IsOtherColor(const PetOperation& hit, const ZandorItem& target);

} // namespace Vorsk::Switcher

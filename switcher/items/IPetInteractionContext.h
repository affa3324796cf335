#pragma once

#include "engine/base/Vector.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/GridItemType.h"

#include <functional>

namespace Vorsk::Switcher
{

class GridItem;
class ZandorItem;

struct PetHit
{
    int Damage = 0;
    bool AffectAll = false;  // every item of the cell, not just the first
    bool BottomOnly = false; // only the lowest item on the path
};

// What a ray finds in a cell of the pet board.
struct PetCellContent
{
    bool HasGroundItem = false; // on the path or under it
    bool HasAboveItem = false;
    bool HasShield = false; // is what hangs above
};

// The pet board as match-3 items see it, in cells of the pet board.
class IPetInteractionContext
{
public:
    virtual ~IPetInteractionContext() = default;

    virtual int GetWidth() const = 0;
    virtual int GetHeight() const = 0;
    bool IsInsideGrid(GridCoordinate cell) const
    {
        return cell.X >= 0 && cell.X < GetWidth() && cell.Y >= 0 && cell.Y < GetHeight();
    }

    // What a power-up deals to a cell.
    virtual int GetBoosterDamage() const = 0;
    // Nothing happens outside the board. `onDamage` is called when the hit has taken effect.
    virtual void DealDamageToCell(GridCoordinate cell, PetHit hit, GridItem& source,
                                  std::function<void()> onDamage = {}) = 0;
    virtual PetCellContent GetCellContent(GridCoordinate cell) const = 0;
    // The shield that guards a column, or null.
    virtual ZandorItem* ShieldInColumn(GridCoordinate cell) const = 0;

    // The pet's turn waits for a power-up from the first call to the second.
    virtual void RegisterIntent(GridItem& powerUp) = 0;
    virtual void RemoveIntentItem(GridItem& powerUp) = 0;

    // What a missile should strike, or null; a missile that carries another power-up names it. The missile's
    // damage is booked for the item until ClearBookkeeping, so that no more missiles fly there than it takes.
    virtual ZandorItem* GetMissileTarget(GridItemType carried = GridItemType::None) = 0;
    virtual void ClearBookkeeping(ZandorItem& target) = 0;
    virtual void DamageMissileTarget(ZandorItem& target) = 0;
    // Whether the item still stands and can be struck.
    virtual bool CanMissileHit(const ZandorItem& target) const = 0;
    virtual bool IsShield(const ZandorItem& item) const = 0;
    virtual Engine::Vec2f GetPosition(const ZandorItem& item) const = 0;

    // The key has reached the floor of the match-3 board.
    virtual void OpenLock(ZandorItem& lock) = 0;
    // A mole that was knocked out returns to the weakest free hole, if there is one.
    virtual void ReturnMole(int health) = 0;
};

} // namespace Vorsk::Switcher

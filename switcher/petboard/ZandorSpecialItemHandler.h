#pragma once

#include "engine/base/Event.h"
#include "switcher/items/IPetInteractionContext.h"

#include <unordered_map>
#include <vector>

namespace Vorsk::Switcher
{

class IPetItemContext;
class PetCell;
class PlayerPetManager;

// Through this the power-ups of the match-3 board reach the pet board. It chooses what missiles fly to, so
// that they clear the pet's way, and remembers the damage that is under way.
class ZandorSpecialItemHandler final : public IPetInteractionContext
{
public:
    ZandorSpecialItemHandler(IPetItemContext& context, PlayerPetManager& pet);

    // The power-ups that are on their way.
    const std::vector<const GridItem*>& Powerups() const { return _powerUps; }
    Engine::Event<GridItem&> OnPowerupCreated;

    int GetWidth() const override;
    int GetHeight() const override;
    int GetBoosterDamage() const override;
    void DealDamageToCell(GridCoordinate cell, PetHit hit, GridItem& source,
                          std::function<void()> onDamage) override;
    PetCellContent GetCellContent(GridCoordinate cell) const override;
    ZandorItem* ShieldInColumn(GridCoordinate cell) const override;
    void RegisterIntent(GridItem& powerUp) override;
    void RemoveIntentItem(GridItem& powerUp) override;
    ZandorItem* GetMissileTarget(GridItemType carried) override;
    void ClearBookkeeping(ZandorItem& target) override;
    void DamageMissileTarget(ZandorItem& target) override;
    bool CanMissileHit(const ZandorItem& target) const override;
    bool IsShield(const ZandorItem& item) const override;
    Engine::Vec2f GetPosition(const ZandorItem& item) const override;
    void OpenLock(ZandorItem& lock) override;
    void ReturnMole(int health) override;

private:
    // The first thing in the pet's way.
    ZandorItem* GetBlockingItem();
    // Where a power-up of a missile does the most: with a vertical line blast in one cell of the pet's row,
    // with a bomb also two cells to either side.
    ZandorItem* GetHighestVerticalTarget();
    ZandorItem* GetHighestBombTarget();
    ZandorItem* GetBackupTarget() const;

    bool IsOverbooked(const ZandorItem& item) const;
    bool CanHitPet(const PetCell& cell) const;
    ZandorItem* FindPathTarget(const PetCell& cell, bool allowHidden) const;
    ZandorItem& Book(ZandorItem& item);
    int FetchMaxTargetsHitOnCell(int x, int y) const;
    int FirstColumn() const;

    IPetItemContext& _context;
    PlayerPetManager& _pet;
    std::vector<const GridItem*> _powerUps;
    std::unordered_map<const ZandorItem*, int> _bookedDamage;
};

} // namespace Vorsk::Switcher

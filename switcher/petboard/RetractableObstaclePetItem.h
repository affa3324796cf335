#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/MultiZandorItem.h"

namespace Vorsk::Switcher
{

class PetCell;

// A wall of up to four segments that hangs down into the pet's way. Hits shorten it from below, and it grows
// again after quiet turns. The top segment is the parent.
class RetractableObstaclePetItem final : public MultiZandorItem
{
public:
    RetractableObstaclePetItem(PetItemConfig config, GridColor color);

    static constexpr int SegmentHealth = 5;

    int MaxHealth() const { return static_cast<const RetractableObstaclePetItem&>(Root())._maxHealth; }
    int Health() const { return static_cast<const RetractableObstaclePetItem&>(Root())._health; }

    Engine::Event<> OnKill;
    Engine::Event<int, int> OnHit; // with the damage, and what is left of the lowest segment
    Engine::Event<> OnExpand;
    Engine::Event<int, ZandorItem&> OnShrink; // with the lower segments that its health still carries

    void Initialise(IPetItemContext& context) override;
    bool WillDieFromMissileHit(int damage) const override { return Health() <= damage; }
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

protected:
    Engine::Task<bool> MultiInteractAsync(PetOperation operation, IPetItemContext& context) override;

private:
    void TakeHit(int damage, IPetItemContext& context);
    void Shrink(int segments, IPetItemContext& context);
    Engine::Task<bool> TakeTurnAsync(IPetItemContext& context);
    void Expand(IPetItemContext& context);
    GridCoordinate GetCellBelowTip() const;
    void Reserve(PetCell* cell);

    int _maxHealth;
    int _health;
    int _idleCount = 0; // quiet turns
    bool _isExpanding = false;
    PetCell* _newSegmentCell = nullptr; // reserved for the next segment
};

} // namespace Vorsk::Switcher

#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/ZandorItem.h"

namespace Vorsk::Switcher
{

// An item that hits wear down until it leaves the board.
class BreakablePetItem : public ZandorItem
{
public:
    int MaxHealth;
    int Health;

    Engine::Event<int> OnHit; // also for the last hit
    Engine::Event<> OnKill;

    bool WillDieFromMissileHit(int damage) const override { return Health <= damage; }

protected:
    BreakablePetItem(PetItemType type, PetItemConfig config, GridColor color, int health);

    // Answers whether the hit destroyed the item.
    bool TakeHit(const PetOperation& hit, IPetItemContext& context);
};

} // namespace Vorsk::Switcher

#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/ZandorItem.h"

namespace Vorsk::Switcher
{

// Lies under the path and holds the pet that steps on it until it is destroyed.
class StickyTrapPetItem final : public ZandorItem
{
public:
    StickyTrapPetItem(PetItemConfig config, GridColor color);

    int Health = 10;

    Engine::Event<> OnKill;
    Engine::Event<int> OnHit;

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    bool WillDieFromMissileHit(int damage) const override { return Health <= damage; }
};

} // namespace Vorsk::Switcher

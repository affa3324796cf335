#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/ZandorItem.h"

namespace Vorsk::Switcher
{

// A crate in the pet's way. One of a colour is worn down by projectiles of that colour only.
class BoxPetItem final : public ZandorItem
{
public:
    BoxPetItem(PetItemConfig config, GridColor color);

    static int HealthOf(PetItemConfig config);

    const int MaxHealth;
    int Health = MaxHealth;

    Engine::Event<> OnKill;
    Engine::Event<int> OnHit;

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    bool WillDieFromMissileHit(int damage) const override { return Health <= damage; }
};

} // namespace Vorsk::Switcher

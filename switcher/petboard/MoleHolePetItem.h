#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/ZandorItem.h"

namespace Vorsk::Switcher
{

// A hole under the path. It holds the pet that steps on it until it is destroyed. A mole may hide in it, and
// comes out when the path over the hole is empty.
class MoleHolePetItem final : public ZandorItem
{
public:
    MoleHolePetItem(PetItemConfig config, GridColor color);

    static constexpr int MaxHealth = 15;
    int Health = MaxHealth;
    bool Hidden = false; // destroyed
    ZandorItem* TrappedItem = nullptr;

    Engine::Event<> OnHide;
    Engine::Event<> OnShow; // for views; no hole comes back yet
    Engine::Event<> OnTrap;
    Engine::Event<int> OnHit;

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    bool CanBeHit() const override { return !Hidden; }
    // One missile is enough for a hole with a mole.
    bool WillDieFromMissileHit(int damage) const override { return _hiddenMole || Health <= damage; }
    bool IsHidden() const override { return Hidden; }
    void ItemsAboveWasRemoved(IPetItemContext& context) override;

private:
    void TakeHit(int damage, IPetItemContext& context);

    bool _hiddenMole;
};

} // namespace Vorsk::Switcher

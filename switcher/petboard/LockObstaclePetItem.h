#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/ZandorItem.h"

namespace Vorsk::Switcher
{

// A lock in the pet's way that no hit can break. Once it stands on the ground it throws its key onto the
// match-3 board; it opens when the key has been brought to the floor there.
class LockObstaclePetItem final : public ZandorItem
{
public:
    LockObstaclePetItem(PetItemConfig config, GridColor color);

    const int MaxHealth; // for the view
    const int Health = MaxHealth;

    Engine::Event<> OnKill;
    Engine::Event<> OnHit;
    Engine::Event<> OnFloorHit;

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    bool TakesProjectileDamage() const override { return false; }
    void OnShuffleDown(IPetItemContext& context) override;
    Engine::Task<> PostStartInvoke(IPetItemContext& context) override;

private:
    Engine::Task<> ThrowKeyAsync(IPetItemContext& context);

    bool _keyHasSpawned = false;
};

} // namespace Vorsk::Switcher

#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/ZandorItem.h"

namespace Vorsk::Switcher
{

// A mushroom that is up bars the way. Knocked down it lets go what it caught, and after some quiet turns it
// pops up again and catches what stands on it.
class MushroomPetItem final : public ZandorItem
{
public:
    MushroomPetItem(PetItemConfig config, GridColor color);

    static constexpr int MaxHealth = 15;
    int Health = MaxHealth;
    bool Hidden = false; // it is down, and has finished going down

    Engine::Event<ZandorItem*> OnHide; // with what it caught, or null
    Engine::Event<> NextTurnPop;
    Engine::Event<> OnShow; // it popped up under nothing
    Engine::Event<int> OnHit;
    Engine::Event<ZandorItem&> OnTrap;
    Engine::Event<> OnPetRelocated; // a claw took the pet away

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    bool BlocksMovement() const override { return _active; }
    bool CanBeHit() const override { return _active; }
    bool WillDieFromMissileHit(int damage) const override { return Health <= damage; }
    bool IsHidden() const override { return Hidden; }
    void PrePlayerInputInvocation() override;
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

private:
    Engine::Task<> GoDownAsync(IPetItemContext& context);
    void CountQuietTurn(IPetItemContext& context);
    void PopUp(IPetItemContext& context);

    bool _active = true; // it is up
    bool _wasHidden = false;
    int _turnsIdle = 0;
    ZandorItem* _trappedItem = nullptr;
};

} // namespace Vorsk::Switcher

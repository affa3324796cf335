#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/MultiZandorItem.h"

namespace Vorsk::Switcher
{

// A mushroom of two columns. It stays down while a smoke barrel stands on it.
class BigMushroomPetItem final : public MultiZandorItem
{
public:
    BigMushroomPetItem(PetItemConfig config, GridColor color);

    static constexpr int MaxHealth = 80;
    int Health = MaxHealth; // of the parent
    bool Hidden = false;    // this part is down

    Engine::Event<ZandorItem*> OnHide; // with what it caught, or null
    Engine::Event<> NextTurnPop;
    Engine::Event<> OnShow;
    Engine::Event<int> OnHit;
    Engine::Event<ZandorItem&> OnTrap;
    Engine::Event<> OnPetRelocated; // a claw took the pet away

    bool BlocksMovement() const override { return _active; }
    bool CanBeHit() const override { return _active; }
    bool WillDieFromMissileHit(int damage) const override;
    bool IsHidden() const override { return Hidden; }
    void PrePlayerInputInvocation() override { _wasHidden = Hidden; }
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

protected:
    Engine::Task<bool> MultiInteractAsync(PetOperation operation, IPetItemContext& context) override;

private:
    Engine::Task<> GoDownAsync(IPetItemContext& context);
    bool TryPopUp(IPetItemContext& context);
    void SetUp(bool isUp);

    bool _active = true; // this part is up
    bool _wasHidden = false;
    int _turnsIdle = 0;
    ZandorItem* _trappedItem = nullptr;
};

} // namespace Vorsk::Switcher

#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/ZandorItem.h"

namespace Vorsk::Switcher
{

// Hangs over the path. Dark, it frightens the pet away; three hits in one turn light it for a while.
class LampPetItem final : public ZandorItem
{
public:
    // Value0 begins dark, Default lit; Value1 stays lit.
    LampPetItem(PetItemConfig config, GridColor color);

    static constexpr int HitsToLight = 3;

    Engine::Event<> OnHit; // for views; a hit switches the lamp, which tells itself
    Engine::Event<> OnActive;
    Engine::Event<> OnInactive;

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    bool BlocksMovement() const override { return !_active; }
    // More in this turn, until it is lit.
    int MissingHits() const;
    void PrePlayerInputInvocation() override { SetState(PetItemState::MarkedForActivation); }
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

private:
    Engine::Task<> TakeHitAsync(IPetItemContext& context);
    Engine::Task<> TakeTurnAsync(IPetItemContext& context);
    void Frighten(ZandorItem& pet, GridCoordinate cell, IPetItemContext& context);

    bool _active; // lit
    int _turnsActive = 0;
    int _damageCounter = 0; // hits in this turn
    bool _permanentlyActive;
    bool _wasActivated = false;  // lit in this turn, which doesn't count
    bool _hasFrightened = false; // since it went dark
};

} // namespace Vorsk::Switcher

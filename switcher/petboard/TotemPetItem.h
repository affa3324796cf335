#pragma once

#include "switcher/petboard/BreakablePetItem.h"

#include <span>

namespace Vorsk::Switcher
{

// A totem in the pet's way that turns round with every second move. Its open face can be hit, and answers a
// hard hit by throwing something onto the match-3 board; its closed face takes no harm.
class TotemPetItem final : public BreakablePetItem
{
public:
    TotemPetItem(PetItemConfig config, GridColor color);

    static constexpr int SpawnDuration = 15; // ticks, for views
    bool IsDownState;                        // shows its closed face

    Engine::Event<> OnTurn;
    Engine::Event<> OnAbsorb;

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    bool TakesProjectileDamage() const override { return !IsDownState; }
    bool IsHidden() const override { return IsDownState; }
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

private:
    void TakeTurn();
    void ThrowItem(IPetItemContext& context);

    int _turnsPlayed = 0; // with this face
};

} // namespace Vorsk::Switcher

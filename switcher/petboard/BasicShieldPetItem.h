#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/ZandorItem.h"

namespace Vorsk::Switcher
{

// Hangs over a cell and takes every hit for what is below it. It wears down with each piece of its colour
// that leaves the match-3 board.
class BasicShieldPetItem final : public ZandorItem
{
public:
    BasicShieldPetItem(PetItemConfig config, GridColor color);

    int MaxHealth = 25;
    int LogicHealth = MaxHealth; // the pieces that it still wants
    int Health = MaxHealth;      // what the view shows: a piece counts when it has arrived

    void UpdateMaxHealth(int health) { MaxHealth = LogicHealth = Health = health; }

    Engine::Event<> OnKill;
    Engine::Event<> OnAbsorb;
    Engine::Event<GridCoordinate> OnHit; // with the piece's cell on the match-3 board

    void Initialise(IPetItemContext& context) override;
    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
};

} // namespace Vorsk::Switcher

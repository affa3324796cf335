#pragma once

#include "engine/base/Event.h"
#include "switcher/petboard/MultiZandorItem.h"

namespace Vorsk::Switcher
{

// A crate of two columns, as high as two small ones. A hit on any of its four parts counts.
class BigBoxPetItem final : public MultiZandorItem
{
public:
    BigBoxPetItem(PetItemConfig config, GridColor color);

    static constexpr int MaxHealth = 70;
    int Health = MaxHealth; // of the parent

    Engine::Event<> OnKill;
    Engine::Event<int> OnHit;

    bool WillDieFromMissileHit(int damage) const override;

protected:
    Engine::Task<bool> MultiInteractAsync(PetOperation operation, IPetItemContext& context) override;
};

} // namespace Vorsk::Switcher

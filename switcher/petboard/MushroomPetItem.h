#pragma once

#include "switcher/petboard/MushroomBase.h"

namespace Vorsk::Switcher
{

// A mushroom of one cell. It also catches a barrel that stands on it.
class MushroomPetItem final : public MushroomBase<ZandorItem>
{
public:
    MushroomPetItem(PetItemConfig config, GridColor color);

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    bool WillDieFromMissileHit(int damage) const override { return Health <= damage; }
    void PrePlayerInputInvocation() override;
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

protected:
    bool TryPopUp(IPetItemContext& context) override;
};

} // namespace Vorsk::Switcher

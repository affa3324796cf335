#pragma once

#include "switcher/petboard/MushroomBase.h"

namespace Vorsk::Switcher
{

// A mushroom of two columns. It stays down while a smoke barrel stands on it.
class BigMushroomPetItem final : public MushroomBase<MultiZandorItem>
{
public:
    BigMushroomPetItem(PetItemConfig config, GridColor color);

    bool WillDieFromMissileHit(int damage) const override;
    void PrePlayerInputInvocation() override { _wasHidden = Hidden; }
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

protected:
    Engine::Task<bool> MultiInteractAsync(PetOperation operation, IPetItemContext& context) override;
    void SetActive(bool isUp) override;
    bool TryPopUp(IPetItemContext& context) override;
};

} // namespace Vorsk::Switcher

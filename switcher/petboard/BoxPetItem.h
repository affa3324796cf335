#pragma once

#include "switcher/petboard/BreakablePetItem.h"

namespace Vorsk::Switcher
{

// A crate in the pet's way. One of a colour is worn down by projectiles of that colour only.
class BoxPetItem final : public BreakablePetItem
{
public:
    BoxPetItem(PetItemConfig config, GridColor color);

    static int HealthOf(PetItemConfig config);

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
};

} // namespace Vorsk::Switcher

#pragma once

#include "switcher/petboard/BreakablePetItem.h"

namespace Vorsk::Switcher
{

// A basket in the pet's way whose snake hypnotises the pet that comes up to it, until the basket is
// destroyed.
class SnakeBasketPetItem final : public BreakablePetItem
{
public:
    SnakeBasketPetItem(PetItemConfig config, GridColor color);

    bool Active = false; // the snake has shown itself; from then on the basket's colour counts

    Engine::Event<> OnActivate;
    Engine::Event<> OnHide; // the snake let the pet go

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    // Catches the pet beside it.
    void OnShuffleDown(IPetItemContext& context) override;

private:
    Engine::Task<bool> TrapPet(ZandorItem& pet, GridCoordinate from, GridCoordinate petCell,
                               IPetItemContext& context);
    void ReleasePet(IPetItemContext& context);

    ZandorItem* _trappedItem = nullptr;
};

} // namespace Vorsk::Switcher

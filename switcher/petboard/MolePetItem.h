#pragma once

#include "switcher/petboard/BreakablePetItem.h"

namespace Vorsk::Core
{
class RandomSource;
}

namespace Vorsk::Switcher
{

class MoleHolePetItem;
class PetGrid;

// A mole stands on a hole in the pet's way. On every third turn it throws a stone onto the match-3 board and
// jumps into the weakest hole, which is as good as new then.
class MolePetItem final : public BreakablePetItem
{
public:
    MolePetItem(PetItemConfig config, GridColor color);

    Engine::Event<GridCoordinate> OnMove;
    Engine::Event<> OnThrow;
    Engine::Event<> OnHide; // for views; a mole leaves without it

    Engine::Task<bool> InteractAsync(PetOperation operation, IPetItemContext& context) override;
    void PrePlayerInputInvocation() override { SetState(PetItemState::MarkedForActivation); }
    Engine::Task<> OnPlayerInputInvocation(IPetItemContext& context) override;

    // The weakest hole that a mole can jump into, or null. Of several one by chance.
    static MoleHolePetItem* FetchBestMoleHole(const PetGrid& grid, Core::RandomSource& random);

private:
    Engine::Task<bool> TakeTurnAsync(IPetItemContext& context);
    Engine::Task<bool> TryMoveAsync(IPetItemContext& context);

    int _turnsSinceThrow = 0;
};

} // namespace Vorsk::Switcher

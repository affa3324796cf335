#pragma once

#include "engine/base/Event.h"
#include "switcher/board/MultiGridItem.h"

namespace Vorsk::Switcher
{

// A locked box over 2 x 2 cells that only power-ups and fireworks open, one point for every action.
class PetBoxGridItem final : public MultiGridItem
{
public:
    explicit PetBoxGridItem(GridItemConfig config);

    bool WillDieFromMissileHit(int hits) const override;

    int Health;
    Engine::Event<> OnHit;

protected:
    Engine::Task<> MultiInteractAsync(ItemOperation operation, IInteractionContext& context) override;
};

} // namespace Vorsk::Switcher

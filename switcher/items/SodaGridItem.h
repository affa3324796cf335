#pragma once

#include "engine/base/Event.h"
#include "switcher/board/MultiGridItem.h"

namespace Vorsk::Switcher
{

// A crate of eight bottles over 2 x 2 cells. Every hit on any of its cells takes one, also several of one
// action.
class SodaGridItem final : public MultiGridItem
{
public:
    explicit SodaGridItem(GridItemConfig config);

    bool WillDieFromMissileHit(int hits) const override;

    int Health;
    Engine::Event<> OnHit;

protected:
    Engine::Task<> MultiInteractAsync(ItemOperation operation, IInteractionContext& context) override;
};

} // namespace Vorsk::Switcher

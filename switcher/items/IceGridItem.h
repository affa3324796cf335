#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// Freezes an item in its place. Every hit cracks it.
class IceGridItem final : public GridItem
{
public:
    explicit IceGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;
    bool WillDieFromMissileHit(int hits) const override { return Health <= hits; }

    int Health;
    Engine::Event<> OnHit;
};

} // namespace Vorsk::Switcher

#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// Holds an item in its place until power-ups have broken it.
class ChainGridItem final : public GridItem
{
public:
    explicit ChainGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;
    bool WillDieFromMissileHit(int hits) const override { return Health <= hits; }

    int Health;
    Engine::Event<> OnHit;
};

} // namespace Vorsk::Switcher

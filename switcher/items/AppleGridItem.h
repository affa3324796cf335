#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// The collectible that bottle spawners throw.
class AppleGridItem final : public GridItem
{
public:
    explicit AppleGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;
    bool WillDieFromMissileHit(int hits) const override { return Health <= hits; }

    int Health;
    Engine::Event<> OnHit;
    Engine::Event<bool> OnLand; // a thrown bottle has become this item; true when it flew to the left
};

} // namespace Vorsk::Switcher

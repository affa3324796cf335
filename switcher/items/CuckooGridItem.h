#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// To be brought down: nothing hits it, and on the floor of its column it flies away.
class CuckooGridItem final : public GridItem
{
public:
    explicit CuckooGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;
    bool WillDieFromMissileHit(int) const override { return false; }

    bool ReachedFloor = false;
    Engine::Event<> OnFlyAway;
};

} // namespace Vorsk::Switcher

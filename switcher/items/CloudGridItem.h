#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// Hides an item without holding it. Neighbouring clouds are drawn as one.
class CloudGridItem final : public GridItem
{
public:
    explicit CloudGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;

    int Health;
    Engine::Event<> OnHit;
    Engine::Event<> OnRebuildTile;
};

} // namespace Vorsk::Switcher

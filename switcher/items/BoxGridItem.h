#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// A crate wears down with every hit. A coloured one feels only matches of its own colour beside it.
class BoxGridItem final : public GridItem
{
public:
    BoxGridItem(GridColor color, GridItemConfig config);

    bool ColorMatch(GridColor other) const { return Color == GridColor::None || Color == other; }

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;
    bool WillDieFromMissileHit(int hits) const override { return Health <= hits; }

    int Health;
    Engine::Event<> OnHit;
};

} // namespace Vorsk::Switcher

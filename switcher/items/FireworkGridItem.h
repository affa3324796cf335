#pragma once

#include "engine/base/Event.h"
#include "switcher/board/MultiGridItem.h"

#include <array>
#include <vector>

namespace Vorsk::Switcher
{

// A box of rockets over 2 x 2 cells, two of each colour. Matches beside it light those of their own colour,
// direct hits any. With the last one it hits the whole board.
class FireworkGridItem final : public MultiGridItem
{
public:
    explicit FireworkGridItem(GridItemConfig config);

    int Health() const;
    bool WillDieFromMissileHit(int hits) const override;

    std::array<int, 4> ColorHealth{2, 2, 2, 2}; // red, blue, green, yellow
    Engine::Event<GridColor> OnHit;
    Engine::Event<> OnExplode;

protected:
    Engine::Task<> MultiInteractAsync(ItemOperation operation, IInteractionContext& context) override;

private:
    bool TakeAnyPoint(IInteractionContext& context);
    bool TakePoint(int color);
    Engine::Task<> ExplodeAsync(IInteractionContext& context);
    std::vector<GridItem*> MarkTargets(IInteractionContext& context);
};

} // namespace Vorsk::Switcher

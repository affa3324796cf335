#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// A mole that jumped over from the pet board. Knocked out, it goes back into one of its holes there.
class MoleSwitcherGridItem final : public GridItem
{
public:
    explicit MoleSwitcherGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;

    int CachedMoleHealth = 30; // its health on the pet board, which comes with it
    int Health;
    Engine::Event<> OnHit; // also when it found no place
    Engine::Event<GridCoordinate> OnSpawn;

private:
    void JumpIn(IInteractionContext& context);
};

} // namespace Vorsk::Switcher

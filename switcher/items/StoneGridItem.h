#pragma once

#include "engine/base/Event.h"
#include "switcher/board/GridItem.h"
#include "switcher/items/ThrownItems.h"

namespace Vorsk::Switcher
{

// A rock that only direct hits break. The pet board's moles throw such rocks onto pieces.
class StoneGridItem final : public GridItem
{
public:
    explicit StoneGridItem(GridItemConfig config);

    Engine::Task<> InteractAsync(ItemOperation operation, IInteractionContext& context) override;

    int Health;
    Engine::Event<> OnHit;
    Engine::Event<> OnAbsoluteKill; // a thrown stone found no place
    PetFlight OnSpawn;
    Engine::Event<GridCoordinate> OnRedirect; // a stone that turns to another cell tells it by OnSpawn so far
};

} // namespace Vorsk::Switcher

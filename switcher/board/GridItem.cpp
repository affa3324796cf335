/*
 * Fixes an item's type and variant at construction, and gives items a default reaction that does
 * nothing.
 */
#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

GridItem::GridItem(GridItemType type, GridItemConfig config, GridColor color)
    : Type(type)
    , Color(color)
    , Config(config)
{
}

Engine::Task<> GridItem::InteractAsync(ItemOperation, IInteractionContext&)
{
    co_return;
}

} // namespace Vorsk::Switcher

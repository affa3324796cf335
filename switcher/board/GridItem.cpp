#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

GridItem::GridItem(GridItemType type, GridItemConfig config, GridColor color)
    : Type(type)
    , Config(config)
    , Color(color)
{
}

Engine::Task<> GridItem::InteractAsync(ItemOperation, IInteractionContext&)
{
    co_return;
}

} // namespace Vorsk::Switcher

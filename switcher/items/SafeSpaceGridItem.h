#pragma once

#include "switcher/board/GridItem.h"

namespace Vorsk::Switcher
{

// Marks a cell that starts the level empty.
class SafeSpaceGridItem final : public GridItem
{
public:
    explicit SafeSpaceGridItem(GridItemConfig config)
        : GridItem(GridItemType::SafeSpace, config, GridColor::None)
    {
    }
};

} // namespace Vorsk::Switcher

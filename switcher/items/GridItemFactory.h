#pragma once

#include "switcher/board/ItemStore.h"

namespace Vorsk::Switcher
{

// Makes every kind of board item for one level.
class GridItemFactory final : public IItemFactory
{
public:
    explicit GridItemFactory(ItemStore& store)
        : _store(store)
    {
    }

    GridItem& Create(GridItemType type, GridColor color, GridItemConfig config) override;

private:
    ItemStore& _store;
};

} // namespace Vorsk::Switcher

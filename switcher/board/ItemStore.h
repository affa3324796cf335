#pragma once

#include "switcher/board/GridItem.h"

#include <concepts>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

namespace Vorsk::Switcher
{

// Makes items from what level files and effects name.
class IItemFactory
{
public:
    virtual ~IItemFactory() = default;
    virtual GridItem& Create(GridItemType type, GridColor color, GridItemConfig config) = 0;
};

// Owns every item of a level until the level ends, and numbers them.
class ItemStore
{
public:
    template <std::derived_from<GridItem> T, class... Args>
    T& Make(Args&&... args)
    {
        auto item = std::make_unique<T>(std::forward<Args>(args)...);
        T& made = *item;
        made.ItemIndex = _nextIndex++;
        _items.push_back(std::move(item));
        return made;
    }

private:
    std::vector<std::unique_ptr<GridItem>> _items;
    std::uint16_t _nextIndex = 0;
};

} // namespace Vorsk::Switcher

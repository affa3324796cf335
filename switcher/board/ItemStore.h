#pragma once

#include "switcher/board/GridItem.h"

#include <concepts>
#include <cstdint>
#include <memory>
#include <memory_resource>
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

// Owns every item of a level until the level ends, and numbers them. Their memory lies together, and goes at
// once.
class ItemStore
{
public:
    ItemStore() = default;
    ~ItemStore()
    {
        for (GridItem* item : _items)
            std::destroy_at(item);
    }

    template <std::derived_from<GridItem> T, class... Args>
    T& Make(Args&&... args)
    {
        T* made = std::construct_at(static_cast<T*>(_memory.allocate(sizeof(T), alignof(T))),
                                    std::forward<Args>(args)...);
        made->ItemIndex = _nextIndex++;
        _items.push_back(made);
        return *made;
    }

private:
    std::pmr::monotonic_buffer_resource _memory;
    std::vector<GridItem*> _items;
    std::uint16_t _nextIndex = 0;
};

} // namespace Vorsk::Switcher

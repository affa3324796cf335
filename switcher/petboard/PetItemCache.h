#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/petboard/ZandorItem.h"

#include <vector>

namespace Vorsk::Switcher
{

// Where each item of the pet board stands. A walk visits the items in the order of their places in the list,
// on which the course of a level depends: a new item takes the place that was freed last, and a place at the
// end only when none is free.
class PetItemCache
{
public:
    // An item that is listed already is an error.
    void Add(ZandorItem& item, GridCoordinate coordinate);
    void Remove(const ZandorItem& item);
    // Null for an item that is not listed.
    const GridCoordinate* Find(const ZandorItem& item) const;
    bool Contains(const ZandorItem& item) const { return Find(item) != nullptr; }

    // All items in their order, as they are now.
    std::vector<ZandorItem*> GetItems() const;

private:
    struct Entry
    {
        ZandorItem* Item; // null while the place is free
        GridCoordinate Coordinate;
    };
    std::vector<Entry> _entries;
    std::vector<std::size_t> _freed; // the last one is taken first
};

} // namespace Vorsk::Switcher

/*
 * Keeps items and their coordinates in a list whose places are reused, so that the order of a walk
 * depends just on the order of the calls to Add and Remove. Searches go through the list from its
 * start.
 */
#include "switcher/petboard/PetItemCache.h"

#include "engine/base/Errors.h"

#include <algorithm>

namespace Vorsk::Switcher
{

void PetItemCache::Add(ZandorItem& item, GridCoordinate coordinate)
{
    if (Contains(item))
        throw Engine::ArgumentError("The item has a place on the pet board already.", "item");
    if (_freed.empty())
    {
        _entries.push_back({&item, coordinate});
        return;
    }
    // If places 0 and then 2 of three are freed, the next item gets 2, the one after it 0, and a
    // third goes to the end.
    _entries[_freed.back()] = {&item, coordinate};
    _freed.pop_back();
}

void PetItemCache::Remove(const ZandorItem& item)
{
    const auto entry = std::ranges::find(_entries, &item, &Entry::Item);
    if (entry == _entries.end())
        return;
    // The entry is emptied, not erased, because erasing would shift the later ones and make the
    // indices in the freed list wrong.
    entry->Item = nullptr;
    _freed.push_back(entry - _entries.begin());
}

const GridCoordinate* PetItemCache::Find(const ZandorItem& item) const
{
    const auto entry = std::ranges::find(_entries, &item, &Entry::Item);
    // The pointer leads into the list, so it must not be kept across an Add, which may move the
    // entries.
    return entry == _entries.end() ? nullptr : &entry->Coordinate;
}

std::vector<ZandorItem*> PetItemCache::GetItems() const
{
    std::vector<ZandorItem*> items;
    items.reserve(_entries.size());
    for (const Entry& entry : _entries)
        if (entry.Item)
            items.push_back(entry.Item);
    return items;
}

} // namespace Vorsk::Switcher

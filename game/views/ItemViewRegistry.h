#pragma once

#include "engine/stage/Ref.h"
#include "game/views/GridItemView.h"

#include <unordered_map>
#include <utility>
#include <vector>

namespace Vorsk::Game
{

// Which view shows which item of the board. A view of several cells stands here under the item of each. A
// view that has been destroyed, by whomever, is not found any more.
class ItemViewRegistry
{
public:
    // An item has one view: a second one is an error.
    void Add(const Switcher::GridItem& item, GridItemView& view);

    // None for an item without a view.
    GridItemView* GetGridItemView(const Switcher::GridItem& item) const { return Find(_itemViews, item); }
    // All that are a T, once for each cell.
    template <class T = GridItemView>
    std::vector<T*> GetAllItemsOf() const;

    // The item leaves the board, but its view stays until the tick is over: much refers to it meanwhile. A
    // view that is kept plays its end and removes itself.
    void QueueForRemoval(const Switcher::GridItem& item, bool keepView)
    {
        _itemsToRemove.emplace_back(&item, keepView);
    }
    // After every tick.
    void RemovePending();

    void InstantRemovalItems(const Switcher::GridItem& item);
    // Said by a view that has played its end.
    void RemoveKeptAliveView(GridItemView& view);

    // A line blast begins, and its view is needed until it is called again at the end of the blast, whatever
    // happens to its item meanwhile.
    void UpdateLineblastCache(const Switcher::GridItem& item);
    GridItemView* TryGetBlastView(const Switcher::GridItem& item) const { return Find(_activeBlasts, item); }

    // Destroys all views.
    void Clear();

private:
    using Views = std::unordered_map<const Switcher::GridItem*, Engine::Ref<GridItemView>>;

    static GridItemView* Find(const Views& views, const Switcher::GridItem& item);

    Views _itemViews;
    Views _keptAliveItemViews;
    Views _activeBlasts;
    std::vector<std::pair<const Switcher::GridItem*, bool>> _itemsToRemove;
};

template <class T>
std::vector<T*> ItemViewRegistry::GetAllItemsOf() const
{
    std::vector<T*> all;
    for (const auto& [item, view] : _itemViews)
        if (T* found = dynamic_cast<T*>(view.Get()))
            all.push_back(found);
    return all;
}

} // namespace Vorsk::Game

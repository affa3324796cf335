/*
 * Moves references to views between maps keyed by the item's address, as items come and go.
 * Removal takes two steps: items are queued during a tick, and RemovePending afterwards destroys
 * each view it finds or hands it to the kept-alive map, where it stays until it reports its own
 * end. A running line blast is also held in a third map, so its view can be found after the item's
 * own entry is gone.
 */
#include "game/views/ItemViewRegistry.h"

#include "core/Debug.h"
#include "engine/base/Errors.h"
#include "engine/stage/Object.h"

namespace Vorsk::Game
{

namespace
{

void Destroy(const Engine::Ref<GridItemView>& view)
{
    if (view)
        view->Owner().Destroy();
}

} // namespace

GridItemView* ItemViewRegistry::Find(const Views& views, const Switcher::GridItem& item)
{
    const auto found = views.find(&item);
    return found == views.end() ? nullptr : found->second.Get();
}

void ItemViewRegistry::Add(const Switcher::GridItem& item, GridItemView& view)
{
    if (!_itemViews.emplace(&item, view).second)
        throw Engine::InvalidOperationError("The item has a view already.");
}

void ItemViewRegistry::RemovePending()
{
    // An item queued twice, or removed instantly in between, is no longer found and is passed
    // over.
    for (const auto& [item, keepView] : _itemsToRemove)
        if (const auto found = _itemViews.find(item); found != _itemViews.end())
        {
            if (keepView)
                _keptAliveItemViews[item] = found->second;
            else
                Destroy(found->second);
            _itemViews.erase(found);
        }
    _itemsToRemove.clear();
}

void ItemViewRegistry::InstantRemovalItems(const Switcher::GridItem& item)
{
    if (const auto found = _itemViews.find(&item); found != _itemViews.end())
    {
        Destroy(found->second);
        _itemViews.erase(found);
    }
}

void ItemViewRegistry::RemoveKeptAliveView(GridItemView& view)
{
    std::erase_if(_keptAliveItemViews, [&](const auto& entry) { return entry.second == &view; });
    view.Owner().Destroy();
}

void ItemViewRegistry::UpdateLineblastCache(const Switcher::GridItem& item)
{
    // A toggle: the first call for an item stores its view, the next takes it out.
    if (_activeBlasts.erase(&item) != 0)
        return;
    if (GridItemView* view = GetGridItemView(item))
        _activeBlasts.emplace(&item, view);
    else
        Debug::LogError("Lineblast could not be found in item cache or lineblast cache");
}

void ItemViewRegistry::Clear()
{
    for (Views* views : {&_itemViews, &_keptAliveItemViews, &_activeBlasts})
    {
        // One view may stand in several maps or under several items; Destroy passes over empty
        // references.
        for (const auto& [item, view] : *views)
            Destroy(view);
        views->clear();
    }
    _itemsToRemove.clear();
}

} // namespace Vorsk::Game

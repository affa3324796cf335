/*
 * Loads the templates of item views ahead of play and makes views from them. LoadAssetsAsync
 * gathers the looks, each a type with a colour, and loads every new one into a map.
 * CreateGridItemView then only searches that map, so a look must have been loaded before an item
 * with it appears. ReleaseAllAssets empties the map, after which looks have to be loaded again.
 */
#include "game/views/GridItemViewFactory.h"

#include "core/Debug.h"
#include "engine/base/Record.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Template.h"
#include "game/views/GridItemView.h"
#include "game/views/SharedViewContainer.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"
#include "ui/lookups/GridItemRegistry.h"

namespace Vorsk::Game
{

namespace
{

using Switcher::GridColor;
using Switcher::GridItemType;

// What a pet board throws in, besides power-ups.
constexpr GridItemType thrownItems[] = {
    GridItemType::Stone,     GridItemType::Ice,     GridItemType::Cloud, GridItemType::Walnut,
    GridItemType::Butterfly, GridItemType::LadyBug, GridItemType::Mole,  GridItemType::LockObstacleKey};

} // namespace

Engine::Task<> GridItemViewFactory::LoadAssetsAsync(std::vector<Switcher::GridItemTypeColor> uniqueItems,
                                                    bool hasPetBoard)
{
    // The list was passed by value, so it can be extended here without touching the caller's.
    uniqueItems.insert(uniqueItems.begin(), _items.CommonItems.begin(), _items.CommonItems.end());
    if (hasPetBoard)
        for (const GridItemType type : thrownItems)
            uniqueItems.push_back({type, GridColor::None});
    std::vector<Engine::Task<>> loads;
    for (const Switcher::GridItemTypeColor look : uniqueItems)
        if (look.Type != GridItemType::None && _viewTemplates.try_emplace(look).second)
            loads.push_back(LoadViewTemplateAsync(look));
    co_await Engine::WhenAll(std::move(loads));
}

Engine::Task<> GridItemViewFactory::LoadViewTemplateAsync(Switcher::GridItemTypeColor look)
{
    // Errors end here, so that one look that fails doesn't fail the wait for all the others. Its
    // entry stays in the map with an empty template.
    try
    {
        const Shared::GridItemDefinition* item = _items.GetDefinition(look.Type, look.Color);
        // The right side of an assignment is evaluated first, so the map is searched after the
        // wait. No reference into it is held while other loads run.
        _viewTemplates[look] = co_await _assets.GetAsync<Engine::Template>(item ? item->ViewPrefab.Path : "");
    }
    catch (...)
    {
        Debug::LogError("Error loading asset for " + look.ToString() + ".");
        Debug::LogException(std::current_exception());
    }
}

GridItemView* GridItemViewFactory::CreateGridItemView(Switcher::GridItem& item,
                                                      const SharedViewContainer& container, bool fromSim,
                                                      Engine::Object& parent) const
{
    const auto found = _viewTemplates.find({item.Type, item.Color});
    // Type and colour must both match; there is no falling back to the look without a colour. An
    // entry whose load failed is there but empty, hence the second test.
    if (found == _viewTemplates.end() || !found->second)
    {
        Debug::LogError("Prefab for " + std::string(Engine::EnumName(item.Type)) + " not found!");
        return nullptr;
    }
    auto& view = parent.Stage().Instantiate(found->second, parent).Get<GridItemView>();
    view.Initialize(item, container, fromSim);
    // An item may have no cell yet, for instance one thrown in from the pet board. It then counts
    // as having no overlay.
    const Switcher::GridCell* cell = container.GridView.Grid().Get(Switcher::GridCoordinate(item.Position));
    view.OnSpawn(cell && cell->Overlay);
    return &view;
}

} // namespace Vorsk::Game

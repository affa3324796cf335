#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Assets.h"
#include "switcher/board/GridItemType.h"

#include <unordered_map>
#include <vector>

namespace Engine
{
class Object;
class Template;
} // namespace Engine

namespace Vorsk::Switcher
{
class GridItem;
}

namespace Vorsk::Shared
{
class GridItemRegistry;
}

namespace Vorsk::Game
{

class GridItemView;
struct SharedViewContainer;

// Makes the views of board items. Their templates are loaded before a level starts, so that play never waits.
class GridItemViewFactory
{
public:
    GridItemViewFactory(Engine::Assets& assets, const Shared::GridItemRegistry& items)
        : _assets(assets)
        , _items(items)
    {
    }

    // These looks, those that any level can show, and those that a pet board can add.
    Engine::Task<> LoadAssetsAsync(std::vector<Switcher::GridItemTypeColor> uniqueItems, bool hasPetBoard);
    void ReleaseAllAssets() { _viewTemplates.clear(); }

    // None for an item whose look is missing, which is logged.
    GridItemView* CreateGridItemView(Switcher::GridItem& item, const SharedViewContainer& container,
                                     bool fromSim, Engine::Object& parent) const;

private:
    Engine::Task<> LoadViewTemplateAsync(Switcher::GridItemTypeColor look);

    Engine::Assets& _assets;
    const Shared::GridItemRegistry& _items;
    std::unordered_map<Switcher::GridItemTypeColor, Engine::Asset<Engine::Template>> _viewTemplates;
};

} // namespace Vorsk::Game

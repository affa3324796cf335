#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Assets.h"
#include "ui/lookups/PetItemRegistry.h"

#include <map>

namespace Engine
{
class Object;
}

namespace Vorsk::Game
{

class PetItemView;
struct SharedViewContainer;

// Makes the views of the pet board. Their templates are loaded before a level starts, so that play never
// waits.
class PetViewFactory
{
public:
    PetViewFactory(Engine::Assets& assets, const Shared::PetItemRegistry& items)
        : _assets(assets)
        , _items(items)
    {
    }

    bool IsInitialized() const { return !_viewTemplates.empty(); }
    // Every look, once: release them before the next time.
    Engine::Task<> LoadAllAssetsAsync();
    void ReleaseAllAssets() { _viewTemplates.clear(); }

    // What drops barrels and snowballs is not seen.
    static bool IgnoreLoading(Switcher::PetItemType type);

    // None for an item whose look is missing, which is logged.
    PetItemView* CreatePetItemView(Switcher::ZandorItem& item, const SharedViewContainer& container,
                                   Engine::Object& parent) const;

private:
    Engine::Task<> LoadViewTemplateAsync(Engine::AssetPath<Engine::Template> path,
                                         Shared::PetItemTypeColorConfig look);

    Engine::Assets& _assets;
    const Shared::PetItemRegistry& _items;
    std::map<Shared::PetItemTypeColorConfig, Engine::Asset<Engine::Template>> _viewTemplates;
};

} // namespace Vorsk::Game

/*
 * Loads the template for each look of a pet item, keyed by type, colour and config, and makes
 * views from them during play. LoadAllAssetsAsync has to be finished before CreatePetItemView can
 * find a look, and ReleaseAllAssets has to empty the map before another load.
 */
#include "game/petviews/PetViewFactory.h"

#include "core/Debug.h"
#include "engine/base/Errors.h"
#include "engine/base/Record.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "game/petviews/PetItemView.h"

#include <string>
#include <utility>
#include <vector>

namespace Vorsk::Game
{

using Switcher::PetItemType;

// These types get no entry in the map, so CreatePetItemView would log an error and return null for
// them.
bool PetViewFactory::IgnoreLoading(PetItemType type)
{
    return type == PetItemType::BarrelSpawner || type == PetItemType::SnowballSpawner;
}

Engine::Task<> PetViewFactory::LoadAllAssetsAsync()
{
    std::vector<Engine::Task<>> loads;
    // Both lists fill the same map, so a look must not occur in one and again in the other.
    for (const auto* definitions : {&_items.EditorDefinitions, &_items.Definitions})
        for (const Shared::PetItemDefinition& item : *definitions)
            for (const Shared::PetItemConfigVariant& variant : item.Configs)
                if (!IgnoreLoading(item.Type))
                    loads.push_back(
                        LoadViewTemplateAsync(item.ViewPrefab, {item.Type, item.Color, variant.Config}));
    co_await Engine::WhenAll(std::move(loads));
}

// Parameters are taken by value: the coroutine keeps its own copies while it is suspended.
Engine::Task<> PetViewFactory::LoadViewTemplateAsync(Engine::AssetPath<Engine::Template> path,
                                                     Shared::PetItemTypeColorConfig look)
{
    Engine::Asset<Engine::Template> loaded;
    try
    {
        loaded = co_await _assets.GetAsync<Engine::Template>(path.Path);
    }
    catch (...)
    {
        // A failed load ends here, and the other looks remain usable. Only items with this look go
        // without a view.
        Debug::LogError("Error loading pet asset for " + look.ToString() + ".");
        Debug::LogException(std::current_exception());
        co_return;
    }
    // Outside the try block, so a duplicate isn't merely logged but fails the task. The entry made
    // first stays in the map.
    if (!_viewTemplates.emplace(look, loaded).second)
        throw Engine::ArgumentError("A pet item has two looks: " + look.ToString());
}

PetItemView* PetViewFactory::CreatePetItemView(Switcher::ZandorItem& item,
                                               const SharedViewContainer& container,
                                               Engine::Object& parent) const
{
    // All three parts of the key must match; there is no fallback to another colour or config.
    const auto found = _viewTemplates.find({item.Type, item.Color, item.Config});
    if (found == _viewTemplates.end())
    {
        Debug::LogError("PetPrefab for " + std::string(Engine::EnumName(item.Type)) + " not found!");
        return nullptr;
    }
    auto& view = parent.Stage().Instantiate(found->second, parent).Get<PetItemView>();
    view.Initialize(item, container);
    return &view;
}

} // namespace Vorsk::Game

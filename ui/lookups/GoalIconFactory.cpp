/*
 * Loads the goal icon of each registry definition into a map by type and color, and answers
 * lookups from it. Variants take another path: their icons come straight from the registry, with
 * the map as fallback.
 */
#include "ui/lookups/GoalIconFactory.h"

#include "core/Debug.h"
#include "engine/base/Errors.h"
#include "ui/lookups/GridItemRegistry.h"

#include <vector>

namespace Vorsk::Shared
{

Engine::Task<> GoalIconFactory::LoadAllAssetsAsync()
{
    if (_loaded)
        co_return;
    // Set before the first wait, so that a call during the loading doesn't start it again. Such a
    // call returns without waiting for the icons.
    _loaded = true;
    std::vector<Engine::Task<>> loads;
    for (const GridItemDefinition& definition : _registry.Definitions)
        loads.push_back(LoadAsync(definition));
    co_await Engine::WhenAll(std::move(loads));
}

// Holds a reference across the wait, so the registry's Definitions must not change while icons
// load.
Engine::Task<> GoalIconFactory::LoadAsync(const GridItemDefinition& definition)
{
    const Switcher::GridItemTypeColor key{definition.Type, definition.Color};
    Engine::Asset<Engine::Sprite> icon;
    try
    {
        auto load = _assets.GetAsync<Engine::Sprite>(definition.GoalIcon.Path);
        icon = co_await std::move(load);
    }
    catch (const std::exception&)
    {
        // One failed icon doesn't stop the others: it is logged and gets no entry, so
        // GetGoalSprite finds none for it.
        Debug::LogError("Error loading asset for " + key.ToString() + ".");
        co_return;
    }
    // Stands outside the try block, so that a duplicate is raised instead of being logged as a
    // failed load.
    if (!_icons.emplace(key, std::move(icon)).second)
        throw Engine::ArgumentError("An item has two goal icons: " + key.ToString());
}

Engine::Asset<Engine::Sprite> GoalIconFactory::GetGoalSprite(Switcher::GridItemType type,
                                                             Switcher::GridColor color,
                                                             Switcher::GridItemConfig look) const
{
    // The default look skips the registry and goes straight to the loaded icons.
    const GridItemDefinition* item =
        look == Switcher::GridItemConfig::Default ? nullptr : _registry.GetDefinition(type, color);
    if (item)
        for (const GridItemConfigVariant& variant : item->Configs)
            if (variant.Config == look)
                return variant.Icon;
    const auto found = _icons.find({type, color});
    return found == _icons.end() ? nullptr : found->second;
}

} // namespace Vorsk::Shared

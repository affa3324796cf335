/*
 * Finds item definitions by type and color, and picks the sprite for an item's variant. The first
 * lookup builds an index over Definitions that later ones reuse, so changes to the list after that
 * go unnoticed.
 */
#include "ui/lookups/GridItemRegistry.h"

#include "engine/base/Errors.h"
#include "switcher/board/GridItem.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Shared
{

const GridItemDefinition* GridItemRegistry::GetDefinition(Switcher::GridItemType type,
                                                          Switcher::GridColor color) const
{
    // An empty index means that it hasn't been built yet.
    if (_definitionsDictionary.empty())
    {
        // Filled on the side and moved in only when complete. If a duplicate raises an error, the
        // member stays empty and the next call raises it again.
        decltype(_definitionsDictionary) places;
        for (std::size_t index = 0; index < Definitions.size(); ++index)
        {
            const Switcher::GridItemTypeColor key{Definitions[index].Type, Definitions[index].Color};
            if (!places.try_emplace(key, index).second)
                throw Engine::ArgumentError("An item is defined twice: " + key.ToString());
        }
        // It holds positions, not pointers, so it still fits after the registry is copied or
        // moved.
        _definitionsDictionary = std::move(places);
    }
    const auto found = _definitionsDictionary.find({type, color});
    return found == _definitionsDictionary.end() ? nullptr : &Definitions[found->second];
}

const GridItemDefinition* GridItemRegistry::GetDefinition(const Switcher::GridItem& item) const
{
    return GetDefinition(item.Type, item.Color);
}

Engine::Asset<Engine::Sprite> GridItemRegistry::GetSprite(const Switcher::GridItem& item) const
{
    const GridItemDefinition* definition = GetDefinition(item);
    if (!definition || definition->Configs.empty())
        return nullptr;
    // A variant that isn't listed gets the icon of the first one.
    const auto variant = std::ranges::find(definition->Configs, item.Config, &GridItemConfigVariant::Config);
    return variant == definition->Configs.end() ? definition->Configs.front().Icon : variant->Icon;
}

} // namespace Vorsk::Shared

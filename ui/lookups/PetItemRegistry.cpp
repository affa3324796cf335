/*
 * Finds the definition and the icon of a pet board item by its type, colour and config. The first
 * question builds an index over EditorDefinitions, with one entry per variant, and later ones go
 * through it. GetSprite relies on GetDefinition for the search and for the check against
 * duplicates.
 */
#include "ui/lookups/PetItemRegistry.h"

#include "engine/base/Errors.h"
#include "engine/base/Record.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Shared
{

std::string PetItemTypeColorConfig::ToString() const
{
    return std::string(Engine::EnumName(Type)) + "-" + std::string(Engine::EnumName(Color)) + "-" +
           std::string(Engine::EnumName(Config));
}

const PetItemDefinition* PetItemRegistry::GetDefinition(Switcher::PetItemType type, Switcher::GridColor color,
                                                        Switcher::PetItemConfig config) const
{
    if (_definitionsDictionary.empty())
    {
        // Filled aside and moved in only when complete: after a throw the index is still empty, so
        // the next question fails the same way instead of answering from half a table.
        decltype(_definitionsDictionary) places;
        for (std::size_t index = 0; index < EditorDefinitions.size(); ++index)
            for (const PetItemConfigVariant& variant : EditorDefinitions[index].Configs)
            {
                const PetItemTypeColorConfig key{EditorDefinitions[index].Type,
                                                 EditorDefinitions[index].Color, variant.Config};
                if (!places.try_emplace(key, index).second)
                    throw Engine::ArgumentError("An item is defined twice: " + key.ToString());
            }
        // It holds positions rather than pointers, so a copied registry looks into its own list.
        _definitionsDictionary = std::move(places);
    }
    const auto found = _definitionsDictionary.find({type, color, config});
    return found == _definitionsDictionary.end() ? nullptr : &EditorDefinitions[found->second];
}

Engine::Asset<Engine::Sprite> PetItemRegistry::GetSprite(Switcher::PetItemType zandorItem,
                                                         Switcher::GridColor color,
                                                         Switcher::PetItemConfig configValue) const
{
    const PetItemDefinition* definition = GetDefinition(zandorItem, color, configValue);
    // The search can't miss, because the definition was found through one of its own Configs.
    return definition
               ? std::ranges::find(definition->Configs, configValue, &PetItemConfigVariant::Config)->Icon
               : nullptr;
}

} // namespace Vorsk::Shared

#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/Sprite.h"
#include "engine/stage/Template.h"
#include "switcher/board/GridItemType.h"
#include "switcher/board/PetItemType.h"
#include "switcher/petboard/ZandorItem.h"

#include <boost/describe/class.hpp>

#include <cstddef>
#include <map>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

struct PetItemConfigVariant
{
    Switcher::PetItemConfig Config = Switcher::PetItemConfig::Default;
    Engine::Asset<Engine::Sprite> Icon;
};
BOOST_DESCRIBE_STRUCT(PetItemConfigVariant, (), (Config, Icon))

struct PetItemDefinition
{
    Switcher::PetItemType Type = Switcher::PetItemType::None;
    Switcher::GridColor Color = Switcher::GridColor::None;
    Engine::AssetPath<Engine::Template> ViewPrefab;
    Engine::AssetPath<Engine::Sprite> Icon;
    std::vector<PetItemConfigVariant> Configs; // the first is the default
};
BOOST_DESCRIBE_STRUCT(PetItemDefinition, (), (Type, Color, ViewPrefab, Icon, Configs))

struct PetItemTypeColorConfig
{
    Switcher::PetItemType Type = Switcher::PetItemType::None;
    Switcher::GridColor Color = Switcher::GridColor::None;
    Switcher::PetItemConfig Config = Switcher::PetItemConfig::Default;

    constexpr auto operator<=>(const PetItemTypeColorConfig&) const = default;
    std::string ToString() const;
};

// The look of every item of the pet board. An item is found by each of the variants that it has. Nobody
// changes it after its first question.
class PetItemRegistry
{
public:
    std::vector<PetItemDefinition> EditorDefinitions; // that are looked up here
    std::vector<PetItemDefinition> Definitions;       // whose views are loaded besides

    // None when there is no such item. Raises an error when one is defined twice.
    const PetItemDefinition* GetDefinition(Switcher::PetItemType type, Switcher::GridColor color,
                                           Switcher::PetItemConfig config) const;
    Engine::Asset<Engine::Sprite> GetSprite(Switcher::PetItemType zandorItem, Switcher::GridColor color,
                                            Switcher::PetItemConfig configValue) const;

private:
    mutable std::map<PetItemTypeColorConfig, std::size_t> _definitionsDictionary;
};
BOOST_DESCRIBE_STRUCT(PetItemRegistry, (), (EditorDefinitions, Definitions))

} // namespace Vorsk::Shared

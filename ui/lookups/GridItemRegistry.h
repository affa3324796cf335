#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/Sprite.h"
#include "engine/stage/Template.h"
#include "switcher/board/GridItemType.h"

#include <boost/describe/class.hpp>

#include <cstddef>
#include <unordered_map>
#include <vector>

namespace Vorsk::Switcher
{
class GridItem;
}

namespace Vorsk::Shared
{

struct GridItemConfigVariant
{
    Switcher::GridItemConfig Config = Switcher::GridItemConfig::Default;
    Engine::Asset<Engine::Sprite> Icon;
};
BOOST_DESCRIBE_STRUCT(GridItemConfigVariant, (), (Config, Icon))

struct GridItemDefinition
{
    Switcher::GridItemType Type = Switcher::GridItemType::None;
    Switcher::GridColor Color = Switcher::GridColor::None;
    Engine::AssetPath<Engine::Template> ViewPrefab;
    Engine::AssetPath<Engine::Sprite> Icon;
    Engine::AssetPath<Engine::Sprite> GoalIcon;
    std::vector<GridItemConfigVariant> Configs; // the first is the default
};
BOOST_DESCRIBE_STRUCT(GridItemDefinition, (), (Type, Color, ViewPrefab, Icon, GoalIcon, Configs))

// The look of every item of the match-3 board: content/lookups/GridItems.json. Nobody changes it after its
// first question.
class GridItemRegistry
{
public:
    std::vector<GridItemDefinition> Definitions;
    std::vector<Switcher::GridItemTypeColor> CommonItems; // that every level may show

    // None when there is no such item. Raises an error when one is defined twice.
    const GridItemDefinition* GetDefinition(Switcher::GridItemType type,
                                            Switcher::GridColor color = Switcher::GridColor::None) const;
    const GridItemDefinition* GetDefinition(const Switcher::GridItem& item) const;
    Engine::Asset<Engine::Sprite> GetSprite(const Switcher::GridItem& item) const;

private:
    mutable std::unordered_map<Switcher::GridItemTypeColor, std::size_t> _definitionsDictionary;
};
BOOST_DESCRIBE_STRUCT(GridItemRegistry, (), (Definitions, CommonItems))

} // namespace Vorsk::Shared

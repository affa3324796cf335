#pragma once

#include "engine/stage/Assets.h"
#include "engine/stage/Template.h"
#include "online/EventRecords.h"

#include <boost/describe/class.hpp>

#include <algorithm>
#include <cstdint>
#include <vector>

namespace Vorsk::Shared
{

// Where a plugin has something to do.
enum class PluginType : std::int32_t
{
    Shared = 0,
    Game = 1,
    World = 2
};

struct PluginPrefabContainer
{
    Online::PluginId pluginId = Online::PluginId::UNSUPPORTED;
    Engine::AssetPath<Engine::Template> world;
    Engine::AssetPath<Engine::Template> game;

    // May be empty.
    Engine::AssetPath<Engine::Template> GetPluginPrefabReference(PluginType pluginType) const
    {
        return pluginType == PluginType::Game    ? game
               : pluginType == PluginType::World ? world
                                                 : Engine::AssetPath<Engine::Template>();
    }
};
BOOST_DESCRIBE_STRUCT(PluginPrefabContainer, (), (pluginId, world, game))

// The templates of all plugins: content/lookups/Plugins.json.
struct PluginPrefabIndex
{
    std::vector<PluginPrefabContainer> plugins;

    // None for a plugin that this version of the game doesn't know.
    const PluginPrefabContainer* GetPluginPrefabContainer(Online::PluginId pluginId) const
    {
        const auto found = std::ranges::find(plugins, pluginId, &PluginPrefabContainer::pluginId);
        return found == plugins.end() ? nullptr : &*found;
    }
};
BOOST_DESCRIBE_STRUCT(PluginPrefabIndex, (), (plugins))

} // namespace Vorsk::Shared

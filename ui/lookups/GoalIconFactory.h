#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Sprite.h"
#include "switcher/board/GridItemType.h"

#include <unordered_map>

namespace Vorsk::Shared
{

class GridItemRegistry;
struct GridItemDefinition;

// The pictures of what a level asks for. They are loaded once at the start, so that panels have them at once.
class GoalIconFactory
{
public:
    GoalIconFactory(const GridItemRegistry& registry, Engine::Assets& assets)
        : _registry(registry)
        , _assets(assets)
    {
    }

    // Only the first call loads anything.
    Engine::Task<> LoadAllAssetsAsync();
    // None when it has not been loaded or doesn't exist. Variants that the registry knows show themselves.
    Engine::Asset<Engine::Sprite>
    GetGoalSprite(Switcher::GridItemType type, Switcher::GridColor color,
                  Switcher::GridItemConfig look = Switcher::GridItemConfig::Default) const;
    void ReleaseAllAssets() { _icons.clear(); }

private:
    Engine::Task<> LoadAsync(const GridItemDefinition& definition);

    const GridItemRegistry& _registry;
    Engine::Assets& _assets;
    std::unordered_map<Switcher::GridItemTypeColor, Engine::Asset<Engine::Sprite>> _icons;
    bool _loaded = false;
};

} // namespace Vorsk::Shared

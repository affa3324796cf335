#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "game/views/GridItemExplosionViews.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Engine
{
class ComponentRegistry;
}

namespace Vorsk::Game
{

void AddEffectsPage(Engine::ComponentRegistry& components);

// Shows the effects of a level in the gallery, some at a time with their names, and then explosions as items
// ask for them.
class EffectsPage : public Engine::Component
{
public:
    std::vector<Engine::Ref<Engine::Object>> Places; // a cell wide each
    std::vector<Engine::Ref<Engine::Text>> Names;    // of what plays there
    Engine::Ref<GridItemExplosionPools> Explosions;

    void Construct(Engine::Assets& assets) { _assets = &assets; }
    void OnCreate() override;

private:
    Engine::Task<> RunAsync();
    Engine::Task<> ShowEffectsAsync();
    Engine::Task<> ShowExplosionsAsync();

    Engine::Assets* _assets = nullptr;
};
BOOST_DESCRIBE_STRUCT(EffectsPage, (), (Places, Names, Explosions))

} // namespace Vorsk::Game

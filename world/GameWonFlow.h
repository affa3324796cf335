#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Task.h"

namespace Vorsk::Shared
{
class FastForward;
struct GameToWorldContext;
class GlobalInputHandler;
class IFeatureUnlockManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class LevelAwards;
class WorldPluginManager;
class WorldRewardDelivery;

// Hands out what a won level has brought. All of it is booked already: a tap anywhere hurries it, or leads to
// a short summary, and nothing is lost by it.
class GameWonFlow
{
public:
    GameWonFlow(LevelAwards& awards, WorldPluginManager& plugins, WorldRewardDelivery& rewards,
                const Shared::IFeatureUnlockManager& features, Shared::GlobalInputHandler& input,
                Shared::FastForward& fastForward)
        : _awards(awards)
        , _plugins(plugins)
        , _rewards(rewards)
        , _features(features)
        , _input(input)
        , _fastForward(fastForward)
    {
    }

    // Begins when home is in place. Touches count before that, as the player sees it already.
    Engine::Task<> PlayAsync(const Shared::GameToWorldContext& context, Engine::Task<> homeInPlace);

private:
    // What opens now explains itself in the show.
    bool CanSkip() const;
    Engine::Task<> HandOutAsync(const Shared::GameToWorldContext& context, Engine::Completion<>& skip);

    LevelAwards& _awards;
    WorldPluginManager& _plugins;
    WorldRewardDelivery& _rewards;
    const Shared::IFeatureUnlockManager& _features;
    Shared::GlobalInputHandler& _input;
    Shared::FastForward& _fastForward;
};

} // namespace Vorsk::World

#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Task.h"

namespace Vorsk::Shared
{
class CollectionManager;
struct GameToWorldContext;
class GlobalInputHandler;
class IFeatureUnlockManager;
} // namespace Vorsk::Shared

namespace Vorsk::World
{

class HomeScreenController;
class LevelAwards;
class WorldPluginManager;
class WorldRewardDelivery;

// Hands out what a won level has brought. All of it is booked already: a tap anywhere leads to a short
// summary, and nothing is lost by it.
class GameWonFlow
{
public:
    struct Parties
    {
        LevelAwards& Awards;
        HomeScreenController& Home;
        WorldPluginManager& Plugins;
        WorldRewardDelivery& Rewards;
        Shared::CollectionManager& Collection;
        const Shared::IFeatureUnlockManager& Features;
        Shared::GlobalInputHandler& Input;
    };

    explicit GameWonFlow(const Parties& parties)
        : _with(parties)
    {
    }

    Engine::Task<> PlayAsync(const Shared::GameToWorldContext& context);

private:
    // What opens now explains itself in the show.
    bool CanSkip() const;
    Engine::Task<> HandOutAsync(const Shared::GameToWorldContext& context, Engine::Completion<>& skip);
    Engine::Task<> SummariseAsync();

    const Parties _with;
};

} // namespace Vorsk::World

#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Task.h"
#include "scenes/IPlugin.h"

namespace Vorsk::Shared
{
struct GameToWorldContext;
}

namespace Vorsk::World
{

// A live event that takes part in the home screen. Whoever calls a hook waits until it has ended. The context
// is empty when the player doesn't come from a level.
class IWorldPlugin : public Shared::IPlugin
{
public:
    // What a level has brought is booked, and nothing is shown yet. A component has an OnUpdate of its own.
    virtual Engine::Task<> OnUpdateAsync(const Shared::GameToWorldContext&) { co_return; }
    // A won level is celebrated. Once `skip` is done, the player has seen enough.
    virtual Engine::Task<> OnEventHandout(const Shared::GameToWorldContext&, Engine::Completion<>& /*skip*/)
    {
        co_return;
    }
    // The player may touch the home screen again.
    virtual Engine::Task<> OnPostEventHandout(const Shared::GameToWorldContext&) { co_return; }
    // The event's own popup; ends when it is closed.
    virtual Engine::Task<> OpenModal() { co_return; }
};

} // namespace Vorsk::World

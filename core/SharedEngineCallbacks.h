#pragma once

#include "engine/base/Event.h"

namespace Vorsk::Core
{

// The player leaves the game for another program, or the phone, and comes back. The application raises them.
struct SharedEngineCallbacks
{
    Engine::Event<> OnFocusedLost;
    Engine::Event<> OnFocusedGained;
};

} // namespace Vorsk::Core

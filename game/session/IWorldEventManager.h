#pragma once

#include "online/EventId.h"

namespace Vorsk::Game
{

// The events for which the player collects something in levels, as far as a level asks about them.
class IWorldEventManager
{
public:
    virtual ~IWorldEventManager() = default;

    // He takes part and isn't done yet.
    virtual bool IsParticipating(Shared::Online::EventId eventId) const = 0;
};

} // namespace Vorsk::Game

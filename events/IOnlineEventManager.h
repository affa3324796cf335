#pragma once

#include "engine/base/Task.h"
#include "online/EventId.h"
#include "online/EventRecords.h"

#include <optional>

namespace Vorsk::Shared
{

// The events that run on the server, as far as the way into a level asks about them.
class IOnlineEventManager
{
public:
    virtual ~IOnlineEventManager() = default;

    // The player's part in an event. Nothing when it doesn't run, or without the player.
    virtual std::optional<Online::WorldEventInstanceEntry> Status(Online::EventId eventId) const = 0;
    // The player can still win or lose it. It may also be over, and wait for him to see how it ended.
    virtual bool IsRunning(Online::EventId eventId) const = 0;
    // The server doesn't tell by itself how far others have got, and an event whose time is up may have ended
    // otherwise than the device knows.
    virtual Engine::Task<> Refresh(Online::EventId eventId) = 0;
};

} // namespace Vorsk::Shared

#pragma once

#include "engine/base/Task.h"
#include "online/EventId.h"

namespace Vorsk::Game
{

// Keeps a player in a race although he gives up a level.
class IRaceSave
{
public:
    virtual ~IRaceSave() = default;

    virtual bool CanSaveRace(Shared::Online::EventId id) const = 0;
    // Ends when the player has seen it.
    virtual Engine::Task<> SaveRaceAsync(Shared::Online::EventId id) = 0;
};

} // namespace Vorsk::Game

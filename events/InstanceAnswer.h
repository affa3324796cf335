#pragma once

#include "core/storage/Backend.h"
#include "online/EventRecords.h"

// What the server says of the player's instance of an event.
namespace Vorsk::Shared
{

// Every answer with an instance passes through here. It may come as a record that says that there is none,
// and may tell the end only by its status.
Engine::Task<Online::Result<Online::WorldEventInstanceEntry>>
ForInstance(const Online::ICurrentUser& user,
            Engine::Task<Online::Result<Online::WorldEventInstanceEntry>> call);

bool IsInstance(const Online::WorldEventInstanceEntry& answer);
// Keeps the time of an end that is known.
void MarkAsEnded(Online::WorldEventInstanceEntry& instance);

} // namespace Vorsk::Shared

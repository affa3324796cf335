#pragma once

#include "engine/base/Task.h"
#include "online/PlayerRecords.h"

#include <cstdint>
#include <optional>

namespace Vorsk::Shared
{

// Whose pet the pet levels after the last one are about.
class IEndOfContentTargets
{
public:
    virtual ~IEndOfContentTargets() = default;

    virtual Engine::Task<std::optional<Online::UserProfile>> FindEndOfContentTarget() = 0;
    // Who holds the player's own.
    virtual std::int64_t GetPlayerPetLuredId() const = 0;
};

} // namespace Vorsk::Shared

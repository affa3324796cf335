#pragma once

#include "engine/base/Task.h"
#include "online/PlayerRecords.h"

#include <optional>

namespace Vorsk::Shared
{

// Whose pet the pet levels after the last one are about.
class IEndOfContentTargets
{
public:
    virtual ~IEndOfContentTargets() = default;

    virtual Engine::Task<std::optional<Online::UserProfile>> FindEndOfContentTarget() = 0;
};

} // namespace Vorsk::Shared

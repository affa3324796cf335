#pragma once

#include "engine/base/Event.h"
#include "online/PlayerRecords.h"

#include <optional>

namespace Vorsk::Shared
{

// The player's yard, as far as lives and levels ask about it.
class IPetYard
{
public:
    virtual ~IPetYard() = default;

    // Lives have no end while it is.
    virtual bool IsYardFull() const = 0;
    Engine::Event<> OnYardStateChanged;

    // Whose pet the next rescue or lure level is about.
    virtual std::optional<Online::UserProfile> FindPetSaveTarget() = 0;
    virtual std::optional<Online::UserProfile> FindPetLureTarget() = 0;
};

} // namespace Vorsk::Shared

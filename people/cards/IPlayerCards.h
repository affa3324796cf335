#pragma once

#include "engine/base/Event.h"
#include "online/PlayerRecords.h"

namespace Vorsk::Shared
{

// Opens the card of any player, for screens that show players.
class IPlayerCards
{
public:
    virtual ~IPlayerCards() = default;

    // The player has put somebody on his list, and the card has closed.
    Engine::Event<> OnNewRevengeTarget;

    virtual void Show(Online::UserProfile profile) = 0;
};

} // namespace Vorsk::Shared

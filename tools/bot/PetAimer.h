#pragma once

#include "switcher/simulation/UserInput.h"

#include <optional>

namespace Vorsk::Switcher
{
class ZandorLevel;
}

namespace Vorsk::Bot
{

class SwitcherMatchWeighter;

// The move of a player who aims: it hits what stands next in the pet's way as often as it can. Of moves that
// do so equally well, the weighter's.
std::optional<Switcher::UserInputData> AimForPet(Switcher::ZandorLevel& level,
                                                 const SwitcherMatchWeighter& weighter);

} // namespace Vorsk::Bot

#pragma once

#include "switcher/petboard/ZandorSimulation.h"
#include "switcher/simulation/SwitcherSimulation.h"

namespace Vorsk::Game
{

// None on a level without a pet.
inline Switcher::ZandorSimulation* FindPetSimulation(Switcher::SwitcherSimulation& level)
{
    return dynamic_cast<Switcher::ZandorSimulation*>(level.PetBoard());
}

} // namespace Vorsk::Game

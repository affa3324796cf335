#pragma once

namespace Vorsk::Switcher
{
class ZandorLevel;
}

namespace Vorsk::Bot
{

// Whether the pet gets to its goal when everything on its board is knocked down again and again. A pet that
// does not is held for ever, and no player could have won.
bool CanPetReachGoal(Switcher::ZandorLevel& level);

} // namespace Vorsk::Bot

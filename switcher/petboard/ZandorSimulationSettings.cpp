#include "switcher/petboard/ZandorSimulationSettings.h"

#include "engine/base/Errors.h"
#include "switcher/board/SwitcherSimulationSettings.h"

namespace Vorsk::Switcher
{

ZandorSimulationSettings::ZandorSimulationSettings(const SwitcherSimulationSettings& board,
                                                   const ZandorSimulationValues& values)
    : FixedDeltaTime(board.FixedDeltaTime)
    , ProjectileVelocity(values.projectileVelocity)
    , BoosterDamage(values.boosterDamage)
    , PlayerPetSettings(values.playerPetSettings)
{
    if (!(ProjectileStep() > 0 && ProjectileStep() <= 1))
        throw Engine::ArgumentError("A projectile rises by up to one row of the pet board a tick.",
                                    "projectileVelocity");
}

} // namespace Vorsk::Switcher

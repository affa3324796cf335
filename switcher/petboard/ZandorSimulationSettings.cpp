#include "switcher/petboard/ZandorSimulationSettings.h"

#include "engine/base/Errors.h"
#include "switcher/board/SwitcherSimulationSettings.h"

#include <algorithm>
#include <vector>

namespace Vorsk::Switcher
{

ZandorSimulationSettings::ZandorSimulationSettings(const SwitcherSimulationSettings& board,
                                                   const ZandorSimulationValues& values)
    : FixedDeltaTime(board.FixedDeltaTime)
    , ProjectileVelocity(values.projectileVelocity)
    , ProjectileSpeedInTicks(static_cast<int>(ProjectileVelocity / FixedDeltaTime))
    , BoosterDamage(values.boosterDamage)
    , PlayerPetSettings(values.playerPetSettings)
{
    if (!(ProjectileStep() > 0 && ProjectileStep() <= 1))
        throw Engine::ArgumentError("A projectile rises by up to one row of the pet board a tick.",
                                    "projectileVelocity");
    std::vector<PetCellMoveData> moves(PlayerPetSettings.CellMoveData.begin(),
                                       PlayerPetSettings.CellMoveData.end());
    moves.push_back(PlayerPetSettings.FleeMoveData);
    if (!std::ranges::all_of(moves, [](const PetCellMoveData& move) { return move.moveDuration > 0; }))
        throw Engine::ArgumentError("The pet takes its time to walk.", "moveDuration");
}

} // namespace Vorsk::Switcher

#pragma once

#include "engine/base/Curve.h"
#include "switcher/board/GridCoordinate.h"
#include "switcher/board/LevelData.h"

#include <boost/describe/class.hpp>

#include <array>

namespace Vorsk::Switcher
{

struct SwitcherSimulationSettings;

// A walk of the pet.
struct PetCellMoveData
{
    float moveDuration = 0;                                // seconds
    Engine::Curve movementCurve = Engine::Curve::Linear(); // how far it has come, by the part of the time
    Engine::Curve animationSpeedCurve = Engine::Curve::Constant(1); // for the view
};
BOOST_DESCRIBE_STRUCT(PetCellMoveData, (), (moveDuration, movementCurve, animationSpeedCurve))

struct PlayerPetSimulationSettings
{
    // By the number of cells less 1.
    std::array<PetCellMoveData, 8> CellMoveData{
        {{0.2f}, {0.4f}, {0.6f}, {0.8f}, {1.0f}, {1.2f}, {1.4f}, {1.6f}}};
    PetCellMoveData FleeMoveData{1.8f};
};
BOOST_DESCRIBE_STRUCT(PlayerPetSimulationSettings, (), (CellMoveData, FleeMoveData))

// The tuning values of the pet board as the game's content holds them.
struct ZandorSimulationValues
{
    float projectileVelocity = 15; // in rows of the match-3 board a second
    int boosterDamage = 5;         // what a power-up deals to a cell
    PlayerPetSimulationSettings playerPetSettings{};
};
BOOST_DESCRIBE_STRUCT(ZandorSimulationValues, (), (projectileVelocity, boosterDamage, playerPetSettings))

// The same as the simulation reads them.
struct ZandorSimulationSettings
{
    // A projectile that would skip rows is an error.
    ZandorSimulationSettings(const SwitcherSimulationSettings& board, const ZandorSimulationValues& values);

    float FixedDeltaTime; // shared with the match-3 board
    float ProjectileVelocity;
    int ProjectileSpeedInTicks;
    int BoosterDamage;
    PlayerPetSimulationSettings PlayerPetSettings;

    // How far a projectile rises in a tick: the pet board has two rows for each of the match-3 board.
    float ProjectileStep() const { return 2 * FixedDeltaTime * ProjectileVelocity; }

    // One end of the pet's row is the start, the other the goal.
    static constexpr GridCoordinate GetStartPosition(ZandorModeType mode)
    {
        return {mode == ZandorModeType::Save ? 0 : 8, 1};
    }
    static constexpr GridCoordinate GetGoalPosition(ZandorModeType mode)
    {
        return {mode == ZandorModeType::Save ? 8 : 0, 1};
    }
    // Of the token that a won level rewards.
    static constexpr GridColor GetRewardColor(ZandorModeType mode)
    {
        return mode == ZandorModeType::Save ? GridColor::Blue : GridColor::Red;
    }
    static constexpr bool IsGoalOfAnyMode(GridCoordinate cell)
    {
        return cell == GetGoalPosition(ZandorModeType::Save) || cell == GetGoalPosition(ZandorModeType::Lure);
    }
};

} // namespace Vorsk::Switcher

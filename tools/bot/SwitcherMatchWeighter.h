#pragma once

#include "switcher/board/CellGrid.h"
#include "switcher/items/PowerUpTargets.h"

#include <boost/container/small_vector.hpp>

#include <bitset>

namespace Vorsk::Switcher
{
class PetGrid;
class SwitcherSimulation;
struct MatchFound;
} // namespace Vorsk::Switcher

namespace Vorsk::Bot
{

// Weighs the moves that a player could make by what they hit, create and set off, and by the goals that are
// still open. It reads the board as it is and plays nothing ahead; once the board has changed, take a new
// one.
class SwitcherMatchWeighter
{
public:
    // With the pet board of a rescue or lure level.
    explicit SwitcherMatchWeighter(Switcher::SwitcherSimulation& simulation,
                                   const Switcher::PetGrid* petGrid = nullptr);

    // Never negative.
    int GetWeightOfMatch(const Switcher::MatchFound& match) const;
    bool IsLowMoves() const;

private:
    using Cells = boost::container::small_vector<Switcher::GridCoordinate, 32>; // few moves reach more
    class Area;

    // What a move reaches: cells where it hits obstacles, and cells where it hits what lies under the pieces.
    struct Reach
    {
        Cells HitCells;
        Cells BaseCells;
    };
    Reach GetReachOfPieces(const Switcher::MatchFound& match) const;
    Reach GetReachOfBooster(const Switcher::MatchFound& match) const;
    Reach GetReachOfColorBomb(const Switcher::MatchFound& match) const;
    Area GetAreaOfCombo(Switcher::PowerUpComboType combo, Switcher::GridCoordinate center) const;
    Area GetAreaOfPowerUp(Switcher::GridItemType powerUp, Switcher::GridCoordinate center) const;

    int GetWeightForCell(Switcher::GridCoordinate coordinate, const Switcher::MatchFound& match,
                         Switcher::MissileBookings& hits) const;
    int GetWeightForBoosterBooster(const Switcher::MatchFound& match) const;
    int GetWeightForGoals(const Switcher::MissileBookings& hits) const;
    int GetWeightForPetBoard(const Switcher::MatchFound& match) const;
    bool HasPetTargetAbove(Switcher::GridCoordinate coordinate) const;
    void FindWayOfCuckoos();

    Switcher::SwitcherSimulation& _simulation;
    const Switcher::CellGrid& _grid;
    const Switcher::PetGrid* _petGrid;
    // Cells that have to be cleared for a cuckoo to come down, by their index.
    std::bitset<Switcher::CellGrid::MaxWidth * Switcher::CellGrid::MaxHeight> _isInWayOfCuckoo;
};

} // namespace Vorsk::Bot

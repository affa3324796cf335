#pragma once

#include "switcher/board/GridCoordinate.h"
#include "switcher/items/PowerUpTargets.h"

#include <vector>

namespace Vorsk::Switcher
{
class CellGrid;
class GridItem;
class PetGrid;
class SwitcherSimulation;
struct MatchFound;
} // namespace Vorsk::Switcher

namespace Vorsk::Bot
{

// Weighs the moves that a player could make by what they hit, create and set off, and by the goals that are
// still open. It reads the board as it is and plays nothing ahead.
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
    // What a move reaches: cells where it hits obstacles, and cells where it hits what lies under the pieces.
    struct Reach
    {
        std::vector<Switcher::GridCoordinate> Cells;
        std::vector<Switcher::GridCoordinate> BaseCells;
    };
    Reach GetReachOfPieces(const Switcher::MatchFound& match) const;
    Reach GetReachOfBooster(const Switcher::MatchFound& match) const;
    Reach GetReachOfColorBomb(const Switcher::MatchFound& match) const;
    bool IsOnBoard(Switcher::GridCoordinate cell) const;

    int GetWeightForCell(Switcher::GridCoordinate coordinate, const Switcher::MatchFound& match,
                         Switcher::MissileBookings& hits) const;
    int GetPushDownForCell(Switcher::GridCoordinate coordinate) const;
    int GetWeightForBoosterBooster(const Switcher::MatchFound& match) const;
    int GetWeightForGoals(const Switcher::MissileBookings& hits) const;
    int GetWeightForPetBoard(const Switcher::MatchFound& match) const;
    bool HasPetTargetAbove(Switcher::GridCoordinate coordinate) const;

    Switcher::SwitcherSimulation& _simulation;
    const Switcher::CellGrid& _grid;
    const Switcher::PetGrid* _petGrid;
};

} // namespace Vorsk::Bot

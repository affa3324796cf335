#include "tools/bot/PetAimer.h"

#include "switcher/board/PossibleMoves.h"
#include "switcher/items/PetSpace.h"
#include "switcher/petboard/ZandorLevel.h"
#include "tools/bot/SwitcherMatchWeighter.h"

#include <algorithm>
#include <cstdlib>

namespace Vorsk::Bot
{

using namespace Switcher;

namespace
{

constexpr int pathRow = 1;

struct Target
{
    int Column = 0; // of the match-3 board
    GridColor Color = GridColor::None;
    bool IsShield = false; // wants its colour from anywhere
};

Target FindTarget(ZandorLevel& level)
{
    const PlayerPetItem& pet = level.PetBoard.GetPlayerPetManager().PlayerPet();
    GridCoordinate place(pet.GetCoordinate().X, pathRow);
    for (; const PetCell* cell = level.PetGrid.Get(place); place = place + pet.GetDirection())
    {
        const ZandorItem* item = cell->GetLowestTarget();
        const bool isShielded = cell->Above && cell->Above->Type == PetItemType::BasicShield;
        if (isShielded && (item || cell->Below))
            return {PetSpaceMirror - place.X, cell->Above->Color, true};
        if (item)
            return {PetSpaceMirror - place.X,
                    item->Type == PetItemType::WoodenBox ? item->Color : GridColor::None};
        if (cell->Below)
            break;
    }
    return {PetSpaceMirror - place.X};
}

// About how many hits reach the target, now and later. All numbers come from trying them out.
class Aim
{
public:
    explicit Aim(ZandorLevel& level)
        : _grid(level.Grid)
        , _target(FindTarget(level))
    {
    }

    double CountHits(const MatchFound& move) const
    {
        return move.mType == MatchingType::Pieces ? CountHitsOfPieces(move) : CountHitsOfPowerUps(move);
    }

private:
    double CountHitsOfPieces(const MatchFound& move) const
    {
        const auto isInColumn = [this](GridCoordinate cell)
        { return _target.IsShield || cell.X == _target.Column; };
        const bool hasColor = _target.Color == GridColor::None || _target.Color == move.colorOfMatch;
        const auto hits =
            std::ranges::count_if(move.coordinatesInvolved, isInColumn) + isInColumn(move.second);
        return (hasColor ? static_cast<double>(hits) : 0) + Promise(move.itemTypeCreated, move.second);
    }

    double CountHitsOfPowerUps(const MatchFound& move) const
    {
        const GridItem* first = _grid.GetItem(move.first);
        const GridItem* second = _grid.GetItem(move.second);
        if (first == second)
            return first ? Blast(first->Type, move.first) : 0;
        const double hits = first && first->IsPowerUp() ? Blast(first->Type, move.second) : 0;
        if (!second || !second->IsPowerUp())
            return hits;
        constexpr double gainOfCombo = 1.5;
        return hits > 0 ? gainOfCombo * (hits + Blast(second->Type, move.second))
                        : Blast(second->Type, move.first);
    }

    double Blast(GridItemType powerUp, GridCoordinate cell) const
    {
        const int distance = std::abs(cell.X - _target.Column);
        switch (powerUp)
        {
        case GridItemType::LineblastVertical:
            return distance == 0 ? _grid.Height() + 20 : 0.5;
        case GridItemType::LineblastHorizontal:
            return 1;
        case GridItemType::Bomb:
            return distance <= 2 ? 5 : 0.2;
        case GridItemType::Missile:
            return distance == 0 ? 8 : 5;
        case GridItemType::Colorbomb:
            return 8;
        default:
            return 0;
        }
    }

    // Of a power-up that is made now and set off later.
    double Promise(GridItemType powerUp, GridCoordinate cell) const
    {
        const int distance = std::abs(cell.X - _target.Column);
        switch (powerUp)
        {
        case GridItemType::LineblastVertical:
            return distance == 0 ? 16 : distance == 1 ? 12 : 2;
        case GridItemType::LineblastHorizontal:
            return 1;
        case GridItemType::Bomb:
            return distance <= 2 ? 4 : 1.5;
        case GridItemType::Missile:
            return 4.5;
        case GridItemType::Colorbomb:
            return 14;
        default:
            return 0;
        }
    }

    const CellGrid& _grid;
    Target _target;
};

} // namespace

std::optional<UserInputData> AimForPet(ZandorLevel& level, const SwitcherMatchWeighter& weighter)
{
    constexpr double pointsPerHit = 5000;
    constexpr int mostPoints = 5000; // a move that wins counts for no more
    const Aim aim(level);
    std::vector<MatchFound> moves = level.Simulation.PossibleSwaps();
    std::ranges::copy(FindPossibleTaps(level.Grid), std::back_inserter(moves));
    const auto weigh = [&](const MatchFound& move)
    { return pointsPerHit * aim.CountHits(move) + std::min(mostPoints, weighter.GetWeightOfMatch(move)); };
    const auto best = std::ranges::max_element(moves, {}, weigh);
    if (best == moves.end())
        return std::nullopt;
    const auto type = best->first == best->second ? UserInputType::Tap : UserInputType::Swipe;
    return UserInputData{type, best->first, best->second};
}

} // namespace Vorsk::Bot

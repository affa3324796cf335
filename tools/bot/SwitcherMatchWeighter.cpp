#include "tools/bot/SwitcherMatchWeighter.h"

#include "switcher/items/BombExplosionPatterns.h"
#include "switcher/items/FireworkGridItem.h"
#include "switcher/items/Goals.h"
#include "switcher/items/ItemReactions.h"
#include "switcher/items/MusicBoxGridItem.h"
#include "switcher/items/PetSpace.h"
#include "switcher/items/WalnutGridItem.h"
#include "switcher/petboard/PetGrid.h"
#include "switcher/petboard/ZandorItem.h"
#include "switcher/simulation/SwitcherSimulation.h"
#include "tools/bot/BotScore.h"

#include <algorithm>
#include <span>

namespace Vorsk::Bot
{

using namespace Switcher;

namespace
{

bool IsTap(const MatchFound& match)
{
    return match.first == match.second;
}

bool CanBeHit(const GridItem& item, const MatchFound& match)
{
    if (item.CantBeHit())
        return false;
    const bool anyColor = match.colorOfMatch == GridColor::None;
    switch (item.Type)
    {
    case GridItemType::Box:
        return item.Color == GridColor::None || anyColor || match.colorOfMatch == item.Color;
    case GridItemType::Stone:
    case GridItemType::PetBox:
        return match.mType == MatchingType::Booster;
    case GridItemType::Walnut:
        return anyColor || static_cast<const WalnutGridItem&>(item).Health < 2;
    case GridItemType::Firework:
        return item.Color == GridColor::None || GetHead(static_cast<const FireworkGridItem&>(item))
                                                        .ColorHealth.at(static_cast<int>(item.Color)) > 0;
    case GridItemType::MusicBox:
        return !static_cast<const MusicBoxGridItem&>(item).Disabled;
    default:
        return true;
    }
}

int GetWeightForBoosterCreation(const MatchFound& match)
{
    if (match.mType != MatchingType::Pieces)
        return 0;
    switch (match.itemTypeCreated)
    {
    case GridItemType::Colorbomb:
        return BotScore::CreateColorBomb;
    case GridItemType::Bomb:
        return BotScore::CreateBomb;
    case GridItemType::Missile:
        return BotScore::CreateMissile;
    case GridItemType::LineblastHorizontal:
    case GridItemType::LineblastVertical:
        return BotScore::CreateLineBlast;
    default:
        return 0;
    }
}

// Cells around a place, each once.
class Area
{
public:
    Area() { Cells.reserve(32); } // few are larger

    void Add(GridCoordinate cell)
    {
        if (std::ranges::find(Cells, cell) == Cells.end())
            Cells.push_back(cell);
    }
    void AddCross(GridCoordinate center)
    {
        for (const GridCoordinate cell : {center, center.Up(), center.Down(), center.Left(), center.Right()})
            Add(cell);
    }
    void AddRings(GridCoordinate center, std::size_t count)
    {
        for (const std::span<const GridCoordinate> ring :
             std::span(BombExplosionPatterns::Rings).first(count))
            for (const GridCoordinate offset : ring)
                Add(center + offset);
    }
    void AddRow(const CellGrid& grid, int y)
    {
        for (int x = 0; x < grid.Width(); ++x)
            Add({x, y});
    }
    void AddColumn(const CellGrid& grid, int x)
    {
        for (int y = 0; y < grid.Height(); ++y)
            Add({x, y});
    }

    std::vector<GridCoordinate> Cells;
};

Area GetAreaOfCombo(const CellGrid& grid, PowerUpComboType combo, GridCoordinate center)
{
    Area area;
    switch (combo)
    {
    case PowerUpComboType::MissileMissile:
    case PowerUpComboType::BombMissile:
    case PowerUpComboType::LineblastMissile:
        area.AddCross(center);
        break;
    case PowerUpComboType::LineblastLineblast:
        area.AddRow(grid, center.Y);
        area.AddColumn(grid, center.X);
        break;
    case PowerUpComboType::LineblastBomb:
        for (const int offset : {-1, 0, 1})
        {
            area.AddRow(grid, center.Y + offset);
            area.AddColumn(grid, center.X + offset);
        }
        break;
    case PowerUpComboType::BombBomb:
        area.AddRings(center, 3);
        break;
    default:
        break;
    }
    return area;
}

Area GetAreaOfPowerUp(const CellGrid& grid, GridItemType powerUp, GridCoordinate center)
{
    Area area;
    switch (powerUp)
    {
    case GridItemType::Bomb:
        area.AddRings(center, 2);
        break;
    case GridItemType::Missile:
        area.AddCross(center);
        break;
    case GridItemType::LineblastHorizontal:
        area.AddRow(grid, center.Y);
        break;
    case GridItemType::LineblastVertical:
        area.AddColumn(grid, center.X);
        break;
    default:
        break;
    }
    return area;
}

} // namespace

SwitcherMatchWeighter::SwitcherMatchWeighter(SwitcherSimulation& simulation, const PetGrid* petGrid)
    : _simulation(simulation)
    , _grid(simulation.Grid())
    , _petGrid(petGrid)
{
}

bool SwitcherMatchWeighter::IsLowMoves() const
{
    return _simulation.Moves().Amount() <= BotScore::LowMoves;
}

int SwitcherMatchWeighter::GetWeightOfMatch(const MatchFound& match) const
{
    const Reach reach =
        match.mType == MatchingType::Pieces ? GetReachOfPieces(match) : GetReachOfBooster(match);
    MissileBookings hits;
    int weight = 0;
    for (const GridCoordinate cell : reach.Cells)
        weight += GetWeightForCell(cell, match, hits) + GetPushDownForCell(cell);
    for (const GridCoordinate coordinate : reach.BaseCells)
        if (const GridCell* cell = _grid.Get(coordinate); cell && cell->Base)
            weight += BotScore::GoalHitBase;
    return weight + GetWeightForBoosterBooster(match) + GetWeightForBoosterCreation(match) +
           (_petGrid ? GetWeightForPetBoard(match) : GetWeightForGoals(hits));
}

// --- What a move reaches

bool SwitcherMatchWeighter::IsOnBoard(GridCoordinate cell) const
{
    const GridCell* found = _grid.Get(cell);
    return found && !found->NotTargetable();
}

SwitcherMatchWeighter::Reach SwitcherMatchWeighter::GetReachOfPieces(const MatchFound& match) const
{
    const std::vector<GridCoordinate>& matched = match.coordinatesInvolved;
    Area area;
    for (const GridCoordinate cell : matched)
        for (const GridCoordinate neighbour : {cell.Up(), cell.Down(), cell.Left(), cell.Right()})
            area.Add(neighbour);
    area.Add(match.second);
    std::erase_if(area.Cells, [&](GridCoordinate cell)
                  { return !IsOnBoard(cell) || std::ranges::find(matched, cell) != matched.end(); });

    Reach reach{std::move(area.Cells), matched};
    reach.BaseCells.push_back(match.second);
    return reach;
}

SwitcherMatchWeighter::Reach SwitcherMatchWeighter::GetReachOfBooster(const MatchFound& match) const
{
    const GridItem* first = _grid.GetItem(match.first);
    const GridItem* second = _grid.GetItem(match.second);
    if (!first)
        return {};
    const bool isCombo = !IsTap(match) && first->IsPowerUp() && second && second->IsPowerUp();
    if (!isCombo && first->Type == GridItemType::Colorbomb)
        return GetReachOfColorBomb(match);

    Area area = isCombo ? GetAreaOfCombo(_grid, GetPowerUpCombo(first->Type, second->Type), match.second)
                        : GetAreaOfPowerUp(_grid, first->Type, match.second);
    std::erase_if(area.Cells, [&](GridCoordinate cell) { return !IsOnBoard(cell); });
    return {area.Cells, area.Cells};
}

SwitcherMatchWeighter::Reach SwitcherMatchWeighter::GetReachOfColorBomb(const MatchFound& match) const
{
    const GridItem* other = IsTap(match) ? nullptr : _grid.GetItem(match.second);
    Area area;
    Area base;
    for (const GridCoordinate piece :
         GetCoordinateOfPiecesWithColor(_grid, other ? other->Color : GetMostCommonColor(_grid)))
    {
        area.AddCross(piece);
        base.Add(piece);
    }
    const auto isOutside = [&](GridCoordinate cell) { return !IsOnBoard(cell); };
    std::erase_if(area.Cells, isOutside);
    std::erase_if(base.Cells, isOutside);
    return {std::move(area.Cells), std::move(base.Cells)};
}

// --- What that is worth

int SwitcherMatchWeighter::GetWeightForCell(GridCoordinate coordinate, const MatchFound& match,
                                            MissileBookings& hits) const
{
    const GridCell& cell = *_grid.Get(coordinate);
    const GridItem* target = cell.Overlay ? cell.Overlay : cell.Item;
    if (!target)
        return 0;
    if (!cell.Overlay && !target->IsBlocker())
        return target->Type == GridItemType::Piece && _simulation.CanBeCollected(target->Color)
                   ? BotScore::CollectionHit
                   : 0;
    if (!CanBeHit(*target, match))
        return 0;

    ++hits[target];
    int weight = BotScore::GoalHit + coordinate.Y / 3;
    if (target->Type == GridItemType::Box && target->Color != GridColor::None)
        weight += BotScore::ColorBoxHit;
    if (target->Type == GridItemType::Firework)
        weight += BotScore::FireworkBoxHit;
    return weight;
}

// What lies below a cuckoo has to go for it to come down.
int SwitcherMatchWeighter::GetPushDownForCell(GridCoordinate coordinate) const
{
    const GridCell& cell = *_grid.Get(coordinate);
    const auto isCuckoo = [](const GridCell* above)
    { return above && above->Item && above->Item->IsPushDownBlocker(); };
    if (isCuckoo(_grid.Get(coordinate.Up())) && (cell.Overlay || cell.Item))
        return BotScore::PushDownScore;
    for (int y = coordinate.Y + 1; y < _grid.Height(); ++y)
    {
        const GridCell* above = _grid.Get(coordinate.X, y);
        if (above->Overlay)
            return 0;
        if (isCuckoo(above))
            return BotScore::PushDownScore;
    }
    return 0;
}

int SwitcherMatchWeighter::GetWeightForBoosterBooster(const MatchFound& match) const
{
    const bool isBooster = match.mType == MatchingType::Booster;
    if (isBooster && IsTap(match))
        return 0;
    const GridItem* first = _grid.GetItem(match.first);
    const GridItem* second = _grid.GetItem(match.second);
    if (isBooster && first && first->IsPowerUp() && second && second->IsPowerUp())
        switch (GetPowerUpCombo(first->Type, second->Type))
        {
        case PowerUpComboType::MissileMissile:
            return IsLowMoves() ? BotScore::MissileMissileOnLowMoves : BotScore::MissileMissile;
        case PowerUpComboType::ColorbombColorbomb:
        case PowerUpComboType::ColorbombMissile:
            return BotScore::ColorBombMissile;
        case PowerUpComboType::ColorbombBomb:
        case PowerUpComboType::ColorbombLineblast:
            return BotScore::ColorBombLine;
        case PowerUpComboType::BombMissile:
        case PowerUpComboType::LineblastMissile:
            return BotScore::BombMissile;
        default:
            return 0;
        }
    if (!first || first->Type != GridItemType::Missile)
        return 0;
    return IsLowMoves() ? BotScore::MissileOnLowMoves : BotScore::Missile;
}

int SwitcherMatchWeighter::GetWeightForGoals(const MissileBookings& hits) const
{
    const auto finished = static_cast<int>(
        std::ranges::count_if(hits, [&](const auto& hit) { return IsItemOverbooked(*hit.first, hits); }));
    const bool isWon = finished >= _simulation.GetGoalsHandler().RemainingGoals();
    return finished * BotScore::GoalRemoved + (isWon ? BotScore::GameWon : 0);
}

// Every piece that leaves fires up its column of the pet board, and a line blast goes on into it.
int SwitcherMatchWeighter::GetWeightForPetBoard(const MatchFound& match) const
{
    if (match.mType == MatchingType::Pieces)
        return BotScore::PetProjectileHit *
               static_cast<int>(std::ranges::count_if(match.coordinatesInvolved, [this](GridCoordinate cell)
                                                      { return HasPetTargetAbove(cell); }));
    const GridItem* first = _grid.GetItem(match.first);
    if (IsTap(match) || !first || first->Type != GridItemType::LineblastVertical ||
        !HasPetTargetAbove(match.first))
        return 0;
    return _grid.Height() * BotScore::PetProjectileHit + BotScore::PetLineBlastHit;
}

bool SwitcherMatchWeighter::HasPetTargetAbove(GridCoordinate coordinate) const
{
    const int column = ConvertToPetSpaceAbsolute(coordinate).X;
    const auto canBeHit = [](const ZandorItem* item) { return item && item->CanBeHit(); };
    for (int y = 0; y < _petGrid->Height(); ++y)
        if (const PetCell* cell = _petGrid->Get(column, y);
            cell && std::ranges::any_of(cell->PathItems, canBeHit))
            return true;
    return false;
}

} // namespace Vorsk::Bot

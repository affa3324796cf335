/*
 * Scores one possible move on the current board. The move is first turned into a reach, the cells
 * where it hits items and those where it hits bases. Each hit cell is weighed by what stands on
 * it, while the hits on every item are counted; that count then shows which goals the move would
 * finish. Fixed bonuses for power-ups set off or created are added, and with a pet board its
 * targets take the place of the goals. The ways of cuckoos are worked out once, in the
 * constructor.
 */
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
    // A tap is stored as a move from a cell onto itself.
    return match.first == match.second;
}

// The item's own refusal comes first, then the rules of its type. A match without a colour passes
// each colour test here, and a type that isn't listed can be hit by whatever reaches it.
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
    // With a health of 2 or more a walnut yields only to a match without a colour; at 1 any match
    // will do.
    case GridItemType::Walnut:
        return anyColor || static_cast<const WalnutGridItem&>(item).Health < 2;
    // The health for each colour is kept by the head, so it is asked instead of the item that was
    // hit. Once the count for the item's colour is down to 0, further hits are worth nothing.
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

} // namespace

// Cells of the board, each once.
class SwitcherMatchWeighter::Area
{
public:
    explicit Area(const CellGrid& grid)
        : _grid(grid)
    {
    }

    // Take must come last: it marks the cell, and only a cell that the grid has may be turned into
    // an index. Cells beyond the edge are dropped here, so the shapes below needn't care about
    // borders.
    void Add(GridCoordinate cell)
    {
        const GridCell* found = _grid.Get(cell);
        if (found && !found->NotTargetable() && Take(cell))
            Held.push_back(cell);
    }
    // A cell of the board that doesn't belong to the area.
    void LeaveOut(GridCoordinate cell) { Take(cell); }
    void AddCross(GridCoordinate center)
    {
        for (const GridCoordinate cell : {center, center.Up(), center.Down(), center.Left(), center.Right()})
            Add(cell);
    }
    // The count must not exceed the number of rings in the pattern, as first() doesn't check it.
    void AddRings(GridCoordinate center, std::size_t count)
    {
        for (const std::span<const GridCoordinate> ring :
             std::span(BombExplosionPatterns::Rings).first(count))
            for (const GridCoordinate offset : ring)
                Add(center + offset);
    }
    void AddRow(int y)
    {
        for (int x = 0; x < _grid.Width(); ++x)
            Add({x, y});
    }
    void AddColumn(int x)
    {
        for (int y = 0; y < _grid.Height(); ++y)
            Add({x, y});
    }

    Cells Held;

private:
    // Marks a cell and answers whether it was free before. Nothing is checked here, so the cell
    // has to lie on the board, also when it comes through LeaveOut.
    bool Take(GridCoordinate cell)
    {
        // This is a proxy of the bitset and not a bool: writing to it changes the set, so the old
        // value has to be read first.
        auto isTaken = _isTaken[cell.GetIndex(_grid.Width())];
        const bool wasFree = !isTaken;
        isTaken = true;
        return wasFree;
    }

    const CellGrid& _grid;
    std::bitset<CellGrid::MaxWidth * CellGrid::MaxHeight> _isTaken;
};

// The simulation, its grid and the pet grid are kept by reference or pointer and must outlive the
// weighter.
SwitcherMatchWeighter::SwitcherMatchWeighter(SwitcherSimulation& simulation, const PetGrid* petGrid)
    : _simulation(simulation)
    , _grid(simulation.Grid())
    , _petGrid(petGrid)
{
    FindWayOfCuckoos();
}

bool SwitcherMatchWeighter::IsLowMoves() const
{
    return _simulation.Moves().Amount() <= BotScore::LowMoves;
}

int SwitcherMatchWeighter::GetWeightOfMatch(const MatchFound& match) const
{
    const Reach reach =
        match.mType == MatchingType::Pieces ? GetReachOfPieces(match) : GetReachOfBooster(match);
    // Filled by GetWeightForCell and read by GetWeightForGoals, so the goals can be weighed only
    // after the loop over the cells.
    MissileBookings hits;
    int weight = 0;
    // The bonus for the way of a cuckoo counts even where the cell itself is worth nothing, for
    // instance with a plain piece on it.
    for (const GridCoordinate cell : reach.HitCells)
        weight += GetWeightForCell(cell, match, hits) +
                  (_isInWayOfCuckoo[cell.GetIndex(_grid.Width())] ? BotScore::PushDownScore : 0);
    // These cells may come straight from the match without passing through Area, hence the test
    // for null.
    for (const GridCoordinate coordinate : reach.BaseCells)
        if (const GridCell* cell = _grid.Get(coordinate); cell && cell->Base)
            weight += BotScore::GoalHitBase;
    return weight + GetWeightForBoosterBooster(match) + GetWeightForBoosterCreation(match) +
           (_petGrid ? GetWeightForPetBoard(match) : GetWeightForGoals(hits));
}

// --- What a move reaches

SwitcherMatchWeighter::Reach SwitcherMatchWeighter::GetReachOfPieces(const MatchFound& match) const
{
    const std::vector<GridCoordinate>& matched = match.coordinatesInvolved;
    Area area(_grid);
    // The matched cells are marked before the crosses are laid, so that only their neighbours are
    // hit. Three in a row on an open board reach 3 cells above, 3 below and 1 at each end, 8 in
    // all.
    for (const GridCoordinate cell : matched)
        area.LeaveOut(cell);
    for (const GridCoordinate cell : matched)
        area.AddCross(cell);
    area.Add(match.second);

    Reach reach{std::move(area.Held), {matched.begin(), matched.end()}};
    reach.BaseCells.push_back(match.second);
    return reach;
}

SwitcherMatchWeighter::Reach SwitcherMatchWeighter::GetReachOfBooster(const MatchFound& match) const
{
    const GridItem* first = _grid.GetItem(match.first);
    const GridItem* second = _grid.GetItem(match.second);
    if (!first)
        return {};
    // Only a swap of two power-ups is a combo. Otherwise the first item alone decides the reach,
    // whatever it is swapped with.
    const bool isCombo = !IsTap(match) && first->IsPowerUp() && second && second->IsPowerUp();
    if (!isCombo && first->Type == GridItemType::Colorbomb)
        return GetReachOfColorBomb(match);

    // The centre is the cell where the swapped item lands; for a tap that is the cell it already
    // stands on.
    const Area area = isCombo ? GetAreaOfCombo(GetPowerUpCombo(first->Type, second->Type), match.second)
                              : GetAreaOfPowerUp(first->Type, match.second);
    return {area.Held, area.Held};
}

SwitcherMatchWeighter::Reach SwitcherMatchWeighter::GetReachOfColorBomb(const MatchFound& match) const
{
    // A swap clears the colour of the other item. A tap, or a swap with an empty cell, falls back
    // to the most common colour.
    const GridItem* other = IsTap(match) ? nullptr : _grid.GetItem(match.second);
    Area area(_grid);
    Area base(_grid);
    for (const GridCoordinate piece :
         GetCoordinateOfPiecesWithColor(_grid, other ? other->Color : GetMostCommonColor(_grid)))
    {
        area.AddCross(piece);
        base.Add(piece);
    }
    return {std::move(area.Held), std::move(base.Held)};
}

SwitcherMatchWeighter::Area SwitcherMatchWeighter::GetAreaOfCombo(PowerUpComboType combo,
                                                                  GridCoordinate center) const
{
    Area area(_grid);
    switch (combo)
    {
    // Only the cross around the start is counted. Where the missiles fly to is not part of the
    // reach; their worth lies in the fixed bonus of GetWeightForBoosterBooster.
    case PowerUpComboType::MissileMissile:
    case PowerUpComboType::BombMissile:
    case PowerUpComboType::LineblastMissile:
        area.AddCross(center);
        break;
    case PowerUpComboType::LineblastLineblast:
        area.AddRow(center.Y);
        area.AddColumn(center.X);
        break;
    // On a 9 by 9 board, away from the edge, three rows and three columns make 27 + 27 - 9 = 45
    // cells, since Area takes the crossings once.
    case PowerUpComboType::LineblastBomb:
        for (const int offset : {-1, 0, 1})
        {
            area.AddRow(center.Y + offset);
            area.AddColumn(center.X + offset);
        }
        break;
    case PowerUpComboType::BombBomb:
        area.AddRings(center, 3);
        break;
    // Combos with a colour bomb end up here and reach no cells. GetWeightForBoosterBooster gives
    // them a fixed bonus instead.
    default:
        break;
    }
    return area;
}

SwitcherMatchWeighter::Area SwitcherMatchWeighter::GetAreaOfPowerUp(GridItemType powerUp,
                                                                    GridCoordinate center) const
{
    Area area(_grid);
    switch (powerUp)
    {
    case GridItemType::Bomb:
        area.AddRings(center, 2);
        break;
    case GridItemType::Missile:
        area.AddCross(center);
        break;
    case GridItemType::LineblastHorizontal:
        area.AddRow(center.Y);
        break;
    case GridItemType::LineblastVertical:
        area.AddColumn(center.X);
        break;
    default:
        break;
    }
    return area;
}

// --- What that is worth

int SwitcherMatchWeighter::GetWeightForCell(GridCoordinate coordinate, const MatchFound& match,
                                            MissileBookings& hits) const
{
    // Not null, because Area::Add keeps only cells that the grid has.
    const GridCell& cell = *_grid.Get(coordinate);
    // An overlay shields the item below it, so it alone is weighed.
    const GridItem* target = cell.Overlay ? cell.Overlay : cell.Item;
    if (!target)
        return 0;
    // Something that blocks nothing is worth points only as a piece of a colour still to be
    // collected, and it isn't entered in the hits.
    if (!cell.Overlay && !target->IsBlocker())
        return target->Type == GridItemType::Piece && _simulation.CanBeCollected(target->Color)
                   ? BotScore::CollectionHit
                   : 0;
    if (!CanBeHit(*target, match))
        return 0;

    // Counted by item and not by cell: if several reached cells hold the same item, its hits add
    // up.
    ++hits[target];
    // Higher rows are worth slightly more. By whole division rows 0 to 2 add nothing, 3 to 5 add 1
    // and 6 to 8 add 2.
    int weight = BotScore::GoalHit + coordinate.Y / 3;
    if (target->Type == GridItemType::Box && target->Color != GridColor::None)
        weight += BotScore::ColorBoxHit;
    if (target->Type == GridItemType::Firework)
        weight += BotScore::FireworkBoxHit;
    return weight;
}

// Goes down each column and carries along whether a cuckoo above has an open way. With a cuckoo at
// row 5 and an overlay at row 3, rows 4 and 3 are marked; rows 2 to 0 are not, as the overlay
// stops the way. The top row has nothing above it and stays unmarked.
void SwitcherMatchWeighter::FindWayOfCuckoos()
{
    for (int x = 0; x < _grid.Width(); ++x)
    {
        bool isOpenToCuckoo = false;
        for (int y = _grid.Height() - 2; y >= 0; --y)
        {
            const GridCell& cell = *_grid.Get(x, y);
            const GridCell& above = *_grid.Get(x, y + 1);
            const bool isCuckooAbove = above.Item && above.Item->IsPushDownBlocker();
            isOpenToCuckoo = !above.Overlay && (isCuckooAbove || isOpenToCuckoo);
            // The second part is for a cuckoo that is itself under an overlay: the cell right
            // below it still counts if something is in it.
            _isInWayOfCuckoo[GridCoordinate(x, y).GetIndex(_grid.Width())] =
                isOpenToCuckoo || (isCuckooAbove && (cell.Overlay || cell.Item));
        }
    }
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
    // Matches of pieces get here too, as do boosters swapped with something that is no power-up.
    // The bonus needs a missile at the first cell of the move.
    if (!first || first->Type != GridItemType::Missile)
        return 0;
    return IsLowMoves() ? BotScore::MissileOnLowMoves : BotScore::Missile;
}

int SwitcherMatchWeighter::GetWeightForGoals(const MissileBookings& hits) const
{
    // Each item counts once, however many hits it took, and stands for one goal. With 3 goals
    // left, 3 such items add the bonus for a won game.
    const auto finished = static_cast<int>(
        std::ranges::count_if(hits, [&](const auto& hit) { return IsItemOverbooked(*hit.first, hits); }));
    const bool isWon = finished >= _simulation.GetGoalsHandler().RemainingGoals();
    return finished * BotScore::GoalRemoved + (isWon ? BotScore::GameWon : 0);
}

// Every piece that leaves fires up its column of the pet board, and a line blast goes on into it.
int SwitcherMatchWeighter::GetWeightForPetBoard(const MatchFound& match) const
{
    // Four matched pieces of which three have a target in their column give three times the score
    // of a projectile.
    if (match.mType == MatchingType::Pieces)
        return BotScore::PetProjectileHit *
               static_cast<int>(std::ranges::count_if(match.coordinatesInvolved, [this](GridCoordinate cell)
                                                      { return HasPetTargetAbove(cell); }));
    const GridItem* first = _grid.GetItem(match.first);
    if (IsTap(match) || !first || first->Type != GridItemType::LineblastVertical ||
        !HasPetTargetAbove(match.first))
        return 0;
    // The blast is valued like a projectile from every row of the board, plus its own bonus.
    return _grid.Height() * BotScore::PetProjectileHit + BotScore::PetLineBlastHit;
}

// Only the column matters, at whatever height the target is. Needs a pet grid, which
// GetWeightOfMatch makes sure of before it asks for the pet board.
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

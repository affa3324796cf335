/*
 * Chooses what power-ups aim at: a cell for a missile, alone or with a carried power-up, and a
 * colour with its pieces for a colour bomb. For a missile, each targetable cell is scored by the
 * items that a hit there would reach, weighing open goals, missiles already booked and items that
 * have to come down. One of the best cells is then drawn at random. Bookings are counted per item
 * and are read here but not changed, so the caller has to keep them up to date.
 */
#include "switcher/items/PowerUpTargets.h"

#include "core/Random.h"
#include "switcher/board/BoardQueries.h"
#include "switcher/board/CellGrid.h"
#include "switcher/items/BombExplosionPatterns.h"
#include "switcher/items/ColorBombGridItem.h"
#include "switcher/items/Goals.h"
#include "switcher/items/IInteractionContext.h"
#include "switcher/items/ItemReactions.h"
#include "switcher/items/MusicBoxGridItem.h"

#include <algorithm>
#include <array>
#include <limits>
#include <map>
#include <span>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

// Kept far apart so that they outrank the small points. A finishing hit that wastes three
// power-ups still gets 25 + 10,000 - 750 = 9,275, and a goal hit that wastes one, at -225, beats a
// hit that misses the goals.
constexpr int completesGoals = 10'000;
constexpr int missesGoals = -2'000;
constexpr int wastesPowerUp = -250;

void AddAffected(const CellGrid& grid, GridCoordinate coordinate, AffectedItems& items)
{
    const GridCell* cell = grid.Get(coordinate);
    if (!cell)
        return;
    const auto isStaying = [](const GridItem* item)
    { return item && !item->IsStateSet(GridItemState::MarkedForRemoval); };
    // An overlay that stays takes the hit alone. If it can't be targeted, the cell adds nothing,
    // even with a goal item beneath it.
    if (isStaying(cell->Overlay))
    {
        if (IsTargetable(cell->Overlay->Type))
            items.push_back(cell->Overlay);
        return;
    }
    if (isStaying(cell->Item))
        items.push_back(cell->Item);
    if (isStaying(cell->Base) && (!cell->Item || cell->Item->WillBaseBeHit()))
        items.push_back(cell->Base);
}

bool IsPushDownGoal(const Goal& goal)
{
    return goal.Type == GridItemType::Cuckoo;
}

// A push-down goal is met by coming down and not by a hit, so it matches no item here. A box goal
// with AllColors takes boxes of any colour; otherwise the colours must be equal.
bool IsWantedBy(const Goal& goal, const GridItem& item)
{
    return !IsPushDownGoal(goal) && goal.Type == item.Type &&
           (goal.Color == item.Color ||
            (goal.Type == GridItemType::Box && goal.Color == GridColor::AllColors));
}

// Weighs the cells for one choice of a missile's target.
class MissileTargetScorer
{
public:
    MissileTargetScorer(const IInteractionContext& context, const CellGrid& grid,
                        const std::vector<Goal>& goals, const MissileBookings& missiles,
                        const std::vector<GridItemType>& flying)
        : _context(context)
        , _grid(grid)
        , _goals(goals)
        , _missiles(missiles)
        , _flying(flying)
    {
        // Without such a goal the lists stay empty, and the push-down terms drop out of the score.
        if (std::ranges::none_of(goals, IsPushDownGoal))
            return;
        // Rows run in the outer loop so that each column's list comes out ascending, which back()
        // and lower_bound rely on.
        for (int y = 0; y < grid.Height(); ++y)
            for (int x = 0; x < grid.Width(); ++x)
                if (const GridItem* item = grid.GetItem({x, y}); item && item->IsPushDownBlocker())
                    _pushDownRows[x].push_back(y);
    }

    // Fills the items that a hit on the cell is meant for.
    int Score(GridCoordinate cell, const AffectedItems& affected, std::vector<GridItem*>& items) const
    {
        const GridCell& scored = *_grid.Get(cell);
        boost::container::small_vector<GridItemType, 4> goalHits;
        bool isCollectable = false;
        int score = 0;
        for (GridItem* item : affected)
        {
            if (MusicBoxGridItem::IsSwitchedOff(*item))
                continue;
            const bool isGoal =
                std::ranges::any_of(_goals, [&](const Goal& goal) { return IsWantedBy(goal, *item); });
            const auto isOverbooked = [&] { return IsItemOverbooked(*item, _missiles); };
            // Counts this hit on top of those already booked: an item with 5 health and 4 missiles
            // on their way dies, and so earns the bonus.
            const auto dies = [&]
            { return item->WillDieFromMissileHit(FetchBookedItems(*item, _missiles) + 1); };
            if (isGoal)
            {
                if (!isOverbooked())
                {
                    items.push_back(item);
                    goalHits.push_back(item->Type);
                    if (!item->HasItemAttribute(GridItemType::Base))
                        score += 25;
                    else
                        score += scored.Item && scored.Item->IsPushDownBlocker() ? 9 : 14;
                    // Higher rows earn slightly more. On row 7 a dying goal item that isn't a base
                    // gives 25 + 2 + 10 = 37, while a dying obstacle outside the goals gives 3 +
                    // 20 = 23.
                    score += dies() ? cell.Y / 3 + 10 : 0;
                }
            }
            else if (item->IsPowerUp())
                score += wastesPowerUp;
            else if (item->Type == GridItemType::Piece || item->IsPushDownBlocker())
            {
                // This piece is no goal itself, but it is worth 10 if its colour can be collected
                // and no overlay is in the way.
                if (item->Type == GridItemType::Piece && _context.CanBeCollected(item->Color) &&
                    !scored.Overlay)
                {
                    items.push_back(item);
                    isCollectable = true;
                    score += 10;
                }
            }
            else if (!isOverbooked())
            {
                items.push_back(item);
                score += dies() ? cell.Y / 2 + 20 : 10;
            }

            if (IsUnderPushDownItem(*item) && !isOverbooked())
            {
                items.push_back(item);
                score += 10 * static_cast<int>(_pushDownRows[cell.X].size());
            }
        }
        if (!goalHits.empty())
            return score + (CompletesGoals(goalHits) ? completesGoals : 0);
        const std::vector<int>& rows = _pushDownRows[cell.X];
        const bool isBelowPushDown = !rows.empty() && cell.Y < rows.back();
        // Without a goal hit, a cell escapes the penalty through a collectable piece or by lying
        // below the topmost push-down item of its column. Otherwise even a score of 23 drops to
        // -1,977.
        return isCollectable || isBelowPushDown ? score : score + missesGoals;
    }

private:
    // Whether the item is in the way of one that has to come down.
    bool IsUnderPushDownItem(const GridItem& item) const
    {
        const GridCoordinate place(item.Position);
        if (item.IsPushDownBlocker() || !_grid.IsInsideGrid(place))
            return false;
        const std::vector<int>& rows = _pushDownRows[place.X];
        if (rows.empty() || item.Position.y >= static_cast<float>(rows.back()))
            return false;
        // The check above ensures that there is a row to find: with rows 3 and 6, an item on row 4
        // gets 6, the nearest one at or above it.
        const int top = *std::ranges::lower_bound(rows, static_cast<int>(place.Y));
        for (int y = place.Y; y <= top; ++y)
        {
            const GridCell& cell = *_grid.Get(place.X, y);
            if (cell.Item || (cell.Overlay && !cell.Overlay->IsCover()))
                return true;
        }
        return false;
    }

    bool CompletesGoals(std::span<const GridItemType> hits) const
    {
        std::map<GridItemType, int> missing;
        // Amounts are summed by type, whatever the colour. A type without a goal just goes below
        // zero later, which counts as covered.
        for (const Goal& goal : _goals)
            missing[goal.Type] += goal.Amount;
        for (const GridItemType type : hits)
            --missing[type];
        const auto areCovered = [&]
        { return std::ranges::all_of(missing, [](const auto& entry) { return entry.second <= 0; }); };
        if (areCovered())
            return true;
        // Missiles on their way count as well: with two boxes missing, one hit here and one in
        // flight give 2 - 1 - 1 = 0.
        for (const GridItemType type : _flying)
            --missing[type];
        return areCovered();
    }

    const IInteractionContext& _context;
    const CellGrid& _grid;
    const std::vector<Goal>& _goals;
    const MissileBookings& _missiles;
    const std::vector<GridItemType>& _flying;
    std::array<std::vector<int>, CellGrid::MaxWidth> _pushDownRows; // by column, the lowest first
};

// Counting colours and listing pieces both use this test, so on an unchanged board they agree on
// which pieces are free.
bool IsFreePiece(const GridCell& cell)
{
    constexpr GridItemState taken =
        GridItemState::MarkedForRemoval | GridItemState::TargetedByColorBomb | GridItemState::PrebookedByItem;
    return cell.Item && cell.Item->IsPiece() && !cell.Overlay && !cell.NonInteractable &&
           !HasAny(cell.Item->State(), taken);
}

} // namespace

AffectedItems FetchItemsAffectedByPowerUp(const CellGrid& grid, GridCoordinate coordinate,
                                          GridItemType powerUp)
{
    // The order matters for targeting: the first useful item becomes the missile's main target, so
    // the cells of a bomb's First pattern come before those of its Second.
    AffectedItems items;
    if (powerUp == GridItemType::Bomb)
    {
        for (const GridCoordinate offset : BombExplosionPatterns::First)
            AddAffected(grid, coordinate + offset, items);
        for (const GridCoordinate offset : BombExplosionPatterns::Second)
            AddAffected(grid, coordinate + offset, items);
    }
    else if (powerUp == GridItemType::LineblastVertical)
        for (int y = 0; y < grid.Height(); ++y)
            AddAffected(grid, {coordinate.X, y}, items);
    else if (powerUp == GridItemType::LineblastHorizontal)
        for (int x = 0; x < grid.Width(); ++x)
            AddAffected(grid, {x, coordinate.Y}, items);
    else
        AddAffected(grid, coordinate, items);
    return items;
}

const GridItem& GetBookedItem(const GridItem& item)
{
    // Missiles aimed at different cells of one block add up on its head.
    return item.IsMultiItem() ? GetHead(static_cast<const MultiGridItem&>(item)) : item;
}

int FetchBookedItems(const GridItem& item, const MissileBookings& missiles)
{
    const auto booked = missiles.find(&GetBookedItem(item));
    return booked == missiles.end() ? 0 : booked->second;
}

bool IsItemOverbooked(const GridItem& item, const MissileBookings& missiles)
{
    // Asks whether the hits already booked are enough, without adding another: 5 health is
    // overbooked with 5 missiles, but not with 4.
    return GetBookedItem(item).WillDieFromMissileHit(FetchBookedItems(item, missiles));
}

MissileTarget GetCombinedMissileTarget(IInteractionContext& context, GridItemType carried,
                                       const std::vector<Goal>& goals, const MissileBookings& missiles,
                                       const std::vector<GridItemType>& flying)
{
    const CellGrid& grid = context.GetCellGrid();
    const MissileTargetScorer scorer(context, grid, goals, missiles, flying);
    int best = std::numeric_limits<int>::min();
    std::vector<MissileTarget> candidates;
    std::vector<GridItem*> items;
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const GridCoordinate cell(x, y);
            // This rules out the cell as an aim; a carried blast aimed elsewhere may still reach
            // it.
            if (grid.Get(cell)->NotTargetable())
                continue;
            items.clear();
            const int score = scorer.Score(cell, FetchItemsAffectedByPowerUp(grid, cell, carried), items);
            if (items.empty() || score < best)
                continue;
            // A better score discards the earlier candidates, and an equal one joins them.
            if (score > best)
                candidates.clear();
            best = score;
            candidates.push_back({items.front(), items, cell});
        }

    // One draw, also when there is nothing to choose.
    const int picked = Core::PickIndex(context.GetRandom(), static_cast<int>(candidates.size()));
    if (!candidates.empty())
        return std::move(candidates[picked]);
    // No cell had an item worth a hit, so any piece will do. Without one the target stays empty.
    GridItem* piece = GetAnyPiece(grid, context.GetRandom());
    return piece ? MissileTarget{piece, {piece}, ToGridCoord(piece->Position)} : MissileTarget{};
}

GridColor GetMostCommonColor(const CellGrid& grid)
{
    constexpr int colors = static_cast<int>(GridColor::AllColors) + 1;
    std::array<bool, colors> isPicked{};
    // Colours picked by colour bombs on the board are barred, so that another one doesn't go for
    // the same pieces.
    for (int index = 0; index < grid.CellCount(); ++index)
        if (const GridItem* item = grid.GetAtIndex(index).Item; item && item->Type == GridItemType::Colorbomb)
            isPicked[static_cast<int>(static_cast<const ColorBombGridItem*>(item)->PickedColor)] = true;

    std::array<int, colors> counts{};
    GridColor leader = GridColor::None;
    int most = 0;
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        const GridCell& cell = grid.GetAtIndex(index);
        if (!IsFreePiece(cell) || isPicked[static_cast<int>(cell.Item->Color)])
            continue;
        // On a tie the colour that was there first stays ahead.
        if (const int count = ++counts[static_cast<int>(cell.Item->Color)]; count > most)
        {
            // The lead goes to the colour that reaches a count first: in the order A, B, B, A it
            // is B that gets to 2 first and stays ahead.
            most = count;
            leader = cell.Item->Color;
        }
    }
    // Still None if there is no free piece of an unpicked colour.
    return leader;
}

std::vector<GridCoordinate> GetCoordinateOfPiecesWithColor(const CellGrid& grid, GridColor color)
{
    std::vector<GridCoordinate> coordinates;
    for (int index = 0; index < grid.CellCount(); ++index)
        if (const GridCell& cell = grid.GetAtIndex(index); IsFreePiece(cell) && cell.Item->Color == color)
            coordinates.push_back(GridCoordinate::GetCoord(index, grid.Width()));
    return coordinates;
}

} // namespace Vorsk::Switcher

/*
 * Finds the matches of the tick and turns them into hits. Matches are first gathered into fields
 * of touching cells of one colour; a field for which another piece is still on its way is left
 * alone and found anew in a later tick, since nothing about it is stored. For the others each
 * match picks the cell of its power-up, prepares its pieces and queues damage and removal with the
 * CellProcessor. The marks that ItemSwapper leaves on swapped items decide both whether a field
 * may wait and where the power-up appears.
 */
#include "switcher/simulation/ItemMatcher.h"

#include "switcher/board/CellGrid.h"
#include "switcher/board/Match.h"
#include "switcher/board/SwitcherSimulationSettings.h"
#include "switcher/items/PieceGridItem.h"
#include "switcher/simulation/CellProcessor.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/ItemGenerator.h"

#include <algorithm>

namespace Vorsk::Switcher
{

namespace
{

bool WasMovedByPlayer(const GridItem& item)
{
    return HasAny(item.State(), GridItemState::FirstMovedItem | GridItemState::SecondMovedItem);
}

// One moved piece is enough to make the whole group the player's.
bool IsPlayersMove(const CellGrid& grid, const std::vector<GridCoordinate>& cells)
{
    return std::ranges::any_of(cells,
                               [&grid](GridCoordinate cell)
                               {
                                   const GridItem* item = grid.GetItem(cell);
                                   return item && WasMovedByPlayer(*item);
                               });
}

} // namespace

ItemMatcher::ItemMatcher(CellGrid& grid, const IMatcher& matcher, CellProcessor& cellProcessor,
                         GridIdleStateHandler& idleState, const SwitcherSimulationSettings& settings,
                         const ItemGenerator& generator)
    : _grid(grid)
    , _matcher(matcher)
    , _cellProcessor(cellProcessor)
    , _idleState(idleState)
    , _settings(settings)
    , _generator(generator)
{
}

void ItemMatcher::Tick()
{
    if (IsDisabled || _idleState.IsGridIdle())
        return;
    const std::vector<Match> matches = _matcher.GetMatches(_grid);
    if (matches.empty())
        return;

    // Also needed when every field waits: an idle grid would end the next Tick before it looks for
    // matches again.
    _idleState.SetStateChanged();
    for (const Field& field : FindFields(matches))
    {
        if (MustWait(field))
            continue;
        for (const int index : field.Matches)
        {
            Process(matches[index]);
            // Keeps the board busy while a power-up is being made.
            _idleState.SetStateChanged(2 * _settings.PiecesSpawnPowerUpTime);
            MatchProcessed.Raise(matches[index]);
        }
    }
}

// Flood fill over the grid. Each cell first learns which match it belongs to, then every matched
// cell not yet visited starts a field that spreads to neighbours of the same colour, matched or
// not. Two red matches joined by a single unmatched red piece therefore become one field and wait
// or go together.
std::vector<ItemMatcher::Field> ItemMatcher::FindFields(const std::vector<Match>& matches) const
{
    struct Place
    {
        int Match = -1;
        bool IsVisited = false;
    };
    std::vector<Place> places(static_cast<std::size_t>(_grid.CellCount()));
    const auto at = [&](GridCoordinate c) -> Place& { return places[c.GetIndex(_grid.Width())]; };
    // A cell shared by two matches keeps the later index. If matches 0 and 1 cross, the crossing
    // cell says 1, and match 0 is found through its other cells.
    for (std::size_t match = 0; match < matches.size(); ++match)
        for (const GridCoordinate cell : matches[match].Coordinates)
            at(cell).Match = static_cast<int>(match);

    const auto hasColor = [&](GridCoordinate cell, GridColor color)
    {
        const GridItem* item = _grid.GetItem(cell);
        return item && item->Color == color;
    };
    std::vector<Field> fields;
    for (int index = 0; index < _grid.CellCount(); ++index)
    {
        if (places[index].Match == -1 || places[index].IsVisited)
            continue;
        const GridColor color = matches[places[index].Match].Color;
        Field field;
        const auto grow = [&](const auto& self, GridCoordinate cell) -> void
        {
            // Set before the recursion, or two neighbours would call each other without end.
            at(cell).IsVisited = true;
            field.Cells.push_back(cell);
            const int match = at(cell).Match;
            if (match != -1 && std::ranges::find(field.Matches, match) == field.Matches.end())
                field.Matches.push_back(match);
            // The colour is asked first, because at() indexes the vector without a range check.
            for (const GridCoordinate next : {cell.Up(), cell.Down(), cell.Left(), cell.Right()})
                if (hasColor(next, color) && !at(next).IsVisited)
                    self(self, next);
        };
        grow(grow, GridCoordinate::GetCoord(index, _grid.Width()));
        if (field.Cells.size() >= 3)
            fields.push_back(std::move(field));
    }
    return fields;
}

// Waiting lets a match grow by the piece that is about to join it. A move by the player is
// answered at once, and when few matches are wanted there is no waiting for bigger ones.
bool ItemMatcher::MustWait(const Field& field) const
{
    return !IsPlayersMove(_grid, field.Cells) && !_generator.IsLessMatchesActive &&
           std::ranges::any_of(field.Cells,
                               [&](GridCoordinate cell) { return IsPieceArriving(field, cell); });
}

// Whether a piece of the field's colour comes down onto this cell, in its column or a neighbouring one, with
// nothing but empty cells between.
bool ItemMatcher::IsPieceArriving(const Field& field, GridCoordinate cell) const
{
    const GridItem* own = _grid.GetItem(cell);
    if (!own || !_grid.IsInsideFullGrid(cell.Up()))
        return false;
    // A resting item of another colour closes the way: nothing can come down through it.
    const auto isOtherResting = [&](const GridCell* other)
    { return other && other->Item && !other->Item->IsFalling() && other->Item->Color != own->Color; };
    if (isOtherResting(_grid.GetFullGrid(cell.Up())))
        return false;
    for (const GridCoordinate start : {cell, cell.Left(), cell.Right()})
    {
        if (start != cell)
        {
            const GridCell* beside = _grid.Get(start);
            if (!beside || beside->IsVoid() || isOtherResting(beside))
                return false;
        }
        // Goes up past empty cells until something decides. Over a red field, two empty cells and
        // then a red piece mean that a piece is arriving; an overlay or an item that is no piece
        // in between ends the search in this column.
        for (GridCoordinate above = start.Up(); _grid.IsInsideGrid(above); above = above.Up())
        {
            const GridCell& place = *_grid.Get(above);
            const GridItem* item = place.Item;
            if (place.NotTargetable() || place.Overlay || (item && !item->IsPiece()))
                break;
            // The field's own pieces count only while they fall. One at rest already has its
            // place, and what lies above it is not looked at for this cell.
            if (std::ranges::find(field.Cells, above) != field.Cells.end())
            {
                if (item && item->IsFalling())
                    return true;
                break;
            }
            if (item)
                return item->Color == own->Color;
        }
    }
    return false;
}

// The cell of a piece the player moved wins at once. Otherwise it is the one that moved last: with
// last moves in ticks 12, 15 and 16 the third cell is taken. With 12, 15 and 15 two share the
// latest tick, so a bomb or horizontal line blast goes to the match's PowerUpSpawnerPos, while
// other types stay with the first of the two. Null when no cell holds an item.
GridCoordinate ItemMatcher::ChooseSpawnCell(const Match& match) const
{
    GridCoordinate latest = GridCoordinate::Null;
    int latestTick = -1;
    int sharers = 0;
    for (const GridCoordinate cell : match.Coordinates)
    {
        const GridItem* item = _grid.GetItem(cell);
        if (!item)
            continue;
        if (WasMovedByPlayer(*item))
            return cell;
        // A strictly later tick starts the count of sharers again, so that it speaks only of the
        // latest tick found.
        if (item->LastMoveTick > latestTick)
        {
            latest = cell;
            latestTick = item->LastMoveTick;
            sharers = 1;
        }
        else if (item->LastMoveTick == latestTick)
            ++sharers;
    }
    const bool hasFixedPlace =
        match.Type == GridItemType::LineblastHorizontal || match.Type == GridItemType::Bomb;
    return sharers > 1 && hasFixedPlace ? match.PowerUpSpawnerPos : latest;
}

void ItemMatcher::Process(const Match& match)
{
    const GridCoordinate spawnCell = match.IsPowerUpMatch() ? ChooseSpawnCell(match) : GridCoordinate::Null;
    const bool isPlayersMove = IsPlayersMove(_grid, match.Coordinates);
    // Raised once for each match, so all its hits carry the same index and differ from those of
    // the next match.
    const HitOptions hit{.IndexOverride = ++_cellProcessor.IndexCounter};
    for (const GridCoordinate cell : match.Coordinates)
    {
        auto* piece = dynamic_cast<PieceGridItem*>(_grid.GetItem(cell));
        if (!piece)
            continue;
        // Every piece learns the spawn cell, but only the one lying there gets the type of the
        // power-up; the others get None.
        if (spawnCell.HasValue())
            piece->SetupPowerUpValues(cell == spawnCell ? match.Type : GridItemType::None, spawnCell);
        // The piece will not reach the cell it was heading for, which would otherwise stay
        // reserved.
        if (piece->TargetCoordinate.HasValue())
            _grid.ClearStateOnCell(piece->TargetCoordinate, GridCellState::ToBeOccupied);
        // Read again by ItemRemover, which passes it on with PieceRemoved.
        if (isPlayersMove)
            _grid.SetStateOnItem(*piece, GridItemState::Intent);
        // Damage is queued ahead of the removal for each piece.
        _cellProcessor.AddProcessRequest(cell, piece, cell, GridItemOp::Damage, hit);
        _cellProcessor.AddProcessRequest(cell, piece, cell, GridItemOp::PieceMatchRemoval, hit);
    }
}

} // namespace Vorsk::Switcher

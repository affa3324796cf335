/*
 * Holds the cells of a board in one array, row by row from the bottom with the extra rows last,
 * and rebuilds, turns or mirrors it. Items carry their own position, so code that moves cells here
 * must also place the items anew. Changes are noted by column: GetColors works out only the noted
 * columns again and then clears its notes, while the notes for TakeChangedColumns are kept apart.
 */
#include "switcher/board/CellGrid.h"

#include "engine/base/Errors.h"
#include "engine/base/Record.h"
#include "switcher/board/MultiGridItem.h"

#include <algorithm>
#include <utility>

namespace Vorsk::Switcher
{

namespace
{

void Require(bool condition, const char* problem, const char* parameter)
{
    if (!condition)
        throw Engine::ArgumentError(problem, parameter);
}

void PlaceItems(GridCell& cell, GridCoordinate coordinate)
{
    for (GridItem* item : {cell.Item, cell.Overlay, cell.Base})
        if (item)
            item->PlaceAt(coordinate);
}

// Read in place of a missing item, so that an empty cell takes the same path as a full one and
// gives None.
const GridItem nothing(GridItemType::None, {}, GridColor::None);

// Without a branch, which no processor could guess while pieces fall.
GridColor GetMatchableColor(const GridCell& cell)
{
    // Falling belongs to this set, unlike in GetFreePieceColor, so a piece in the air gives None.
    constexpr GridItemState busy = GridItemState::Swapping | GridItemState::SwappingBack |
                                   GridItemState::MarkedForRemoval | GridItemState::Active |
                                   GridItemState::Falling | GridItemState::TargetedByColorBomb |
                                   GridItemState::PrebookedByItem;
    const GridItem& item = cell.Item ? *cell.Item : nothing;
    const GridColor color = item.Color;
    const bool isPiece = item.IsPiece();
    const bool isBusy = HasAny(item.State(), busy);
    const bool isOpen = cell.IsSwappable();
    // The single & evaluates all three values; && could bring the branch back.
    return (isPiece & isOpen & !isBusy) ? color : GridColor::None;
}

} // namespace

CellGrid::CellGrid(int width, int height, int extraHeight)
    : _width(width)
    , _height(height)
    , _fullHeight(height + extraHeight)
    , _colors(width, height)
{
    Require(width >= 1, "Width must be greater than 0.", "width");
    Require(height >= 1, "Height must be greater than 0.", "height");
    Require(width <= MaxWidth, "Max width is 9", "width");
    Require(height <= MaxHeight, "Max height is 127", "height");
    Require(extraHeight >= 0 && _fullHeight <= MaxHeight + 1, "The extra rows do not fit.", "extraHeight");
    // Comes after the checks, so a negative size never reaches the cast.
    _cells.resize(static_cast<std::size_t>(width) * _fullHeight);
}

// Const to the caller, yet it refreshes the stored colours. The reference stays the same between
// calls, but its content follows the board only when this is called again after a change.
const BoardColors& CellGrid::GetColors() const
{
    for (int x = 0; x < _width; ++x)
        if (_recoloredColumns[x])
            for (int y = 0; y < _height; ++y)
                _colors.Set(x, y, GetMatchableColor(*Get(x, y)));
    _recoloredColumns.reset();
    return _colors;
}

const GridCell& CellGrid::GetAtIndex(int index) const
{
    if (index < 0 || index >= static_cast<int>(_cells.size()))
        throw Engine::IndexOutOfRangeError("Index was outside the bounds of the board.");
    return _cells[index];
}

// Tries the item layer at the item's own position first and searches all layers of all rows only
// when that fails. The coordinate is the rounded position even if the cell was found elsewhere,
// and it is also given when no cell holds the item.
CellGrid::FoundCell CellGrid::FindItemCell(const GridItem* item) const
{
    if (!item)
        return {};
    const GridCoordinate place = ToGridCoord(item->Position);
    const GridCell* cell = Get(place);
    if (!cell)
        return {};
    if (cell->Item == item)
        return {cell, place};
    for (const GridCell& other : _cells)
        if (other.Item == item || other.Overlay == item || other.Base == item)
            return {&other, place};
    return {nullptr, place};
}

void CellGrid::Resize(int newWidth, int newHeight)
{
    // Keeps only the visible rows. If a board grows from 8 to 10 rows, rows 8 and 9 are new cells
    // and not the old ones from above the board.
    Rebuild(newWidth, newHeight, 0, _height);
}

void CellGrid::ResizeFromLeft(int newWidth, int newHeight)
{
    Require(newWidth < _width, "New width must be smaller than current width.", "newWidth");
    Rebuild(newWidth, newHeight, 1, _fullHeight);
}

void CellGrid::Rebuild(int newWidth, int newHeight, int firstColumn, int keptRows)
{
    Require(newWidth >= 1, "New width must be greater than 0.", "newWidth");
    Require(newHeight >= 1, "New height must be greater than 0.", "newHeight");
    Require(newWidth <= MaxWidth, "Max width is 9", "newWidth");
    Require(newHeight <= MaxHeight, "Max height is 127", "newHeight");

    // As many extra rows as visible ones, within the limit the constructor checks: height 9 gets 9
    // more, but height 100 gets 28, which makes 128 in all.
    CellGrid resized(newWidth, newHeight, std::min(newHeight, MaxHeight + 1 - newHeight));
    for (int y = 0; y < resized._fullHeight; ++y)
        for (int x = 0; x < newWidth; ++x)
        {
            // Null, and so a new open cell, wherever the old board had nothing. The whole board is
            // replaced afterwards, so pointers to its cells do not outlast a resize.
            const GridCell* kept = y < keptRows ? GetFullGrid(x + firstColumn, y) : nullptr;
            GridCell& cell = *resized.Edit({x, y}) = kept ? *kept : GridCell(GridCellType::Normal);
            PlaceItems(cell, {x, y});
        }
    *this = std::move(resized);
}

void CellGrid::FlipGrid()
{
    std::vector<GridCell> turned(_cells.size());
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x)
        {
            // A half turn: on a board of 9 by 9, column 2 of row 0 goes to column 6 of row 8. The
            // rows above the board are not carried over.
            const GridCoordinate place(_width - 1 - x, _height - 1 - y);
            GridCell& cell = turned[place.GetIndex(_width)] = *Get(x, y);
            PlaceItems(cell, place);
            if (auto* multi = dynamic_cast<MultiGridItem*>(cell.Item); multi && multi->HasChildren())
                multi->FlipChildCoords(_width, _height);
        }
    _cells = std::move(turned);
    // The new array did not go through Edit, so the columns are noted by hand; otherwise GetColors
    // would keep the colours from before the turn.
    for (int x = 0; x < _width; ++x)
        NoteChange(x);
}

void CellGrid::InverseForEoC()
{
    std::vector<MultiGridItem*> parents;
    for (int y = 0; y < _fullHeight; ++y)
    {
        // Stops at the middle, or each pair would be swapped back. With 9 columns, 0 to 3 trade
        // places with 8 to 5, and column 4 stays.
        for (int x = 0; x < _width / 2; ++x)
            std::swap(*Edit({x, y}), *Edit({_width - 1 - x, y}));
        for (int x = 0; x < _width; ++x)
        {
            GridCell& cell = *Edit({x, y});
            PlaceItems(cell, {x, y});
            if (auto* multi = dynamic_cast<MultiGridItem*>(cell.Item); multi && multi->HasChildren())
                parents.push_back(multi);
        }
    }
    // Waits until all rows are mirrored and their items placed, because InverseParent is handed
    // the whole board.
    for (MultiGridItem* parent : parents)
        parent->InverseParent(*this);
}

// Gives the lowest of the void rows at the top of the column: with height 9 and rows 7 and 8 void,
// that is 7. If the top cell is playable or the whole column is void, it is the top row, 8. The
// column must lie on the board.
int CellGrid::GetPetValidSpawnPosition(int x) const
{
    int row = _height - 1;
    while (row >= 0 && Get(x, row)->IsVoid())
        --row;
    return row < 0 || row == _height - 1 ? _height - 1 : row + 1;
}

// X for a void cell, - for an empty one, the first letter of a piece's colour, P for a power-up, A for an
// apple, S for a stone.
std::string CellGrid::ToString() const
{
    std::string text = "\n";
    for (int y = _height - 1; y >= 0; --y)
    {
        for (int x = 0; x < _width; ++x)
        {
            const GridCell& cell = *Get(x, y);
            if (cell.IsVoid())
                text += 'X';
            else if (!cell.Item)
                text += '-';
            else if (cell.Item->IsPiece())
                text += Engine::EnumName(cell.Item->Color).front();
            else if (cell.Item->IsPowerUp())
                text += 'P';
            else if (cell.Item->Type == GridItemType::Apple)
                text += 'A';
            else if (cell.Item->Type == GridItemType::Stone)
                text += 'S';
        }
        text += '\n';
    }
    return text;
}

} // namespace Vorsk::Switcher

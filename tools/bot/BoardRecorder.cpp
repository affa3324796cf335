#include "tools/bot/BoardRecorder.h"

#include "engine/base/Record.h"

#include <algorithm>

namespace Vorsk::Bot
{

using namespace Switcher;

namespace
{

constexpr std::size_t longestTale = 30;

bool IsSliding(GridItemState state)
{
    return HasAll(state, GridItemState::FallingDiagonallyLeft) ||
           HasAll(state, GridItemState::FallingDiagonallyRight);
}

} // namespace

BoardRecorder::BoardRecorder(const CellGrid& grid)
    : _grid(grid)
{
    Remember();
}

void BoardRecorder::Remember()
{
    _cells.clear();
    for (int index = 0; index < _grid.Width() * _grid.FullHeight(); ++index)
    {
        const GridCell& cell = _cells.emplace_back(_grid.GetAtIndex(index));
        if (cell.Item)
            _states[cell.Item] = cell.Item->State();
    }
}

void BoardRecorder::NoteTick()
{
    _actions.BumpTick();
    for (std::size_t index = 0; index < _cells.size(); ++index)
    {
        const GridCell& cell = _grid.GetAtIndex(static_cast<int>(index));
        const auto coordinate = GridCoordinate::GetCoord(static_cast<int>(index), _grid.Width());
        Compare(coordinate, _cells[index], cell);
        if (cell.Item)
            Compare(coordinate, *cell.Item);
    }
    Remember();
}

void BoardRecorder::Compare(GridCoordinate coordinate, const GridCell& before, const GridCell& now)
{
    const auto number = [](GridCellState state) { return std::to_string(static_cast<int>(state)); };
    if (const GridCellState set = now.State & ~before.State; set != GridCellState::None)
        _actions.ActionTaken(coordinate, Actions::CellStateChangeSet, number(set));
    if (const GridCellState cleared = before.State & ~now.State; cleared != GridCellState::None)
        _actions.ActionTaken(coordinate, Actions::CellStateChangeClear, number(cleared));
    if (before.Item == now.Item)
        return;
    if (now.Item)
        _actions.ActionTaken(coordinate, now.IsVoid() ? Actions::ItemInsertInVoid : Actions::ItemNewCellFound,
                             *now.Item);
    else
        _actions.ActionTaken(coordinate, Actions::CellItemWasSetTooNull, *before.Item);
}

void BoardRecorder::Compare(GridCoordinate coordinate, const GridItem& item)
{
    const auto known = _states.find(&item);
    if (known == _states.end() || !HasAny(known->second, GridItemState::Falling))
        return;
    if (!item.IsFalling())
        _actions.ActionTaken(coordinate, Actions::ItemFallingReset, item);
    else if (item.IsSliding() != IsSliding(known->second))
        _actions.ActionTaken(coordinate,
                             item.IsSliding() ? Actions::ItemFallingToSliding : Actions::ItemSlidingToFalling,
                             item);
}

std::string BoardRecorder::Tell() const
{
    std::string tale;
    const auto& actions = _actions.GetActiveActions();
    for (std::size_t i = actions.size() - std::min(actions.size(), longestTale); i < actions.size(); ++i)
        tale += "\ntick " + std::to_string(actions[i].Tick) + ' ' + actions[i].Coordinate.ToString() + ' ' +
                std::string(Engine::EnumName(actions[i].Action)) + ' ' + actions[i].ExtraData;
    return tale;
}

} // namespace Vorsk::Bot

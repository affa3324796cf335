/*
 * Writes the simulation's state over the cells, as text for developers. On each late update, while
 * one of the two switches is on, it builds a text for each cell from the flags of the cell and its
 * item, then sets and places that cell's label. Labels are made when first needed and used again
 * in later frames.
 */
#include "game/views/BoardLabels.h"

#include "engine/stage/Object.h"
#include "game/views/GridItemView.h"
#include "game/views/SwitcherGridView.h"
#include "switcher/board/CellGrid.h"

#include <string>
#include <string_view>

namespace Vorsk::Game
{

namespace
{

using Switcher::GridCellState;
using Switcher::GridItemState;

constexpr int aboveAll = 1000;

template <class State>
struct FlagName
{
    State Flag;
    std::string_view Name;
};

// A flag without a row here doesn't show up: a state that has only such flags reads as None. The
// names appear in the order of the rows.
constexpr FlagName<GridCellState> cellFlags[] = {
    {GridCellState::Swapping, "Swapping"},
    {GridCellState::ToBeOccupied, "ToBeOccupied"},
    {GridCellState::CellSpawnReserved, "CellSpawnReserved"},
    {GridCellState::CellSlideNotAvailable, "CellSlideNotAvailable"}};

constexpr FlagName<GridItemState> itemFlags[] = {
    {GridItemState::Swapping, "Swapping"},
    {GridItemState::SwappingBack, "SwappingBack"},
    {GridItemState::MarkedForRemoval, "MarkedForRemoval"},
    {GridItemState::Falling, "Falling"},
    {GridItemState::FallingDiagonallyLeft, "FallingDiagonallyLeft"},
    {GridItemState::FallingDiagonallyRight, "FallingDiagonallyRight"},
    {GridItemState::FirstMovedItem, "FirstMovedItem"},
    {GridItemState::SecondMovedItem, "SecondMovedItem"},
    {GridItemState::HorizontalMove, "HorizontalMove"},
    {GridItemState::VerticalMove, "VerticalMove"},
    {GridItemState::MarkedForActivation, "MarkedForActivation"},
    {GridItemState::TargetedByColorBomb, "TargetedByColorBomb"},
    {GridItemState::PrebookedByItem, "PrebookedByItem"},
    {GridItemState::Active, "Active"},
    {GridItemState::Intent, "Intent"}};

// An item that is Falling and Active gives "Falling, Active" and a line break.
template <class State, std::size_t Count>
std::string Describe(State state, const FlagName<State> (&names)[Count])
{
    std::string text;
    for (const auto& [flag, name] : names)
        if ((state & flag) == flag)
            text += (text.empty() ? "" : ", ") + std::string(name);
    return (text.empty() ? "None" : text) + "\n";
}

} // namespace

void BoardLabels::OnLateUpdate()
{
    const auto& board = Owner().Get<SwitcherGridView>();
    // Also stops while there are no item views, before the grid is read.
    if ((!ShowCellViewDebug && !ShowItemViewDebug) || board.Views.GetAllItemsOf().empty())
        return;
    const Switcher::CellGrid& grid = board.Grid();
    for (int y = 0; y < grid.Height(); ++y)
        for (int x = 0; x < grid.Width(); ++x)
        {
            const Switcher::GridCell& cell = *grid.Get(x, y);
            std::string text;
            if (ShowCellViewDebug)
                text += Describe(cell.State, cellFlags);
            if (ShowItemViewDebug && cell.Item)
                text += Describe(cell.Item->State(), itemFlags);
            // Written whichever switch is on. The coordinate comes from the item's own position,
            // so it can be compared with the cell that holds the item.
            if (cell.Item)
                text += std::to_string(cell.Item->ItemIndex) + "\n" +
                        Switcher::ToGridCoord(cell.Item->Position).ToString();
            // Labels are counted row by row: with a width of 9, cell (2,1) has label 11.
            Engine::Text& label = Label(static_cast<std::size_t>(y * grid.Width() + x));
            label.Content = text;
            const Engine::Vec3f place = board.Layout().GetWorldPosition(Switcher::GridCoordinate(x, y));
            label.Owner().SetWorldPosition(place);
        }
}

Engine::Text& BoardLabels::Label(std::size_t index)
{
    // Fills up to the index, so a larger grid just adds labels. The list holds Refs, so a label
    // handed out earlier stays where it is when the list grows.
    while (_labels.size() <= index)
    {
        auto& label = Owner().AddChild("Label").Add<Engine::Text>();
        label.SortingLayer = ParticlesLayer;
        label.SortingOrder = aboveAll;
        label.Style.Size = 12;
        label.Style.Outline = 2;
        label.Style.OutlineColor = {1, 1, 1, 1};
        label.Style.Top = label.Style.Bottom = {0, 0, 0, 1};
        _labels.emplace_back(label);
    }
    return *_labels[index];
}

} // namespace Vorsk::Game

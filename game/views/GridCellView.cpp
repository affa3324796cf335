/*
 * Works out which pieces of the frame one cell shows. Adjust asks the grid about the neighbours,
 * sets the four straight edges from those beside the cell, then goes through a table that pairs
 * each diagonal with its three corner pieces. It sets every piece on each call, on or off, so it
 * can run again after the grid has changed.
 */
#include "game/views/GridCellView.h"

#include "engine/stage/Object.h"
#include "switcher/board/CellGrid.h"

namespace Vorsk::Game
{

namespace
{

// The pieces at one corner, between the neighbours beside it and the one across.
struct Corner
{
    int X;
    int Y;
    Engine::Ref<Engine::Object> GridBorderView::*Outer;
    Engine::Ref<Engine::Object> GridBorderView::*Inner;
    Engine::Ref<Engine::Object> GridBorderView::*Connect;
};

constexpr Corner corners[] = {
    {-1, 1, &GridBorderView::TopLeft, &GridBorderView::InnerTopLeft, &GridBorderView::ConnectTopLeft},
    {1, 1, &GridBorderView::TopRight, &GridBorderView::InnerTopRight, &GridBorderView::ConnectTopRight},
    {-1, -1, &GridBorderView::BottomLeft, &GridBorderView::InnerBottomLeft,
     &GridBorderView::ConnectBottomLeft},
    {1, -1, &GridBorderView::BottomRight, &GridBorderView::InnerBottomRight,
     &GridBorderView::ConnectBottomRight}};

} // namespace

void GridBorderView::Adjust(const Switcher::CellGrid& grid, int x, int y) const
{
    // A neighbour that the grid doesn't have counts the same as a void one.
    const auto has = [&](int dx, int dy)
    {
        const Switcher::GridCell* cell = grid.Get(x + dx, y + dy);
        return cell && !cell->IsVoid();
    };
    Left->SetActive(!has(-1, 0));
    Top->SetActive(!has(0, 1));
    Right->SetActive(!has(1, 0));
    Bottom->SetActive(!has(0, -1));
    for (const Corner& corner : corners)
    {
        // At most one of the three pieces shows. With just one of the two sides filled none does,
        // because a straight edge runs on past this corner.
        const bool beside = has(corner.X, 0);
        const bool above = has(0, corner.Y);
        const bool across = has(corner.X, corner.Y);
        (this->*corner.Outer)->SetActive(!beside && !above && !across);
        (this->*corner.Inner)->SetActive(beside && above && !across);
        (this->*corner.Connect)->SetActive(!beside && !above && across);
    }
}

} // namespace Vorsk::Game

#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/SpriteRenderer.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Switcher
{
class CellGrid;
}

namespace Vorsk::Game
{

// The frame around the board, as far as one cell draws it: straight edges, outer and inner corners, and what
// joins two cells that touch only at a corner. Up is the next row of the board.
class GridBorderView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> Left, Top, Right, Bottom;
    Engine::Ref<Engine::Object> TopLeft, TopRight, BottomLeft, BottomRight;
    Engine::Ref<Engine::Object> InnerTopLeft, InnerTopRight, InnerBottomLeft, InnerBottomRight;
    Engine::Ref<Engine::Object> ConnectTopLeft, ConnectTopRight, ConnectBottomLeft, ConnectBottomRight;

    // Shows the pieces that cell (x, y) needs between its neighbours.
    void Adjust(const Switcher::CellGrid& grid, int x, int y) const;
};
BOOST_DESCRIBE_STRUCT(GridBorderView, (),
                      (Left, Top, Right, Bottom, TopLeft, TopRight, BottomLeft, BottomRight, InnerTopLeft,
                       InnerTopRight, InnerBottomLeft, InnerBottomRight, ConnectTopLeft, ConnectTopRight,
                       ConnectBottomLeft, ConnectBottomRight))

// Marks a place for what belongs to the cell and not to its item.
class GridCellElementView : public Engine::Component
{
};
BOOST_DESCRIBE_STRUCT(GridCellElementView, (), ())

// A cell of the board: its ground and frame, and the places of what lies under and over its item.
class GridCellView : public Engine::Component
{
public:
    Engine::Ref<Engine::SpriteRenderer> Background;
    Engine::Ref<Engine::SpriteRenderer> Foreground; // for looks that draw something over the ground
    Engine::Ref<GridBorderView> Border;
    Engine::Ref<Engine::Object> BaseTransform;
    Engine::Ref<Engine::Object> OverlayTransform;
};
BOOST_DESCRIBE_STRUCT(GridCellView, (), (Background, Foreground, Border, BaseTransform, OverlayTransform))

} // namespace Vorsk::Game

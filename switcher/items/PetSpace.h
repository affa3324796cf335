#pragma once

#include "engine/base/Vector.h"
#include "switcher/board/GridCoordinate.h"

// The pet board lies above the match-3 board, which is turned upside down: row 0 is the nearest to it, and
// the columns run the other way.
namespace Vorsk::Switcher
{

inline constexpr int PetSpaceMirror = 8;

constexpr GridCoordinate Flip(GridCoordinate coordinate)
{
    return {PetSpaceMirror - coordinate.X, coordinate.Y};
}

constexpr float Flip(float column)
{
    return PetSpaceMirror - column;
}

// For flights between the boards: a match-3 row is two rows high.
constexpr Engine::Vec2f ConvertToPetSpace(Engine::Vec2f position)
{
    return {Flip(position.x), -2 * (position.y + 1)};
}

constexpr Engine::Vec2f ConvertToSwitcherSpace(Engine::Vec2f position)
{
    return {Flip(position.x), -0.5f * position.y - 1};
}

// For effects that reach from cell to cell: the row below the match-3 board is the pet board's row 0.
constexpr GridCoordinate ConvertToPetSpaceAbsolute(GridCoordinate coordinate)
{
    return {Flip(coordinate).X, -coordinate.Y - 1};
}

constexpr GridCoordinate ConvertToSwitcherSpaceAbsolute(GridCoordinate petCell)
{
    return ConvertToPetSpaceAbsolute(petCell); // a half turn, there and back
}

} // namespace Vorsk::Switcher

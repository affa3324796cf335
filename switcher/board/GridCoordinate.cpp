/*
 * Converts between cells, directions and free positions on a board, and tells how cells lie to
 * each other. Steps build a new coordinate and so wrap as signed bytes, while comparisons of two
 * cells use int differences that don't wrap. A direction or index outside the known ones gives a
 * neutral answer, None or the cell itself, and not an error.
 */
#include "switcher/board/GridCoordinate.h"

#include "engine/base/Rounding.h"

#include <array>
#include <cmath>
#include <cstdlib>

namespace Vorsk::Switcher
{

GridDirection GetOppositeDirection(GridDirection direction)
{
    switch (direction)
    {
    case GridDirection::Right:
        return GridDirection::Left;
    case GridDirection::Left:
        return GridDirection::Right;
    case GridDirection::Up:
        return GridDirection::Down;
    case GridDirection::Down:
        return GridDirection::Up;
    case GridDirection::UpRight:
        return GridDirection::DownLeft;
    case GridDirection::DownLeft:
        return GridDirection::UpRight;
    case GridDirection::UpLeft:
        return GridDirection::DownRight;
    case GridDirection::DownRight:
        return GridDirection::UpLeft;
    default:
        return GridDirection::None;
    }
}

// A position of -0.7 becomes 0 here, while FloorToGridCoord makes it -1.
GridCoordinate::GridCoordinate(Engine::Vec2f position)
    : GridCoordinate(static_cast<int>(position.x), static_cast<int>(position.y))
{
}

// Nothing here looks at the size of a board: a step right from column 127 wraps to -128.
GridCoordinate GridCoordinate::GetAdjacent(GridDirection direction) const
{
    switch (direction)
    {
    case GridDirection::Right:
        return Right();
    case GridDirection::Left:
        return Left();
    case GridDirection::Up:
        return Up();
    case GridDirection::Down:
        return Down();
    case GridDirection::UpRight:
        return UpRight();
    case GridDirection::UpLeft:
        return UpLeft();
    case GridDirection::DownRight:
        return DownRight();
    case GridDirection::DownLeft:
        return DownLeft();
    default:
        return *this;
    }
}

GridCoordinate GridCoordinate::GetRandomAdjacentCoord(int index) const
{
    static constexpr std::array<GridCoordinate, 8> neighbours{
        GridCoordinate{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
    // The range test comes first, so the table is never read out of bounds.
    return index >= 0 && index < 8 ? *this + neighbours[index] : *this;
}

GridDirection GridCoordinate::GetDirectionTo(GridCoordinate other) const
{
    // The first index is the column offset plus one, the second the row offset plus one. From (2,
    // 2) to (3, 1) the offsets are 1 and -1, which reads directions[2][0], DownRight.
    static constexpr GridDirection directions[3][3] = {
        {GridDirection::DownLeft, GridDirection::Left, GridDirection::UpLeft},
        {GridDirection::Down, GridDirection::None, GridDirection::Up},
        {GridDirection::DownRight, GridDirection::Right, GridDirection::UpRight}};
    // Columns 127 and -128 are 255 apart here, so they don't count as neighbours although Right()
    // leads from one to the other.
    const int dx = other.X - X;
    const int dy = other.Y - Y;
    return std::abs(dx) <= 1 && std::abs(dy) <= 1 ? directions[dx + 1][dy + 1] : GridDirection::None;
}

bool GridCoordinate::IsAdjacentTo(GridCoordinate other) const
{
    // A diagonal neighbour sums to 2 and the cell itself to 0, so neither passes.
    return std::abs(other.X - X) + std::abs(other.Y - Y) == 1;
}

float GridCoordinate::Distance(GridCoordinate a, GridCoordinate b)
{
    const auto dx = static_cast<float>(a.X - b.X);
    const auto dy = static_cast<float>(a.Y - b.Y);
    return std::sqrt(dx * dx + dy * dy);
}

int GridCoordinate::DistanceTo(GridCoordinate other) const
{
    // Drops the fraction: a diagonal neighbour is 1.41 away and gives 1.
    return static_cast<int>(Distance(*this, other));
}

std::string GridCoordinate::ToString() const
{
    return "(" + std::to_string(X) + ", " + std::to_string(Y) + ")";
}

GridCoordinate ToGridCoord(Engine::Vec2f position)
{
    return {Engine::RoundHalfToEven(position.x), Engine::RoundHalfToEven(position.y)};
}

GridCoordinate CeilToGridCoord(Engine::Vec2f position)
{
    return {static_cast<int>(std::ceil(position.x)), static_cast<int>(std::ceil(position.y))};
}

GridCoordinate FloorToGridCoord(Engine::Vec2f position)
{
    return {static_cast<int>(std::floor(position.x)), static_cast<int>(std::floor(position.y))};
}

void WriteJson(std::string& json, const GridCoordinate& coordinate)
{
    json += "{\"X\":" + std::to_string(coordinate.X) + ",\"Y\":" + std::to_string(coordinate.Y) +
            ",\"HasValue\":" + (coordinate.HasValue() ? "true}" : "false}");
}

} // namespace Vorsk::Switcher

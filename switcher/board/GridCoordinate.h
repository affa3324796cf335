#pragma once

#include "engine/base/Vector.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <compare>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>

namespace Vorsk::Switcher
{

enum class GridDirection : std::int32_t
{
    None = 0,
    Right = 1,
    Up = 2,
    UpRight = 3,
    Left = 4,
    UpLeft = 6,
    Down = 8,
    DownRight = 9,
    DownLeft = 12
};
BOOST_DESCRIBE_ENUM(GridDirection, None, Right, Up, UpRight, Left, UpLeft, Down, DownRight, DownLeft)

GridDirection GetOppositeDirection(GridDirection direction);

// A place on a board: column X from the left, row Y from the bottom. Both wrap as signed bytes.
struct GridCoordinate
{
    std::int8_t X = 0;
    std::int8_t Y = 0;

    constexpr GridCoordinate() = default;
    constexpr GridCoordinate(int x, int y)
        : X(static_cast<std::int8_t>(x))
        , Y(static_cast<std::int8_t>(y))
    {
    }
    // Truncates toward zero.
    explicit GridCoordinate(Engine::Vec2f position);

    static const GridCoordinate Null; // no place at all
    static const GridCoordinate Zero;
    static const GridCoordinate MinusOne;
    static const GridCoordinate Max;
    // One step.
    static const GridCoordinate Above;
    static const GridCoordinate Below;
    static const GridCoordinate FixedUp;
    static const GridCoordinate FixedDown;
    static const GridCoordinate FixedLeft;
    static const GridCoordinate FixedRight;

    constexpr bool HasValue() const { return X != -128 || Y != -128; }
    constexpr bool operator==(const GridCoordinate&) const = default;

    constexpr GridCoordinate operator+(GridCoordinate other) const { return {X + other.X, Y + other.Y}; }
    constexpr GridCoordinate operator-(GridCoordinate other) const { return {X - other.X, Y - other.Y}; }

    constexpr GridCoordinate Left() const { return {X - 1, Y}; }
    constexpr GridCoordinate Right() const { return {X + 1, Y}; }
    constexpr GridCoordinate Up() const { return {X, Y + 1}; }
    constexpr GridCoordinate Down() const { return {X, Y - 1}; }
    constexpr GridCoordinate UpLeft() const { return {X - 1, Y + 1}; }
    constexpr GridCoordinate UpRight() const { return {X + 1, Y + 1}; }
    constexpr GridCoordinate DownLeft() const { return {X - 1, Y - 1}; }
    constexpr GridCoordinate DownRight() const { return {X + 1, Y - 1}; }

    GridCoordinate GetAdjacent(GridDirection direction) const;
    // 0 to 3 are the straight neighbours, 4 to 7 the diagonal ones; any other index is the cell itself.
    GridCoordinate GetRandomAdjacentCoord(int index) const;
    // None unless the other cell is one of the eight neighbours.
    GridDirection GetDirectionTo(GridCoordinate other) const;
    // Straight neighbours only.
    bool IsAdjacentTo(GridCoordinate other) const;

    static float Distance(GridCoordinate a, GridCoordinate b);
    int DistanceTo(GridCoordinate other) const;

    // The place in a board's array of cells.
    constexpr int GetIndex(int width) const { return X + width * Y; }
    // Rows from the bottom, and within a row the columns from the right.
    constexpr int GetIndexInvertedX(int width) const { return width * Y + width - X; }
    static constexpr GridCoordinate GetCoord(int index, int width) { return {index % width, index / width}; }

    Engine::Vec2f ToVector2() const { return {static_cast<float>(X), static_cast<float>(Y)}; }
    std::string ToString() const;
};
BOOST_DESCRIBE_STRUCT(GridCoordinate, (), (X, Y))

inline constexpr GridCoordinate GridCoordinate::Null{-128, -128};
inline constexpr GridCoordinate GridCoordinate::Zero{0, 0};
inline constexpr GridCoordinate GridCoordinate::MinusOne{-1, -1};
inline constexpr GridCoordinate GridCoordinate::Max{127, 127};
inline constexpr GridCoordinate GridCoordinate::Above{0, 1};
inline constexpr GridCoordinate GridCoordinate::Below{0, -1};
inline constexpr GridCoordinate GridCoordinate::FixedUp = Above;
inline constexpr GridCoordinate GridCoordinate::FixedDown = Below;
inline constexpr GridCoordinate GridCoordinate::FixedLeft{-1, 0};
inline constexpr GridCoordinate GridCoordinate::FixedRight{1, 0};

// Files also say whether it is a place; readers don't need it.
void WriteJson(std::string& json, const GridCoordinate& coordinate);

// The cell nearest to a position; exact halves go to the even one.
GridCoordinate ToGridCoord(Engine::Vec2f position);
GridCoordinate CeilToGridCoord(Engine::Vec2f position);
GridCoordinate FloorToGridCoord(Engine::Vec2f position);

} // namespace Vorsk::Switcher

template <>
struct std::hash<Vorsk::Switcher::GridCoordinate>
{
    std::size_t operator()(Vorsk::Switcher::GridCoordinate coordinate) const noexcept
    {
        const auto spread = [](int value) { return static_cast<std::uint32_t>(value ^ (value * 256)); };
        return 637u + 7u * spread(coordinate.X) + spread(coordinate.Y);
    }
};

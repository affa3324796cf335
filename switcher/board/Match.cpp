/*
 * Keeps the cells of a match free of duplicates, finds where two matches cross, and reduces a move
 * to its direction.
 */
#include "switcher/board/Match.h"

#include <algorithm>

namespace Vorsk::Switcher
{

bool Match::Contains(GridCoordinate coordinate) const
{
    return std::ranges::find(Coordinates, coordinate) != Coordinates.end();
}

void Match::Add(GridCoordinate coordinate)
{
    if (!Contains(coordinate))
        Coordinates.push_back(coordinate);
}

GridCoordinate Match::Intersection(const Match& other) const
{
    const auto shared =
        std::ranges::find_if(other.Coordinates, [this](GridCoordinate c) { return Contains(c); });
    return shared == other.Coordinates.end() ? GridCoordinate::Null : *shared;
}

Engine::Vec2f MatchFound::MatchDirection() const
{
    // From (3, 4) to (3, 2) gives {0, -1}; a tap, with both cells equal, gives {0, 0}.
    const auto sign = [](int value) { return static_cast<float>((value > 0) - (value < 0)); };
    return {sign(second.X - first.X), sign(second.Y - first.Y)};
}

} // namespace Vorsk::Switcher

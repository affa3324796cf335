#pragma once

#include "switcher/board/Match.h"

namespace Vorsk::Switcher
{

class BoardColors;

// The matcher of every level. It lists every run of three to five, every square and every crossing of runs,
// keeps those that create the most without overlapping, and lets what was left over widen them.
class DefaultMatcher final : public IMatcher
{
public:
    std::vector<Match> GetMatches(const CellGrid& grid) const override;
    MatchesFrom HasMatchesFrom(const CellGrid& grid, GridCoordinate coordinate) const override;

    // The same question of colours alone, for searches that try many swaps.
    static MatchesFrom HasMatchesFrom(const BoardColors& colors, GridCoordinate coordinate);
};

// Knows a swap that would match, but takes no match off the board. Nothing in the game uses this.
class PowerupMatcher final : public IMatcher
{
public:
    std::vector<Match> GetMatches(const CellGrid&) const override { return {}; }
    MatchesFrom HasMatchesFrom(const CellGrid& grid, GridCoordinate coordinate) const override
    {
        return DefaultMatcher().HasMatchesFrom(grid, coordinate);
    }
};

// Joins each match of lower priority, of one type or of any (None), to a higher one that it overlaps.
void RemoveOverlappingMatches(std::vector<Match>& higherPriorityMatches,
                              std::vector<Match>& lowerPriorityMatches, GridItemType removalTarget);

} // namespace Vorsk::Switcher

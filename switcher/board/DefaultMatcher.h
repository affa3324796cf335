#pragma once

#include "switcher/board/Match.h"

namespace Vorsk::Switcher
{

class ColorSnapshot;

// The matcher of every level. It lists every run of three to five, every square and every crossing of runs,
// keeps those that create the most without overlapping, and lets what was left over widen them.
class DefaultMatcher final : public IMatcher
{
public:
    std::vector<Match> GetMatches(const CellGrid& grid) const override;
    MatchesFrom HasMatchesFrom(const CellGrid& grid, GridCoordinate coordinate) const override;

    // The same question on a snapshot, for searches that try many swaps.
    static MatchesFrom HasMatchesFrom(const ColorSnapshot& colors, GridCoordinate coordinate);
};

} // namespace Vorsk::Switcher

/*
 * Joins the highlighted cells of a step with those of its move; a step out of range throws
 * std::out_of_range.
 */
#include "switcher/board/TutorialConfig.h"

namespace Vorsk::Switcher
{

std::vector<GridCoordinate> TutorialConfig::GetHighlightedTiles(int step) const
{
    const TutorialStep& shown = TutorialSteps.at(static_cast<std::size_t>(step));
    std::vector<GridCoordinate> tiles = shown.HighlightedTiles;
    tiles.insert(tiles.end(), shown.MatchingTiles.begin(), shown.MatchingTiles.end());
    return tiles;
}

} // namespace Vorsk::Switcher

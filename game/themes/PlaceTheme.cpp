/*
 * Picks the place for the player's current level, loads it and builds its landscape around the
 * board.
 */
#include "game/themes/PlaceTheme.h"

#include "engine/stage/Stage.h"
#include "game/themes/Landscape.h"
#include "levels/ILevelProgressionManager.h"

#include <algorithm>

namespace Vorsk::Game
{

void PlaceTheme::Initialise(SwitcherGridView& board, const ThemedLevel& level)
{
    GameTheme::Initialise(board, level);
    // With ten levels in each, levels 1 to 10 give 0 and level 11 gives 1; after the last place
    // the first follows again.
    const int index = std::max(_progression->CalculateCurrentLevel() - 1, 0) / LevelsInEach;
    const auto& place = Places.at(static_cast<std::size_t>(index) % Places.size());
    _lastPlace->Look = _assets->Get<Engine::Template>(place.Path);
    Stage().Instantiate(_lastPlace->Look, Owner()).Get<Landscape>().Surround(board);
}

} // namespace Vorsk::Game

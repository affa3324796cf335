#pragma once

#include "engine/stage/Tween.h"

#include <functional>

namespace Vorsk::Switcher
{
struct GridCoordinate;
}

// The ways of items between the pet board and the match-3 board. Their views fly by themselves: they set
// DisableUpdate until they have landed. Flights are told in ticks, like everything in the level.
namespace Vorsk::Game
{

class GridItemView;

// Ends any flight before: an item that turns to another cell is thrown again.
void PlaceOnPetBoard(GridItemView& view, Switcher::GridCoordinate petCell);

// Both end on a cell of the match-3 board. The height is counted in units of the screen.
Engine::Tween FlyToCell(GridItemView& view, Switcher::GridCoordinate cell, int ticks);
Engine::Tween JumpToCell(GridItemView& view, Switcher::GridCoordinate cell, float height, int ticks);

// On from where it is, when the cell at which it was thrown has lost its piece. The level has put it into the
// other one already, from where it may fall on the way.
Engine::Tween FlyOnToCell(GridItemView& view, Switcher::GridCoordinate cell, int ticks);

// A jump for which the thrower swings first.
Engine::Tween ThrowToCell(GridItemView& view, Switcher::GridCoordinate cell, std::function<void()> onLeave);

} // namespace Vorsk::Game

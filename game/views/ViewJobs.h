#pragma once

#include "engine/base/Task.h"

namespace Vorsk::Switcher
{
class GridItem;
}

namespace Vorsk::Game
{

class SwitcherGridView;

// An item that has fallen is squashed and springs back, in one and a half times the duration.
Engine::Task<> LandItemAsync(SwitcherGridView& view, const Switcher::GridItem& item, float duration);

// The pieces of a new level wait above their board, and fall into place, the lowest row first.
void LiftItems(SwitcherGridView& view);
Engine::Task<> DropInItemsAsync(SwitcherGridView& view);

} // namespace Vorsk::Game

#pragma once

#include "engine/base/Task.h"

#include <functional>
#include <vector>

namespace Vorsk::Switcher
{
class GridItem;
}

namespace Vorsk::Game
{

class SwitcherGridView;

// A short animation of the board that is the work of no single view.
struct ViewJob
{
    int ExecutionOrder = 0;
    std::function<Engine::Task<>(SwitcherGridView&)> ExecuteAsync;
};
// Those of the lowest order together, then those of the next.
Engine::Task<> ExecuteJobsAsync(SwitcherGridView& view, std::vector<ViewJob> jobs);

// An item that has fallen is squashed and springs back, in one and a half times the duration.
Engine::Task<> LandItemAsync(SwitcherGridView& view, const Switcher::GridItem& item, float duration);

// The pieces of a new level wait above their board, and fall into place, the lowest row first.
void LiftItems(SwitcherGridView& view);
Engine::Task<> DropInItemsAsync(SwitcherGridView& view);

} // namespace Vorsk::Game

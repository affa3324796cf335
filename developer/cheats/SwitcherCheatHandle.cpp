/*
 * Arms the board so that the next tap spawns a chosen item. Setup must have supplied the
 * controller first; until then a request is ignored.
 */
#include "developer/cheats/SwitcherCheatHandle.h"

#include "game/SwitcherGameController.h"
#include "switcher/simulation/SwitcherSimulation.h"

namespace Vorsk::Developer
{

namespace
{

// A coroutine of its own, so that item, cell and color are copied into its frame and outlast the
// tap's lambda. The board is held by reference and has to outlive the spawning.
Engine::Task<> SpawnAsync(Switcher::SwitcherSimulation& board, Switcher::GridItemType item,
                          Switcher::GridCoordinate cell, Switcher::GridColor color)
{
    co_await board.SpawnItemSequence(item, cell, color);
}

} // namespace

void SwitcherCheatHandle::Setup(Game::SwitcherGameController& controller, Game::SwitcherGridView&,
                                Game::RippleController&)
{
    _controller = &controller;
    _hasCheated = false;
}

void SwitcherCheatHandle::SpawnItemOnTap(Switcher::GridItemType item, Switcher::GridColor color)
{
    if (!_controller)
        return;
    Switcher::SwitcherSimulation& board = _controller->Simulation();
    board.Input().QueueTapSpawn(
        [this, &board, item, color](Switcher::GridCoordinate cell)
        {
            // Set by the tap itself; choosing an item without placing it doesn't count as
            // cheating.
            _hasCheated = true;
            board.Start(SpawnAsync(board, item, cell, color));
        });
}

} // namespace Vorsk::Developer

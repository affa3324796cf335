/*
 * Plays a short glow over one board cell, either at once or after a delay. Both ways end in
 * PlayHighlight, which asks the grid whether the cell can be a target.
 */
#include "game/views/TileHighlighter.h"

#include "engine/stage/Stage.h"
#include "game/views/SwitcherGridView.h"
#include "game/views/VfxFactory.h"
#include "switcher/board/CellGrid.h"
#include "switcher/simulation/SwitcherSimulation.h"

#include <chrono>

namespace Vorsk::Game
{

void TileHighlighter::PlayHighlight(Switcher::GridCoordinate cell)
{
    const Switcher::GridCell* target = _view.Grid().Get(cell);
    if (!target || target->NotTargetable())
        return;
    _vfxFactory.CreateAndForget(ParticleView::SingleTileHighlighter,
                                _view.TransformSwitcherCoordToWorld(cell), *_view.ItemsTransform);
}

void TileHighlighter::PlayHighlightWithDelay(Switcher::GridCoordinate cell, int milliseconds)
{
    _view.Simulation().Start(PlayLaterAsync(cell, milliseconds)); // it ends with the level
}

Engine::Task<> TileHighlighter::PlayLaterAsync(Switcher::GridCoordinate cell, int milliseconds)
{
    co_await _view.Stage().RealClock.DelayAsync(std::chrono::milliseconds(milliseconds));
    // The cell is judged after the wait, so the board as it is by then decides, not as it was at
    // the call.
    PlayHighlight(cell);
}

} // namespace Vorsk::Game

/*
 * Searches the board for possible swaps, keeps the result and announces it, but holds the search
 * back while boosters are being placed, since they replace the pieces it would look at.
 */
#include "switcher/simulation/PredictiveMatchFinder.h"

#include "engine/base/FrameClock.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/PreGameSpawnerHandler.h"

namespace Vorsk::Switcher
{

PredictiveMatchFinder::PredictiveMatchFinder(const CellGrid& grid, const GridIdleStateHandler& idleState,
                                             const PreGameSpawnerHandler& preGameSpawner,
                                             Engine::FrameClock& clock)
    : _grid(grid)
    , _idleState(idleState)
    , _preGameSpawner(preGameSpawner)
    , _clock(clock)
{
}

Engine::Task<> PredictiveMatchFinder::FindPotentialMatches()
{
    if (_preGameSpawner.IsSpawning())
    {
        while (_preGameSpawner.IsSpawning())
            co_await _clock.NextFrame();
        // A board that moves again is searched when it settles; it must not be shuffled now.
        if (!_idleState.IsGridIdle())
            co_return;
    }
    // Stored before the event is raised, so that a listener which asks PossibleSwaps gets the same
    // list.
    _possibleSwaps = FindPossibleSwaps(_grid);
    PotentialMatchesFound.Raise(_possibleSwaps);
}

} // namespace Vorsk::Switcher

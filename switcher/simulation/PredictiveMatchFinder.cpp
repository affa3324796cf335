#include "switcher/simulation/PredictiveMatchFinder.h"

#include "engine/base/FrameClock.h"
#include "switcher/board/PossibleMoves.h"
#include "switcher/simulation/PreGameSpawnerHandler.h"

namespace Vorsk::Switcher
{

PredictiveMatchFinder::PredictiveMatchFinder(const CellGrid& grid,
                                             const PreGameSpawnerHandler& preGameSpawner,
                                             Engine::FrameClock& clock)
    : _grid(grid)
    , _preGameSpawner(preGameSpawner)
    , _clock(clock)
{
}

Engine::Task<> PredictiveMatchFinder::FindPotentialMatches()
{
    while (_preGameSpawner.IsSpawning())
        co_await _clock.NextFrame();
    const std::vector<MatchFound> moves = FindPossibleSwaps(_grid);
    PotentialMatchesFound.Raise(moves);
}

} // namespace Vorsk::Switcher

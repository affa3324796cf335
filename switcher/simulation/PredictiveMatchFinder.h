#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "switcher/board/Match.h"

#include <vector>

namespace Engine
{
class FrameClock;
}

namespace Vorsk::Switcher
{

class GridIdleStateHandler;
class PreGameSpawnerHandler;

// Looks for the moves that the player has, once each time that the board settles.
class PredictiveMatchFinder
{
public:
    PredictiveMatchFinder(const CellGrid& grid, const GridIdleStateHandler& idleState,
                          const PreGameSpawnerHandler& preGameSpawner, Engine::FrameClock& clock);

    // Waits for boosters that are being placed.
    Engine::Task<> FindPotentialMatches();

    Engine::Event<const std::vector<MatchFound>&> PotentialMatchesFound;

    // What the last search found.
    const std::vector<MatchFound>& PossibleSwaps() const { return _possibleSwaps; }

private:
    const CellGrid& _grid;
    const GridIdleStateHandler& _idleState;
    const PreGameSpawnerHandler& _preGameSpawner;
    Engine::FrameClock& _clock;
    std::vector<MatchFound> _possibleSwaps;
};

} // namespace Vorsk::Switcher

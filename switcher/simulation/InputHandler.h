#pragma once

#include "engine/base/Event.h"
#include "switcher/simulation/UserInput.h"

#include <functional>
#include <queue>
#include <utility>

namespace Vorsk::Switcher
{

class CellGrid;
class GridIdleStateHandler;
class InGameBoosterHandle;
class ShuffleHandler;
class TutorialHandler;

// Every reason to refuse an input is tested here, in one order, so that a replay is refused and accepted as
// it was when it was recorded.
class InputHandler
{
public:
    InputHandler(const CellGrid& grid, const GridIdleStateHandler& idleState, const ShuffleHandler& shuffle,
                 InGameBoosterHandle& boosters, TutorialHandler& tutorial);

    // Handles the inputs in order and empties the list.
    void Tick(UserInput& input, bool isReplay);
    // The same at once, and the list stays.
    void QueueMove(const UserInput& input);
    // Gets the cell of the next tap that is taken, once.
    void QueueTapSpawn(std::function<void(GridCoordinate)> action) { _tapSpawns.push(std::move(action)); }

    // The next step of the lesson is shown when the board has come to rest.
    bool WaitsForLesson() const;

    bool InputLocked = false;

    Engine::Event<GridCoordinate, GridCoordinate> Swiped;
    Engine::Event<GridCoordinate> Tapped;
    Engine::Event<> FailedInput;

private:
    void Handle(const UserInputData& input, bool isReplay);
    bool IsRefused(const UserInputData& input, bool isReplay) const;

    const CellGrid& _grid;
    const GridIdleStateHandler& _idleState;
    const ShuffleHandler& _shuffle;
    InGameBoosterHandle& _boosters;
    TutorialHandler& _tutorial;
    std::queue<std::function<void(GridCoordinate)>> _tapSpawns;
};

} // namespace Vorsk::Switcher

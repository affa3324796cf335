/*
 * Passes each input through one chain of tests and stops at the first that applies. Refusal comes
 * first, then a booster that takes input, then the tutorial, and last the board, as a tap or a
 * swipe. Only a refused input raises FailedInput; one that is dropped further down the chain goes
 * silently.
 */
#include "switcher/simulation/InputHandler.h"

#include "switcher/board/BoardQueries.h"
#include "switcher/simulation/GridIdleStateHandler.h"
#include "switcher/simulation/InGameBoosterHandle.h"
#include "switcher/simulation/ShuffleHandler.h"
#include "switcher/simulation/TutorialHandler.h"

namespace Vorsk::Switcher
{

InputHandler::InputHandler(const CellGrid& grid, const GridIdleStateHandler& idleState,
                           const ShuffleHandler& shuffle, InGameBoosterHandle& boosters,
                           TutorialHandler& tutorial)
    : _grid(grid)
    , _idleState(idleState)
    , _shuffle(shuffle)
    , _boosters(boosters)
    , _tutorial(tutorial)
{
}

void InputHandler::Tick(UserInput& input, bool isReplay)
{
    for (const UserInputData& data : input.UserInputs)
        Handle(data, isReplay);
    input.UserInputs.clear();
}

void InputHandler::QueueMove(const UserInput& input)
{
    for (const UserInputData& data : input.UserInputs)
        Handle(data, false);
}

bool InputHandler::WaitsForLesson() const
{
    return _tutorial.IsTutorialActive() && !_idleState.IsGridIdle() &&
           !_tutorial.IsTutorialMultiMoveAllowed();
}

bool InputHandler::IsRefused(const UserInputData& input, bool isReplay) const
{
    // A replay gets past InputLocked, but the other tests hold for it as well.
    return (InputLocked && !isReplay) || input.Type == UserInputType::None || _shuffle.IsShuffling() ||
           AnyActiveColorBombs(_grid) || WaitsForLesson();
}

void InputHandler::Handle(const UserInputData& input, bool isReplay)
{
    const bool isTap = input.Type == UserInputType::Tap;
    if (IsRefused(input, isReplay))
        FailedInput.Raise();
    else if (_boosters.TakesInput())
    {
        // A swipe ends here without effect, so it can't move pieces while a booster takes the
        // input.
        if (isTap)
            _boosters.PositionsTapped(input.First);
    }
    else if (!_tutorial.IsInputValid(input))
        return;
    else if (_tutorial.ShouldEatInput())
        _tutorial.DiscardEatEvent(false);
    else if (isTap)
    {
        Tapped.Raise(input.First);
        if (_tapSpawns.empty())
            return;
        // Taken off the queue before it runs, so that it serves one tap even if it queues another
        // action.
        const auto spawn = std::move(_tapSpawns.front());
        _tapSpawns.pop();
        spawn(input.First);
    }
    else
        Swiped.Raise(input.First, input.Second);
}

} // namespace Vorsk::Switcher

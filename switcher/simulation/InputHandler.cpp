#include "switcher/simulation/InputHandler.h"

#include "switcher/board/BoardQueries.h"

namespace Vorsk::Switcher
{

InputHandler::InputHandler(const CellGrid& grid)
    : _grid(grid)
{
}

void InputHandler::Tick(UserInput& input, bool isReplay)
{
    for (const UserInputData& data : input.UserInputs)
        Handle(data, isReplay);
    input.UserInputs.clear();
}

void InputHandler::Handle(const UserInputData& input, bool isReplay)
{
    if ((InputLocked && !isReplay) || input.Type == UserInputType::None || AnyActiveColorBombs(_grid))
        FailedInput.Raise();
    else if (input.Type == UserInputType::Tap)
        Tapped.Raise(input.First);
    else if (input.Type == UserInputType::Swipe)
        Swiped.Raise(input.First, input.Second);
}

} // namespace Vorsk::Switcher

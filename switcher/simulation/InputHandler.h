#pragma once

#include "engine/base/Event.h"
#include "switcher/simulation/UserInput.h"

namespace Vorsk::Switcher
{

class CellGrid;

// Every reason to refuse an input is tested here, in one order, so that a replay is refused and accepted as
// it was when it was recorded.
class InputHandler
{
public:
    explicit InputHandler(const CellGrid& grid);

    // Handles the inputs in order and empties the list.
    void Tick(UserInput& input, bool isReplay);

    bool InputLocked = false;

    Engine::Event<GridCoordinate, GridCoordinate> Swiped;
    Engine::Event<GridCoordinate> Tapped;
    Engine::Event<> FailedInput;

private:
    void Handle(const UserInputData& input, bool isReplay);

    const CellGrid& _grid;
};

} // namespace Vorsk::Switcher

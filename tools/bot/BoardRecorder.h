#pragma once

#include "switcher/board/ActionDebugger.h"
#include "switcher/board/CellGrid.h"
#include "switcher/board/GridItem.h"

#include <string>
#include <unordered_map>
#include <vector>

namespace Vorsk::Bot
{

// Looks at a board after each tick and notes what changed, to see how it came to be as it is.
class BoardRecorder
{
public:
    explicit BoardRecorder(const Switcher::CellGrid& grid);

    void NoteTick();

    // The last changes, one a line.
    std::string Tell() const;

private:
    void Compare(Switcher::GridCoordinate coordinate, const Switcher::GridCell& before,
                 const Switcher::GridCell& now);
    void Compare(Switcher::GridCoordinate coordinate, const Switcher::GridItem& item);
    void Remember();

    const Switcher::CellGrid& _grid;
    Switcher::ActionDebugger _actions;
    std::vector<Switcher::GridCell> _cells;
    std::unordered_map<const Switcher::GridItem*, Switcher::GridItemState> _states;
};

} // namespace Vorsk::Bot

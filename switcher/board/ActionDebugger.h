#pragma once

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "switcher/board/GridCoordinate.h"

#include <boost/describe/enum.hpp>

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Vorsk::Switcher
{

class GridItem;

enum class Actions : std::int32_t
{
    None = 0,
    ItemCauseStateChange = 1,
    ItemFallingReset = 2,
    ItemFallingToSliding = 3,
    ItemSlidingToFalling = 4,
    ItemCauseToBeOccupied = 5,
    CellStateChangeSet = 6,
    CellStateChangeClear = 7,
    ItemCellInsertFailed = 8,
    ItemInsertInVoid = 9,
    SlidingConsidered = 10,
    CellWasNotEmpty = 11,
    ItemNewCellFound = 12,
    CellItemWasSetTooNull = 13
};
BOOST_DESCRIBE_ENUM(Actions, None, ItemCauseStateChange, ItemFallingReset, ItemFallingToSliding,
                    ItemSlidingToFalling, ItemCauseToBeOccupied, CellStateChangeSet, CellStateChangeClear,
                    ItemCellInsertFailed, ItemInsertInVoid, SlidingConsidered, CellWasNotEmpty,
                    ItemNewCellFound, CellItemWasSetTooNull)

struct ActionTaken
{
    GridCoordinate Coordinate;
    int Tick = 0;
    int ItemIndex = -1; // none
    Actions Action = Actions::None;
    std::string ExtraData;
};

// Notes what happened to the cells and items of a board, by tick and by round of play, for the search for
// what went wrong there.
class ActionDebugger
{
public:
    using TakenActions = std::vector<Switcher::ActionTaken>;
    using StackTraces = std::vector<std::string>;

    // Forgets everything.
    void NewGame();
    void BumpTick() { ++_tick; }
    // The round is over.
    void BumpMatch();

    void ActionTaken(GridCoordinate coordinate, Actions action, std::string extraData = {});
    void ActionTaken(GridCoordinate coordinate, Actions action, const GridItem& item,
                     std::string_view extraData = {});
    // Where in the code that was, from whoever can tell.
    void StackTraceSaver(std::string stackTrace = {}) { _activeStackTraces.push_back(std::move(stackTrace)); }

    // Of the round that is on, and of those before by their number.
    const TakenActions& GetActiveActions() const { return _activeActions; }
    const Engine::OrderedMap<int, TakenActions>& GetRoundActions() const { return _roundActions; }
    const StackTraces& GetActiveStackTraces() const { return _activeStackTraces; }
    const Engine::OrderedMap<int, StackTraces>& GetRoundStackTraces() const { return _roundStackTraces; }

    Engine::Event<> NewGameEvent;

private:
    TakenActions _activeActions;
    Engine::OrderedMap<int, TakenActions> _roundActions;
    StackTraces _activeStackTraces;
    Engine::OrderedMap<int, StackTraces> _roundStackTraces;
    int _tick = 0;
    int _round = 0;
};

} // namespace Vorsk::Switcher

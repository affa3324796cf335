#include "switcher/board/ActionDebugger.h"

#include "engine/base/Record.h"
#include "switcher/board/GridItem.h"

#include <utility>

namespace Vorsk::Switcher
{

void ActionDebugger::NewGame()
{
    _activeActions.clear();
    _roundActions.clear();
    _activeStackTraces.clear();
    _roundStackTraces.clear();
    _tick = 0;
    _round = 0;
    NewGameEvent.Raise();
}

void ActionDebugger::BumpMatch()
{
    _roundActions.insert_or_assign(_round, std::exchange(_activeActions, {}));
    _roundStackTraces.insert_or_assign(_round, std::exchange(_activeStackTraces, {}));
    ++_round;
}

void ActionDebugger::ActionTaken(GridCoordinate coordinate, Actions action, std::string extraData)
{
    _activeActions.push_back({coordinate, _tick, -1, action, std::move(extraData)});
}

void ActionDebugger::ActionTaken(GridCoordinate coordinate, Actions action, const GridItem& item,
                                 std::string_view extraData)
{
    std::string text(Engine::EnumName(item.Type));
    text += " : ";
    text += Engine::EnumName(item.Color);
    text += ' ';
    text += extraData;
    _activeActions.push_back({coordinate, _tick, item.ItemIndex, action, std::move(text)});
}

} // namespace Vorsk::Switcher

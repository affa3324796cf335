#include "game/LevelLine.h"

#include "engine/base/Record.h"
#include "engine/stage/Object.h"
#include "switcher/simulation/SwitcherLevel.h"

namespace Vorsk::Game
{

void LevelLine::Follow(Switcher::SwitcherLevel& level)
{
    _connections.push_back(level.Goals.GoalCountChanged.Connect(
        [this, &level](Switcher::GridItemType, Switcher::GridColor, int) { Update(level); }));
    _connections.push_back(
        level.Simulation.MoveCountChanged.Connect([this, &level](int, bool) { Update(level); }));
    Result->Owner().SetActive(false);
    Update(level);
}

void LevelLine::Update(const Switcher::SwitcherLevel& level)
{
    std::string goals;
    for (const Switcher::Goal& goal : level.Goals.GetCurrentGoalItems())
    {
        goals += goals.empty() ? "" : "   ";
        if (goal.Color != Switcher::GridColor::None)
            goals += std::string(Engine::EnumName(goal.Color)) + " ";
        goals += std::string(Engine::EnumName(goal.Type)) + " " + std::to_string(goal.Amount);
    }
    Goals->Content = goals;
    Moves->Content = "Moves " + std::to_string(level.Moves.Amount());
}

void LevelLine::ShowResult(bool isWon)
{
    Result->Content = isWon ? "You win!" : "Out of moves";
    Result->Owner().SetActive(true);
}

} // namespace Vorsk::Game

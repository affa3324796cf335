/*
 * Fills the interface with the goals and moves of the level on the board, then passes on each
 * change the simulation reports.
 */
#include "game/GoalsAndMoves.h"

#include "economy/WorldToGameContext.h"
#include "game/CousinCurrencyHandle.h"
#include "game/SwitcherGameController.h"
#include "game/hud/GameScreenView.h"
#include "game/views/ModelView.h"
#include "game/views/PetSimulation.h"
#include "switcher/simulation/SwitcherSimulation.h"

namespace Vorsk::Game
{

void GoalsAndMoves::FollowLevel()
{
    Switcher::SwitcherSimulation& simulation = _board.Simulation();
    // The starting values are set by hand, because the events below only tell of changes.
    _hud.SetMovesNumber(simulation.Moves().Amount());
    Switcher::IGoalsHandler& goals = simulation.GetGoalsHandler();
    if (const auto* petBoard = FindPetSimulation(simulation))
    {
        const auto& target = _context.SaveLureTarget;
        _hud.SetupZandorGoal(target ? &*target : nullptr, petBoard->PetModeType());
        _hud.SetGameSwipePetView(target ? &*target : nullptr);
    }
    else
        _hud.SetupSwitcherGoalUI(goals.GetCurrentGoalItems());
    // Assigning the array replaces the connections to the level before. A goal with 1 piece
    // missing is updated; at 0 it is finished instead.
    _connections = {
        ConnectView(goals.GoalCountChanged,
                    [this](Switcher::GridItemType type, Switcher::GridColor color, int missing) {
                        missing == 0 ? _hud.FinnishGoal(type, color) : _hud.UpdateGoal(type, color, missing);
                    }),
        ConnectView(simulation.MoveCountChanged, [this](int amount, bool) { _hud.SetMovesNumber(amount); })};
    _cousins.FollowLevel();
}

} // namespace Vorsk::Game

/*
 * Switches one goal between a number still to collect and a checkmark in its place.
 */
#include "game/hud/GameTargetView.h"

#include "core/VorskHaptics.h"
#include "switcher/items/Goals.h"
#include "ui/lookups/GoalIconFactory.h"

#include <string>

namespace Vorsk::Game
{

void GameTargetView::SetupGoal(const Switcher::Goal& goal, const Shared::GoalIconFactory& factory)
{
    // Both are set back, so a view that has shown its checkmark can take a new goal.
    checkmark->SetActive(false);
    targetLabel->SetEnabled(true);
    targetLabel->Content = std::to_string(goal.Amount);
    targetIcon->Picture = factory.GetGoalSprite(goal.Type, goal.Color, goal.Look);
}

void GameTargetView::SetupCheckmark()
{
    _haptics->LightHaptic();
    targetLabel->SetEnabled(false);
    checkmark->SetActive(true);
}

} // namespace Vorsk::Game

/*
 * Fills the panel with an item for each goal of the level. SetupGoals replaces the items of the
 * call before, and needs Construct to have supplied the icons first.
 */
#include "levels/start/TargetPanelView.h"

#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "ui/lookups/GoalIconFactory.h"

#include <string>

namespace Vorsk::Shared
{

namespace
{

// Items are wide, so that a few of them overlap.
constexpr std::size_t fewGoals = 3;
constexpr float spacingOfFew = -180;

} // namespace

void TargetPanelView::SetupGoals(const std::vector<Switcher::GoalData>& goals)
{
    // An item may be gone already, so its reference is checked before its object is destroyed.
    for (const auto& target : _spawnedTargets)
        if (target)
            target->Owner().Destroy();
    _spawnedTargets.clear();
    // Three goals get -180, four get 0.
    layoutGroup->Spacing = goals.size() <= fewGoals ? spacingOfFew : 0;
    for (const Switcher::GoalData& goal : goals)
    {
        auto& target = Stage().Instantiate(targetTemplate, *targetContainer).Get<TargetItemView>();
        target.targetIcon->Picture = _icons->GetGoalSprite(goal.Type, goal.Color, goal.Look);
        target.targetLabel->Content = std::to_string(goal.Amount);
        _spawnedTargets.emplace_back(target);
    }
}

} // namespace Vorsk::Shared

/*
 * Declares the panel of a level's goals and the item it repeats for them. The panel creates items
 * from targetTemplate below targetContainer and keeps references to them, so that the next
 * SetupGoals can remove them.
 */
#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/interface/Layout.h"
#include "switcher/board/LevelData.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::Shared
{

class GoalIconFactory;

struct TargetItemView : Engine::Component
{
    Engine::Ref<Engine::Image> targetIcon;
    Engine::Ref<Engine::Text> targetLabel;
};
BOOST_DESCRIBE_STRUCT(TargetItemView, (), (targetIcon, targetLabel))

// What the level asks for.
class TargetPanelView : public Engine::Component
{
public:
    Engine::Ref<Engine::Object> targetContainer;
    // Its instances must carry a TargetItemView, which SetupGoals asks them for.
    Engine::Asset<Engine::Template> targetTemplate;
    Engine::Ref<Engine::LayoutGroup> layoutGroup;

    void SetupGoals(const std::vector<Switcher::GoalData>& goals);

    void Construct(const GoalIconFactory& icons) { _icons = &icons; }

private:
    // Null until Construct; SetupGoals uses it without a check once there is a goal.
    const GoalIconFactory* _icons = nullptr;
    std::vector<Engine::Ref<TargetItemView>> _spawnedTargets;
};
BOOST_DESCRIBE_STRUCT(TargetPanelView, (), (targetContainer, targetTemplate, layoutGroup))

} // namespace Vorsk::Shared

#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Core
{
class VorskHaptics;
}

namespace Vorsk::Shared
{
class GoalIconFactory;
}

namespace Vorsk::Switcher
{
struct Goal;
}

namespace Vorsk::Game
{

// One kind of thing to collect: how it looks, and how many are missing.
class GameTargetView : public Engine::Component
{
public:
    Engine::Ref<Engine::Image> targetIcon;
    Engine::Ref<Engine::Text> targetLabel;
    Engine::Ref<Engine::Object> checkmark;
    Engine::Ref<Engine::Rect> self;

    void SetupGoal(const Switcher::Goal& goal, const Shared::GoalIconFactory& factory);
    // There is nothing left to collect.
    void SetupCheckmark();

    void Construct(Core::VorskHaptics& haptics) { _haptics = &haptics; }

private:
    Core::VorskHaptics* _haptics = nullptr;
};
BOOST_DESCRIBE_STRUCT(GameTargetView, (), (targetIcon, targetLabel, checkmark, self))

} // namespace Vorsk::Game

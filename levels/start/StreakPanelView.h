#pragma once

#include "engine/base/TaskScope.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Image.h"
#include "engine/stage/motion/Clip.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Vorsk::Shared
{

// A thing in the ball of rewards. It has a place for each number of things that are in the ball with it.
struct StreakBallParts
{
    Engine::Ref<Engine::Object> parent;
    std::vector<Engine::Ref<Engine::Object>> parts;
};
BOOST_DESCRIBE_STRUCT(StreakBallParts, (), (parent, parts))

// How many levels the player has won in a row, up to four, and what that brings.
class StreakPanelView : public Engine::Component
{
public:
    static constexpr int MaxStreak = 4;

    std::vector<Engine::Ref<Engine::Image>> streakBar;
    Engine::Ref<Engine::Text> streakText;
    Engine::Ref<Engine::Object> closedParent;
    Engine::Ref<Engine::Object> openParent;
    std::vector<Engine::Ref<Engine::Object>> ballParts;
    std::vector<StreakBallParts> itemsAvailable;
    std::vector<Engine::Ref<Engine::Object>> barGlowing;
    Engine::Ref<Engine::ClipPlayer> streakAnim; // its clips are named StreakBar_2to3

    // The still picture.
    void SetStreak(int streak);
    // Shows the last step of the way. One that was cut off by OnHide plays again.
    void AnimateSetStreak(int from, int to);
    void OnHide();

private:
    Engine::Task<> PlayStepAsync(int from, int to);
    void ShowNumber(int streak);

    std::string _lastPlayedClip;
    float _timeOnHide = 0;
    Engine::TaskScope _step;
};
BOOST_DESCRIBE_STRUCT(StreakPanelView, (),
                      (streakBar, streakText, closedParent, openParent, ballParts, itemsAvailable, barGlowing,
                       streakAnim))

} // namespace Vorsk::Shared

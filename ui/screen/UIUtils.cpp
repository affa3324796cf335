/*
 * Helpers for laying out and livening up the interface: arithmetic on sizes given by the caller,
 * one tween, and one wait for touches. They keep nothing between calls.
 */
#include "ui/screen/UIUtils.h"

#include "engine/base/WaitAtMost.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Tween.h"

#include <chrono>

namespace Vorsk::Shared
{

float GetCorrectResolutionValue(Engine::Vec2f screen, float value)
{
    // The factor is 1 at 1080 by 1920. At 1536 by 2048 it is 0.5625 / 0.75 = 0.75, so 100 becomes
    // 75.
    return 0.5625f / (screen.x / screen.y) * value;
}

void BounceRect(Engine::Object& rect, float scale)
{
    // The punch is measured from LocalScale, which a running bounce would still be changing.
    Engine::FinishTweens(rect);
    Engine::PunchScale(rect, rect.LocalScale * scale, 0.25f, 1, 0);
}

std::vector<Engine::Vec3f> GetRewardSpawnPoints(Engine::Vec2f screen, int numberOfItems)
{
    constexpr float distance = 230; // their texts are as wide as this
    constexpr float columns[] = {0, -distance, distance};
    std::vector<Engine::Vec3f> points;
    // Item 4 stands in column 4 % 3 = 1, at -230 from the middle, one row of 230 further down.
    for (int item = 0; item < numberOfItems; ++item)
        points.push_back({screen.x * 0.5f + columns[item % 3],
                          screen.y - 0.2f * screen.y - distance * float(item / 3) - 200, 0});
    return points;
}

Engine::Vec2f TopLeftConstrained(Engine::Vec2f place, Engine::Vec2f size, Engine::Vec2f box, float margin)
{
    // Not std::clamp, which needs its bounds in order: a thing larger than the box makes the
    // maximum smaller than the margin.
    const auto constrain = [margin](float value, float maximum) {
        return value < margin ? margin : value > maximum ? maximum : value;
    };
    return {constrain(place.x, box.x - size.x - margin), constrain(place.y, box.y - size.y - margin)};
}

Engine::Task<> UntilNobodyTouches(Engine::Stage& stage)
{
    constexpr auto patience = std::chrono::seconds(5); // a palm may rest on the edge of the screen for good
    co_await Engine::WaitAtMost(stage.Clock, patience, [&stage] { return stage.Input.Touches().empty(); });
}

} // namespace Vorsk::Shared

/*
 * Remembers a button that was touched while home was busy, and clicks it later. Tick records the
 * newest touch through ButtonAt, waits for the locks to go, and then drops the wish or hands it to
 * Press, which tests again that the button can be hit.
 */
#include "world/EarlyTap.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Object.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Costly.h"
#include "engine/stage/interface/EventSystem.h"
#include "ui/controls/ButtonView.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/screen/WorldInputToggler.h"
#include "world/QueuedEventPopups.h"
#include "world/yard/HomeScreenView.h"

#include <utility>

namespace Vorsk::World
{

void EarlyTap::Tick()
{
    const bool hasCome = _homecoming.HasBegun();
    // Once the homecoming has begun, locks other than these two don't count as showing, so a touch
    // under them clears the wish.
    const bool isShowing =
        hasCome ? _input.IsLocked(Shared::StateLock::Reward) || _input.IsLocked(Shared::StateLock::World)
                : _input.IsAnythingLocked();
    for (const Engine::Touch& touch : _stage.Input.Touches())
        if (touch.Phase == Engine::TouchPhase::Began)
            _wanted = isShowing ? ButtonAt(touch.Position) : nullptr;
    if (!_wanted || _input.IsAnythingLocked())
        return;
    // With home free but the homecoming not begun, neither branch runs and the wish waits for a
    // later tick.
    if (!_home.IsFree() || _lessons.Owner().IsActive() || _homecoming.IsOpening())
        _wanted = nullptr;
    else if (hasCome)
        Press(*std::exchange(_wanted, nullptr));
}

Shared::ButtonView* EarlyTap::ButtonAt(Engine::Vec2f screen) const
{
    const auto& touches = _stage.Root().GetInTree<Engine::EventSystem>();
    const Engine::Object* hit = touches.IsSecondTap(screen) ? nullptr : touches.HitAt(screen);
    // What is hit may lie inside a button, so the nearest parent that has one counts.
    while (hit && !hit->Find<Shared::ButtonView>())
        hit = hit->Parent();
    return hit && !hit->Find<Engine::Costly>() ? hit->Find<Shared::ButtonView>() : nullptr;
}

void EarlyTap::Press(Shared::ButtonView& button) const
{
    const Engine::Vec3f place = button.Owner().WorldPosition();
    // A button that has moved is tested where it is now, and one that something else covers is not
    // clicked.
    if (ButtonAt(Engine::Canvas::ToScreen(_stage.Screen, {place.x, place.y})) == &button)
        button.SelfButton().OnClick({});
}

} // namespace Vorsk::World

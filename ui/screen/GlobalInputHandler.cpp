/*
 * Turns the touches of each tick into events for presses and releases, and passes over other
 * phases. A coroutine can await the next press through the same event.
 */
#include "ui/screen/GlobalInputHandler.h"

#include "engine/base/Completion.h"
#include "engine/stage/Input.h"
#include "engine/stage/Screen.h"

namespace Vorsk::Shared
{

void GlobalInputHandler::Tick()
{
    for (const Engine::Touch& touch : _input.Touches())
    {
        // Touches count y from the bottom: on a screen 1000 high, 900 becomes 100.
        const Engine::Vec3f place{touch.Position.x, _screen.Size.y - touch.Position.y, 0};
        if (touch.Phase == Engine::TouchPhase::Began)
        {
            OnPointerDown.Raise(place);
            // Comes second, so a handler of OnPointerDown that connects here is still called for
            // this press.
            OnPointerDownOnce.Raise();
            OnPointerDownOnce.Clear();
        }
        else if (touch.Phase == Engine::TouchPhase::Ended)
            OnPointerUp.Raise(place);
    }
}

Engine::Task<> GlobalInputHandler::AwaitablePointerDown()
{
    Engine::Completion<> down;
    // Declared after down, to which its handler refers, and so destroyed before it.
    const Engine::Connection pressed = OnPointerDown.Connect([&down](Engine::Vec3f) { down.Complete(); });
    co_await down;
}

} // namespace Vorsk::Shared

/*
 * Passes the clicks of an engine button on to three lists of callbacks. OnCreate connects to the
 * button once, and InvokeCallbacks then picks the lists by whether an override is there.
 */
#include "ui/controls/ButtonView.h"

#include "core/Debug.h"
#include "engine/stage/Object.h"

#include <utility>

namespace Vorsk::Shared
{

void ButtonView::OnCreate()
{
    if (!button)
        button = Owner().Get<Engine::Button>();
    if (!buttonRect)
        buttonRect = Owner().Get<Engine::Rect>();
    _clicked = button->Clicked.Connect([this] { InvokeCallbacks(); });
}

Engine::Connection ButtonView::AddOverrideListener(Callback callback)
{
    if (_overrideCallback.IsEmpty())
        return _overrideCallback.Connect(std::move(callback));
    Debug::LogError("A button can only have one override callback.");
    return {};
}

void ButtonView::RemoveAllListeners()
{
    // The connection to the button itself stays, so listeners that are added later still hear
    // clicks.
    _callbackOnceList.Clear();
    _callbackList.Clear();
    _overrideCallback.Clear();
}

void ButtonView::InvokeCallbacks()
{
    if (hapticFeedback)
        _haptics->LightHaptic();
    if (!_overrideCallback.IsEmpty())
    {
        _overrideCallback.Raise();
        return;
    }
    // Those that join meanwhile wait for the next click. After an error all of them stay.
    Engine::Event<> due = std::exchange(_callbackOnceList, {});
    try
    {
        // An error in here also keeps the regular callbacks from running for this click.
        due.Raise();
    }
    catch (...)
    {
        _callbackOnceList = due;
        throw;
    }
    _callbackList.Raise();
}

Engine::Task<> AwaitClick(ButtonView& button)
{
    // Waits on the one-shot list, so a click that goes to an override leaves it waiting.
    co_await button._callbackOnceList;
}

} // namespace Vorsk::Shared

#pragma once

#include "core/VorskHaptics.h"
#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/Controls.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <string>

namespace Vorsk::Shared
{

// What code listens to on every button of the game. A click ticks in the player's hand, then runs the
// one-shot callbacks and after them the regular ones, or else the one that has taken over the button.
class ButtonView : public Engine::Component
{
public:
    bool hapticFeedback = true;
    Engine::Ref<Engine::Button> button; // the one beside it unless the template says otherwise
    Engine::Ref<Engine::Rect> buttonRect;
    Engine::Ref<Engine::Text> buttonLabel;

    // A callback ends with its connection.
    using Callback = std::function<void()>;
    Engine::Connection AddListener(Callback callback) { return _callbackList.Connect(std::move(callback)); }
    Engine::Connection AddListenerOnce(Callback callback)
    {
        return _callbackOnceList.Connect(std::move(callback));
    }
    // While there is one, clicks run nothing else, and a second one is refused.
    Engine::Connection AddOverrideListener(Callback callback);
    void RemoveOverrideCallback() { _overrideCallback.Clear(); }
    void RemoveAllListeners();

    void SetButtonLabel(const std::string& text) { buttonLabel->Content = text; }
    Engine::Button& SelfButton() const { return *button; }
    Engine::Rect& ButtonRect() const { return *buttonRect; }

    void Construct(Core::VorskHaptics& haptics) { _haptics = &haptics; }
    void OnCreate() override;

private:
    friend Engine::Task<> AwaitClick(ButtonView& button);

    void InvokeCallbacks();

    Core::VorskHaptics* _haptics = nullptr;
    Engine::Connection _clicked;
    Engine::Event<> _callbackOnceList;
    Engine::Event<> _callbackList;
    Engine::Event<> _overrideCallback;
};
BOOST_DESCRIBE_STRUCT(ButtonView, (), (hapticFeedback, button, buttonRect, buttonLabel))

// The next click that no other callback has taken over.
Engine::Task<> AwaitClick(ButtonView& button);

} // namespace Vorsk::Shared

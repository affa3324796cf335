#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/stage/Canvas.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// A window over the dimmed screen. Templates start from kit/Popup and fill Window/Content; what a popup says
// and does is a component beside this one.
class Popup : public Engine::Component
{
public:
    Engine::Ref<Engine::CanvasGroup> Dimmer;
    Engine::Ref<Engine::CanvasGroup> Window;
    Engine::Ref<Engine::Object> Content; // its parts come one after the other
    // When it has gone, touches still end on it until the player has seen what lies behind it. For those with
    // which something is paid, as he may tap twice.
    bool StaysInTheWay = false;

    // Takes touches once it has opened.
    void Show();
    // The same, above whatever it interrupts.
    void ShowInFront();
    // From here on touches reach what lies behind it. It is switched off when it has gone from the screen;
    // shown again before that, it stays.
    void Hide();
    bool IsShown() const { return _isShown; }

    // Ends when it is hidden.
    Engine::Task<> ShowUntilHiddenAsync();

private:
    Engine::Task<> WaitUntilHiddenAsync() { co_await _hidden; }

    bool _isShown = false;
    Engine::Event<> _hidden;
};
BOOST_DESCRIBE_STRUCT(Popup, (), (Dimmer, Window, Content, StaysInTheWay))

} // namespace Vorsk::Shared

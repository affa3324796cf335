#pragma once

#include "engine/stage/Canvas.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// A switch of the settings, whose knob slides: kit/Switch. Its owner handles the button.
class SettingsContainerView : public Engine::Component
{
public:
    Engine::Ref<Engine::Rect> toggles; // the knob
    Engine::Ref<Engine::CanvasGroup> off;
    Engine::Ref<Engine::CanvasGroup> on;
    Engine::Ref<ButtonView> button;

    // Slides there from the other side.
    void AnimateState(bool val);
    void SetState(bool val);
};
BOOST_DESCRIBE_STRUCT(SettingsContainerView, (), (toggles, off, on, button))

} // namespace Vorsk::Shared

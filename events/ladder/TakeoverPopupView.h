#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Clip.h"
#include "ui/controls/ButtonView.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// An event takes the whole screen, until the player goes on: events/Takeover.
class TakeoverPopupView : public Engine::Component
{
public:
    Engine::Ref<ButtonView> hideButton;
    Engine::Ref<Engine::ClipPlayer> animator;
    Engine::Asset<Engine::Clip> inClip;
    Engine::Asset<Engine::Clip> outClip;

    // Ends when it has gone. The button waits until everything is there.
    Engine::Task<> Show() { return Run(ShowAsync()); }

private:
    Engine::Task<> ShowAsync();
};
BOOST_DESCRIBE_STRUCT(TakeoverPopupView, (), (hideButton, animator, inClip, outClip))

} // namespace Vorsk::Shared

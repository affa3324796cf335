#pragma once

#include "engine/base/Task.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Clip.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Comes and goes with a clip for either way. The later call has the last word.
class AnimatedView : public Engine::Component
{
public:
    Engine::Ref<Engine::ClipPlayer> animator;
    Engine::Asset<Engine::Clip> inClip;
    Engine::Asset<Engine::Clip> outClip;

    Engine::Task<> Show(bool animate);
    Engine::Task<> Hide(bool animate);

private:
    Engine::Task<> HideAsync();
};
BOOST_DESCRIBE_STRUCT(AnimatedView, (), (animator, inClip, outClip))

} // namespace Vorsk::Shared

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
};
BOOST_DESCRIBE_STRUCT(AnimatedView, (), (animator, inClip, outClip))

// The same for what is a view of another kind. Who lets it go out runs that in the view's own tasks.
Engine::Task<> ComeIn(Engine::Object& view, Engine::Ref<Engine::ClipPlayer> animator,
                      Engine::Asset<Engine::Clip> clip, bool animate);
Engine::Task<> GoOut(Engine::Ref<Engine::Object> view, Engine::Ref<Engine::ClipPlayer> animator,
                     Engine::Asset<Engine::Clip> clip, bool animate);

} // namespace Vorsk::Shared

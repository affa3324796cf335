#pragma once

#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Ref.h"
#include "engine/stage/motion/Clip.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Vorsk::World
{

// How the whole yard moves. While guests are fed, their place belongs to it.
class MetaAmbienceHandler : public Engine::Component
{
public:
    Engine::Ref<Engine::ClipPlayer> mainAnimation;
    Engine::Asset<Engine::Clip> metaClip;
    Engine::Asset<Engine::Clip> metaClipNoNurture;

    void SetupAnimation(bool isNurtureActive)
    {
        mainAnimation->Play(isNurtureActive ? metaClip : metaClipNoNurture);
    }
};
BOOST_DESCRIBE_STRUCT(MetaAmbienceHandler, (), (mainAnimation, metaClip, metaClipNoNurture))

// One step in which the yard changes its look.
struct EnvironmentUnlockStep
{
    Engine::Ref<Engine::Object> wrapper;
    std::vector<Engine::Ref<Engine::Object>> show;
    std::vector<Engine::Ref<Engine::Object>> hide;

    void Toggle(bool toggle) const
    {
        wrapper->SetActive(true);
        for (const auto& object : show)
            object->SetActive(toggle);
        for (const auto& object : hide)
            object->SetActive(!toggle);
    }
    void ToggleWrapper(bool toggle) const { wrapper->SetActive(toggle); }
};
BOOST_DESCRIBE_STRUCT(EnvironmentUnlockStep, (), (wrapper, show, hide))

} // namespace Vorsk::World

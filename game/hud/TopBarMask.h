#pragma once

#include "engine/stage/Camera.h"
#include "engine/stage/Component.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Game
{

// Lies in the world where the upper bar covers it. So what hangs behind the bar needn't be drawn there.
class TopBarMask : public Engine::Component
{
public:
    Engine::Ref<Engine::Camera> Camera;
    Engine::Ref<Engine::Rect> topBarBackground;

    void OnLateUpdate() override;
};
BOOST_DESCRIBE_STRUCT(TopBarMask, (), (Camera, topBarBackground))

} // namespace Vorsk::Game

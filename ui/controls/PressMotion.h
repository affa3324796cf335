#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"
#include "engine/stage/interface/EventSystem.h"

#include <boost/describe/class.hpp>

namespace Vorsk::Shared
{

// Lets the button beside it give way under the finger and spring back.
class PressMotion : public Engine::Component, public Engine::IPointerTarget
{
public:
    float Scale = 0.94f;

    void OnPointerDown(const Engine::PointerEvent&) override;
    void OnPointerUp(const Engine::PointerEvent&) override;
    void OnDeactivate() override;

private:
    bool _isDown = false;
    Engine::Vec3f _rest; // its size when nobody touches it
};
BOOST_DESCRIBE_STRUCT(PressMotion, (), (Scale))

} // namespace Vorsk::Shared

#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"
#include "engine/stage/interface/EventSystem.h"

#include <boost/describe/class.hpp>

namespace Engine
{
class Scope;
}

namespace Vorsk::Audio
{
class IAudioService;
}

namespace Vorsk::Shared
{

// Lets the button beside it give way under the finger and spring back, and be heard when it is clicked.
class PressMotion : public Engine::Component, public Engine::IPointerTarget
{
public:
    float Scale = 0.94f;

    void OnCreate() override;
    void OnPointerDown(const Engine::PointerEvent&) override;
    void OnPointerUp(const Engine::PointerEvent&) override;
    void OnClick(const Engine::PointerEvent&) override;
    void OnDeactivate() override;

    // Not everybody who shows buttons has sounds.
    void Inject(Engine::Scope& services);

private:
    Audio::IAudioService* _audio = nullptr;
    bool _isDown = false;
    bool _hasGivenWay = false; // since the last click, which may switch the button off
    Engine::Vec3f _rest;       // its size when nobody touches it
};
BOOST_DESCRIBE_STRUCT(PressMotion, (), (Scale))

} // namespace Vorsk::Shared

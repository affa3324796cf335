#pragma once

#include "engine/base/Event.h"
#include "engine/stage/interface/Controls.h"

#include <boost/describe/class.hpp>

namespace Vorsk::World
{

// Tells when a finger comes down on it, wherever it lifts.
class InspectPetButton : public Engine::Button
{
public:
    Engine::Event<> Pressed;

    void OnPointerDown(const Engine::PointerEvent& event) override
    {
        Pressed.Raise();
        Engine::Button::OnPointerDown(event);
    }
};
BOOST_DESCRIBE_STRUCT(InspectPetButton, (Engine::Button), ())

} // namespace Vorsk::World

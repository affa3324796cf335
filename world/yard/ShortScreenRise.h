#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

namespace Vorsk::World
{

// Raises a part of the world where the screen is short, so that the buttons below don't cover it.
class ShortScreenRise : public Engine::Component
{
public:
    float Height = 0; // on the reference screen and wider ones; long phones need none

    void OnCreate() override;

private:
    void Rise();

    Engine::Connection _resized;
};
BOOST_DESCRIBE_STRUCT(ShortScreenRise, (), (Height))

} // namespace Vorsk::World

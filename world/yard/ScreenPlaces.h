#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"

#include <boost/describe/class.hpp>

// Where parts of the world stand so that the interface in front of them doesn't cover them on any screen.
namespace Vorsk::World
{

class ScreenPlace : public Engine::Component
{
public:
    void OnCreate() override;

private:
    virtual void Place() = 0;

    Engine::Connection _resized;
};

// Rises where the screen is short.
class ShortScreenRise : public ScreenPlace
{
public:
    float Height = 0; // on the reference screen and wider ones; long phones need none

private:
    void Place() override;
};
BOOST_DESCRIBE_STRUCT(ShortScreenRise, (), (Height))

// Keeps its distance to the lower edge, or to a system bar there.
class AboveLowerEdge : public ScreenPlace
{
public:
    float Height = 0;

private:
    void Place() override;
};
BOOST_DESCRIBE_STRUCT(AboveLowerEdge, (), (Height))

} // namespace Vorsk::World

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
    void OnActivate() override;

private:
    virtual void Place() = 0;

    Engine::Connection _resized;
};

// Rises where the screen is short, and is smaller there while guests are fed below it. The settings are those
// of the reference screen and wider ones; long phones need neither.
class ShortScreenFit : public ScreenPlace
{
public:
    float Height = 0;
    float FeedingHeight = 0;
    float FeedingScale = 1;

    void MakeRoomForFeeding()
    {
        _isFeeding = true;
        Place();
    }

private:
    void Place() override;

    bool _isFeeding = false;
};
BOOST_DESCRIBE_STRUCT(ShortScreenFit, (), (Height, FeedingHeight, FeedingScale))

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

#pragma once

#include "engine/base/Curve.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Task.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/Sprite.h"

#include <boost/describe/class.hpp>

#include <string>
#include <vector>

namespace Engine
{

// A number that changes over time. Target is the path of an object below the player's; Field is one of the
// object's own, "LocalPosition.x", "LocalRotation.z", "LocalScale.y" or "Active", or a setting of a
// component, "Image.Tint.a".
struct ClipCurve
{
    std::string Target;
    std::string Field;
    Engine::Curve Curve;
};
BOOST_DESCRIBE_STRUCT(ClipCurve, (), (Target, Field, Curve))

// Pictures shown one after the other, from their times on.
struct ClipPictures
{
    std::string Target;
    std::vector<float> Times;
    std::vector<Asset<Sprite>> Pictures;
};
BOOST_DESCRIBE_STRUCT(ClipPictures, (), (Target, Times, Pictures))

struct ClipEvent
{
    float Time = 0;
    std::string Name;
    bool Flag = false;
};
BOOST_DESCRIBE_STRUCT(ClipEvent, (), (Time, Name, Flag))

// A small movement of an object and what is below it: content/clips/NAME.json.
struct Clip
{
    std::string Name;
    float Seconds = 1;
    bool Loops = false;
    std::vector<ClipCurve> Curves;
    std::vector<ClipPictures> Pictures;
    std::vector<ClipEvent> Events;
};
BOOST_DESCRIBE_STRUCT(Clip, (), (Name, Seconds, Loops, Curves, Pictures, Events))

// Plays clips on its object. When it is activated it plays its default clip; when it is deactivated, it
// stops. At the end of a clip that doesn't loop, everything stays in its last pose.
class ClipPlayer : public Component
{
public:
    Asset<Clip> Default;
    OrderedMap<std::string, Asset<Clip>> Clips; // by the names that code uses
    bool PlaysAutomatically = true;
    float Speed = 1;

    // A clip that plays already goes on; Stop, then Play, starts it from the beginning.
    void Play();
    void Play(const std::string& name);
    // Makes it the default and starts it from the beginning.
    void Play(Asset<Clip> clip);
    void Stop();
    bool IsPlaying() const { return _playing != nullptr; }

    // Ends when the clip ends, is stopped, or its object is switched off.
    Task<> PlayAndWaitAsync();
    Task<> PlayAndWaitAsync(std::string name);
    Task<> PlayAndWaitAsync(Asset<Clip> clip);

    // A missing name answers 0.
    float Length() const;
    float Length(const std::string& name) const;
    float Time() const { return _time; }
    void SetTime(float seconds);

    // Calls the handler whenever a clip reaches an event of this name. An event that nobody handles is
    // logged.
    Connection On(const std::string& event, std::function<void(bool flag)> handler);

    void OnActivate() override;
    void OnDeactivate() override;
    void OnAnimate() override;

private:
    Asset<Clip> _playing;
    float _time = 0;
    std::map<std::string, Event<bool>> _handlers;
};
BOOST_DESCRIBE_STRUCT(ClipPlayer, (), (Default, Clips, PlaysAutomatically, Speed))

} // namespace Engine

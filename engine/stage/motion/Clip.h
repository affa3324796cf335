#pragma once

#include "engine/base/Curve.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Task.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Sprite.h"

#include <boost/describe/class.hpp>

#include <functional>
#include <map>
#include <memory>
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

// Events stand in the order of their times.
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
    std::string Name{};
    float Seconds = 1;
    bool Loops = false;
    std::vector<ClipCurve> Curves{};
    std::vector<ClipPictures> Pictures{};
    std::vector<ClipEvent> Events{};
};
BOOST_DESCRIBE_STRUCT(Clip, (), (Name, Seconds, Loops, Curves, Pictures, Events))

// A clip on one object. What it moves is looked up once.
class ClipPose
{
public:
    ClipPose(Asset<Engine::Clip> clip, Object& object);

    // Everything takes the values of this time. Objects that this switches on or off hear of it last.
    void Show(float time) const;

    const Asset<Engine::Clip> Clip;
    // What the clip moves but the object doesn't have, one a line.
    std::string Mistakes;

private:
    struct Setting
    {
        Ref<Object> Target;
        Changeable Value; // none stands for the activity of the object
        const Curve* Values;
    };
    struct Pictures
    {
        Ref<Object> Target;
        Asset<Sprite>* Shown;
        const ClipPictures* Changes;
    };

    std::vector<Setting> _settings;
    std::vector<Setting> _activities;
    std::vector<Pictures> _pictures;
};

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
    bool IsPlaying() const;

    // From the beginning. True when the clip has gone through once, or there is none; false when another one
    // took its place, it was stopped, or its object is switched off: then somebody else has the last word.
    Task<bool> PlayAndWaitAsync();
    Task<bool> PlayAndWaitAsync(std::string name);
    Task<bool> PlayAndWaitAsync(Asset<Clip> clip);

    // A missing name answers 0.
    float Length() const;
    float Length(const std::string& name) const;
    // In the clip that plays or has ended.
    float Time() const;
    // Events that are skipped are silent.
    void SetTime(float seconds);

    // What its clips move but its object doesn't have, one a line.
    std::string Mistakes() const;

    // Calls the handler whenever a clip reaches an event of this name. An event that nobody handles is
    // logged.
    Connection On(const std::string& event, std::function<void(bool flag)> handler);

    void OnActivate() override;
    void OnDeactivate() override;
    void OnAnimate() override;

private:
    struct Run;

    void Start(Asset<Clip> clip);
    void CallEvents(Run& run);
    static Task<bool> PassAsync(std::shared_ptr<Run> run, bool isLive);

    std::shared_ptr<Run> _run; // also after its end
    std::map<std::string, Event<bool>> _handlers;
};
BOOST_DESCRIBE_STRUCT(ClipPlayer, (), (Default, Clips, PlaysAutomatically, Speed))

} // namespace Engine

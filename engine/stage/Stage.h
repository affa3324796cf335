#pragma once

#include "engine/base/Event.h"
#include "engine/base/FrameClock.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Component.h"
#include "engine/stage/Input.h"
#include "engine/stage/Object.h"
#include "engine/stage/Screen.h"
#include "engine/stage/Template.h"
#include "engine/stage/Tween.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace Engine
{

class BoxCollider;
class Font;

// Everything that is shown, and its time. The window steps it once a frame; a test does so by hand, with any
// time and without a window. A frame goes in this order:
//
//     1. touches and keys are taken in; OnInput                 the event system serves buttons here
//     2. FixedTicked, OnFixedUpdate                             0 to n times, every 20 ms of game time
//     3. Ticked                                                 scopes tick, and the board places its views
//     4. OnUpdate
//     5. delays and other waits of the clocks go on
//     6. tweens
//     7. OnAnimate                                              clips, timelines, skeletons, particles
//     8. OnLateUpdate                                           what follows others
//     9. OnLayout                                               layout groups
//    10. destroyed objects leave the memory
//
// Then Draw gives the frame to the renderer. The OnStart of a new component comes before its first other
// call; one that has none starts in 4, 8 or Draw. An error in one call is logged and ends only that call.
class Stage
{
public:
    Stage();
    ~Stage();
    Stage(const Stage&) = delete;
    Stage& operator=(const Stage&) = delete;

    static constexpr FrameClock::Duration FixedStep = std::chrono::milliseconds(20);
    // The seconds of many frames add up with a small error: what is nearer to its end than this has reached
    // it.
    static constexpr float TimeTolerance = 0.0005f;

    FrameClock Clock;     // game time: Clock.TimeScale = 0 stops it
    FrameClock RealClock; // the same frames, never scaled
    Engine::Screen Screen;
    Engine::Input Input;
    Engine::Tweens Tweens;

    // Pictures of the world in a later layer lie above those in an earlier one.
    std::vector<std::string> SortingLayers{"Default"};
    // Of texts whose style names none.
    Asset<Font> DefaultFont;

    // A blast with much debris has no time to search the whole tree for each piece.
    std::vector<Ref<BoxCollider>> Colliders;

    Event<> FixedTicked;
    Event<> Ticked;

    void Step(FrameClock::Duration realTime);
    void Draw(RenderQueue& queue);

    // All objects are below it. A scene is one child of it; what survives scenes is another.
    Object& Root() { return *_root; }

    // Copies a template, or any live object. Settings, names, places and activity are copied; handlers and
    // other state are not. Before this returns, the new components have received their services from the
    // nearest scope (Object::SetServices) and all OnCreate hooks have run.
    Object& Instantiate(const Object& source, Object& parent);
    // At a place in the world.
    Object& Instantiate(const Object& source, Object& parent, Vec3f position, Vec3f rotation = {});
    // Raises an error when a setting that should name a template doesn't.
    Object& Instantiate(const Asset<Template>& source, Object& parent);
    Object& Instantiate(const Asset<Template>& source, Object& parent, Vec3f position, Vec3f rotation = {});

    // The two halves of Instantiate, for scenes: their components are registered in the scope that serves
    // them.
    Object& Build(const Object& source, Object& parent);
    void Wake(Object& object);

private:
    friend Object;
    friend Component;

    // An error ends only this call.
    template <class... Args>
    static void Call(Component& component, void (Component::*hook)(Args...), Args... args);

    void Run(Phase phase, void (Component::*hook)());
    static void DrawTree(const Object& object, const Object::Placement& parent, DrawPlace place,
                         RenderQueue& queue);
    void StartNew();
    static void StartOnce(Component& component);
    void Bury(std::unique_ptr<Object> object) { _graveyard.push_back(std::move(object)); }
    void ClearGraveyard();
    Task<> DestroyLaterAsync(Ref<Object> object, float seconds);

    std::array<std::vector<Component*>, PhaseCount> _phases;
    std::vector<Component*> _new;     // live, but not started yet
    std::vector<Component*> _changed; // a stack: components that became live or ceased to be
    FrameClock::Duration _fixedTime{};
    int _lastId = 0;
    std::vector<std::unique_ptr<Object>> _graveyard;
    std::unique_ptr<Object> _root;
    TaskScope _tasks;
};

} // namespace Engine

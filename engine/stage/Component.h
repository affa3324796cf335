#pragma once

#include "engine/base/FrameClock.h"
#include "engine/base/TaskScope.h"
#include "engine/stage/Ref.h"

#include <cstdint>

// What an object can do, one idea a class.
//
//     class LivesPanel : public Engine::Component
//     {
//     public:
//         // Set by the template.
//         Engine::Ref<Engine::Text> Count;
//         float BlinkSeconds = 0.3f;
//
//         void Construct(ILifeManager& lives); // receives services
//         void OnCreate() override;
//     };
//     BOOST_DESCRIBE_STRUCT(LivesPanel, (), (Count, BlinkSeconds))
//
// The described public fields are its settings: templates fill them by name, copies take them over. Every
// component is described, also one without settings, and registered once: components.Add<LivesPanel>().
namespace Engine
{

class Object;
class RenderQueue;
class Stage;
struct ComponentType;
struct DrawPlace;

// When in a frame a component is called. Stage.h has the whole order.
enum class Phase : std::uint8_t
{
    Input,
    FixedUpdate,
    Update,
    Animate,
    LateUpdate,
    Layout
};
inline constexpr int PhaseCount = 6;

class Component : public Referable
{
public:
    Object& Owner() const { return *_owner; }
    Engine::Stage& Stage() const;
    FrameClock& Clock() const; // the scaled time of the game

    // A component that is switched off gets no calls of the frame and draws nothing.
    void SetEnabled(bool enabled);
    bool IsEnabled() const { return _isEnabled; }
    // Enabled, on an object that is active together with all above it.
    bool IsLive() const { return _isLive; }

    // Runs a flow that nobody awaits. It ends with this object; switching the object off does not touch it.
    template <class T>
    void Start(Task<T> task)
    {
        _tasks.Start(std::move(task));
    }
    // For what others await, such as showing and hiding a view: see TaskScope::Run.
    template <class T>
    Task<T> Run(Task<T> task)
    {
        return _tasks.Run(std::move(task));
    }

    // Once, before Instantiate returns: services and settings are there, and so is the whole tree. Inactive
    // objects are no exception.
    virtual void OnCreate() {}
    // Whenever it becomes live, and when it no longer is.
    virtual void OnActivate() {}
    virtual void OnDeactivate() {}
    // Once, in the first frame in which it is live, before any other call of the frame and before it is
    // drawn.
    virtual void OnStart() {}
    // Once; all Refs to the object are empty by now.
    virtual void OnDestroy() {}

    // Every frame while it is live. Only the overridden ones cost anything.
    virtual void OnInput() {}
    virtual void OnFixedUpdate() {}
    virtual void OnUpdate() {}
    virtual void OnAnimate() {}
    virtual void OnLateUpdate() {}
    virtual void OnLayout() {}

    // While a frame is drawn, parents first. OnDrawTree changes how this object and all below it are drawn: a
    // canvas, a group with an opacity, a view that clips.
    virtual void OnDrawTree(DrawPlace&) {}
    virtual void OnDraw(RenderQueue&, const DrawPlace&) {}

private:
    friend Object;
    friend Engine::Stage;
    friend class Template;

    const ComponentType* _type = nullptr;
    Object* _owner = nullptr;
    bool _isEnabled = true;
    bool _isServed = false; // has its services
    bool _isCreated = false;
    bool _isLive = false;
    bool _knowsItIsLive = false; // has been told
    bool _isStarted = false;
    TaskScope _tasks;
};

} // namespace Engine

/*
 * Brings objects to life, runs their frames and frees them. Build copies and attaches an object;
 * Wake injects services, enters components in the phase lists and calls OnCreate. Step goes
 * through those lists, while Draw walks the tree itself. The lists hold bare pointers, so
 * destroyed objects wait in the graveyard until ClearGraveyard has taken their components off the
 * lists.
 */
#include "engine/stage/Stage.h"

#include "engine/base/Guard.h"
#include "engine/stage/Rect.h"
#include "engine/stage/RenderQueue.h"

#include <algorithm>

namespace Engine
{

namespace
{

const Object& RootOf(const Asset<Template>& source)
{
    if (!source)
        throw InvalidOperationError("There is no template to copy.");
    return source->Root();
}

} // namespace

template <class... Args>
void Stage::Call(Component& component, void (Component::*hook)(Args...), Args... args)
{
    Guard([&] { (component.*hook)(args...); });
}

// The template's body is only here, so the form for hooks without arguments is instantiated for
// other source files to link to.
template void Stage::Call(Component&, void (Component::*)());

Stage::Stage()
    : _root(std::make_unique<Object>())
{
    _root->Name = "Stage";
    // The root never passes through Wake, so its state is set by hand.
    _root->_stage = this;
    _root->_isAwake = true;
    _root->_isActive = true;
}

Stage::~Stage()
{
    // Tasks end first, while the objects they may refer to still exist. The graveyard is emptied
    // while the phase lists are still there to be swept.
    _tasks.End();
    _root->DestroyChildren();
    ClearGraveyard();
}

void Stage::Step(FrameClock::Duration realTime)
{
    RealClock.Advance(realTime);
    Clock.Advance(realTime);

    Guard([&] { Input.BeginFrame(); });
    Run(Phase::Input, &Component::OnInput);

    // What is left over carries on to the next frame: 50 ms make two steps and leave 10 ms, so
    // another 10 ms are enough for a third.
    for (_fixedTime += Clock.Delta(); _fixedTime >= FixedStep; _fixedTime -= FixedStep)
    {
        Guard([&] { FixedTicked.Raise(); });
        Run(Phase::FixedUpdate, &Component::OnFixedUpdate);
    }

    Guard([&] { Ticked.Raise(); });
    StartNew();
    Run(Phase::Update, &Component::OnUpdate);
    Clock.ResumeWaiting();
    RealClock.ResumeWaiting();
    Tweens.Advance(Clock.DeltaSeconds());
    Run(Phase::Animate, &Component::OnAnimate);
    StartNew();
    Run(Phase::LateUpdate, &Component::OnLateUpdate);
    Run(Phase::Layout, &Component::OnLayout);
    ClearGraveyard();
}

void Stage::Draw(RenderQueue& queue)
{
    // Components may have joined since the last Step, and they must start before they draw.
    StartNew();
    DrawTree(*_root, {}, {}, queue);
}

void Stage::DrawTree(const Object& object, const Object::Placement& parent, DrawPlace place,
                     RenderQueue& queue)
{
    // Each placement builds on the parent's, handed down by the recursion. The place is a copy for
    // each object, so changes reach its children but not its siblings.
    const Object::Placement placement = object.PlaceIn(parent);
    place.World = placement.World;
    place.Size = placement.Size;
    place.Pivot = placement.Area ? placement.Area->Pivot : Vec2f{0.5f, 0.5f};
    place.ObjectLayer = object.Layer;
    // All OnDrawTree hooks run before the first OnDraw, so what they change in the place holds for
    // every component of the object, whatever their order.
    for (const auto& component : object._components)
        if (component->IsLive())
            Call<DrawPlace&>(*component, &Component::OnDrawTree, place);
    for (const auto& component : object._components)
        if (component->IsLive())
            Call<RenderQueue&, const DrawPlace&>(*component, &Component::OnDraw, queue, place);
    for (const auto& child : object._children)
        if (child->IsActive())
            DrawTree(*child, placement, place, queue);
}

// Whoever joins meanwhile waits for the next frame.
void Stage::Run(Phase phase, void (Component::*hook)())
{
    const std::vector<Component*>& components = _phases[int(phase)];
    // A hook may instantiate objects, which lengthens this list and can move its storage. Hence
    // the count is taken beforehand and the loop goes by index, not by iterator.
    const std::size_t count = components.size();
    for (std::size_t index = 0; index < count; ++index)
        if (Component& component = *components[index]; component.IsLive())
        {
            StartOnce(component);
            Call(component, hook);
        }
}

void Stage::StartNew()
{
    // A start may bring others, which start as well.
    for (std::size_t index = 0; index < _new.size(); ++index)
        if (_new[index]->IsLive())
            StartOnce(*_new[index]);
    _new.clear();
}

void Stage::StartOnce(Component& component)
{
    if (component._isStarted)
        return;
    // Set before the call, so an OnStart that fails or leads back here isn't run again.
    component._isStarted = true;
    Call(component, &Component::OnStart);
}

Object& Stage::Instantiate(const Object& source, Object& parent)
{
    Object& object = Build(source, parent);
    Wake(object);
    return object;
}

Object& Stage::Instantiate(const Object& source, Object& parent, Vec3f position, Vec3f rotation)
{
    Object& object = Build(source, parent);
    // Placed between Build and Wake, so OnCreate already finds the object where it belongs.
    object.SetWorldPosition(position);
    object.SetWorldRotation(rotation);
    Wake(object);
    return object;
}

Object& Stage::Instantiate(const Asset<Template>& source, Object& parent)
{
    return Instantiate(RootOf(source), parent);
}

Object& Stage::Instantiate(const Asset<Template>& source, Object& parent, Vec3f position, Vec3f rotation)
{
    return Instantiate(RootOf(source), parent, position, rotation);
}

Object& Stage::Build(const Object& source, Object& parent)
{
    // The copy is complete before the parent adopts it, so even the parent itself can be the
    // source without the copy containing itself.
    Object& copy = parent.Adopt(source.Copy());
    copy.Enter(*this);
    return copy;
}

void Stage::Wake(Object& object)
{
    // The tree may change while the hooks run, so the list is made first.
    std::vector<Component*> created;
    Scope* services = nullptr;
    // The search begins at the object itself and stops at the first scope on the way up.
    for (const Object* above = &object; above && !services; above = above->_parent)
        services = above->_services;
    const auto inject = [&](const auto& self, Object& each, Scope* scope) -> void
    {
        // An object's own scope replaces the inherited one for itself and all below it.
        scope = each._services ? each._services : scope;
        each._isAwake = true;
        for (const auto& component : each._components)
        {
            // Each component is served and created once, even if Wake meets it again in a larger
            // tree. The walk still goes on to the children.
            if (component->_isServed)
                continue;
            component->_isServed = true;
            if (component->_type->Inject)
            {
                if (!scope)
                    throw InvalidOperationError("\"" + each.Name + "\" needs services, but no scope is set.");
                component->_type->Inject(*component, *scope);
            }
            created.push_back(component.get());
        }
        for (const auto& child : each._children)
            self(self, *child, scope);
    };
    try
    {
        inject(inject, object, services);
    }
    catch (...)
    {
        // Services are injected into the whole tree before the first OnCreate, so a failure here
        // destroys the object without any hook of this call having run.
        object.Destroy();
        throw;
    }

    for (Component* component : created)
    {
        component->_isCreated = true;
        for (int phase = 0; phase < PhaseCount; ++phase)
            if (component->_type->Phases[phase])
                _phases[phase].push_back(component);
        // An earlier OnCreate may have destroyed this owner.
        if (!component->Owner().IsDestroyed())
            Call(*component, &Component::OnCreate);
    }
    object.UpdateActivity();
}

void Stage::ClearGraveyard()
{
    if (_graveyard.empty())
        return;
    // The lists are swept before the memory is freed, as they would otherwise keep dangling
    // pointers.
    const auto isDead = [](const Component* component) { return component->Owner().IsDestroyed(); };
    for (auto& components : _phases)
        std::erase_if(components, isDead);
    std::erase_if(_new, isDead);
    // Moved out first, so anything buried while these are destroyed goes into a fresh list and
    // waits for the next call. The objects die when this function returns.
    const auto dead = std::move(_graveyard);
    _graveyard.clear();
}

Task<> Stage::DestroyLaterAsync(Ref<Object> object, float seconds)
{
    // The wait is in game time. The object may be gone by its end, which the Ref shows; then
    // nothing is left to do.
    co_await Clock.DelayAsync(FrameClock::Seconds(seconds));
    if (object)
        object->Destroy();
}

} // namespace Engine

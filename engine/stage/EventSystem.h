#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Component.h"
#include "engine/stage/Ref.h"

#include <boost/describe/class.hpp>

#include <vector>

namespace Engine
{

struct PointerEvent
{
    int Finger = 0;
    Vec2f Position; // in the world of what was hit: canvas units, or world units for a collider
    Vec2f Pressed;  // where the finger came down
    Vec2f Moved;    // since the last frame
};

// What a component implements to take touches that end on its object, or below it where nobody else takes
// them. A click is a press and a release on the same object, wherever that one has been moved meanwhile; a
// drag is no click.
class IPointerTarget
{
public:
    virtual ~IPointerTarget() = default;

    virtual void OnPointerDown(const PointerEvent&) {}
    virtual void OnPointerUp(const PointerEvent&) {}
    virtual void OnClick(const PointerEvent&) {}
    // False leaves the drag to a target further up, such as the scroll view around a button.
    virtual bool OnDragStart(const PointerEvent&) { return false; }
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnDragEnd(const PointerEvent&) {}
};

// Brings touches to what lies on top: first the canvases, then the colliders of the world. One stands on the
// stage. Switching it off (SetEnabled) stops all buttons, while Input::PointerDown goes on.
class EventSystem : public Component
{
public:
    // Whether a finger came down on the interface.
    bool IsOver(int finger) const;
    // The topmost object that takes a touch here, or none.
    Object* HitAt(Vec2f screen) const;

    void OnInput() override;

private:
    struct Press
    {
        int Finger;
        Ref<Object> Target;
        Ref<Object> Dragged;
        Vec2f Start;
        bool IsDrag = false;
    };

    std::vector<Press> _presses;
};
BOOST_DESCRIBE_STRUCT(EventSystem, (), ())

// A box in the world that takes touches, and that particles bounce off.
class BoxCollider : public Component
{
public:
    Vec2f Center;
    Vec2f Size{1, 1};
    bool TakesTouches = true;

    Vec3f WorldCenter() const;
};
BOOST_DESCRIBE_STRUCT(BoxCollider, (), (Center, Size, TakesTouches))

} // namespace Engine

#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/interface/EventSystem.h"

// The plain controls of a canvas. What a game's own buttons do beyond a click, they build on these.
namespace Engine
{

// Darkens with everything below it while a finger holds it.
class Button : public Component, public IPointerTarget
{
public:
    bool IsInteractable = true;

    Event<> Clicked;

    void OnPointerDown(const PointerEvent&) override { _isHeld = IsInteractable; }
    void OnPointerUp(const PointerEvent&) override { _isHeld = false; }
    void OnClick(const PointerEvent&) override;
    void OnDeactivate() override { _isHeld = false; }
    void OnDrawTree(DrawPlace& place) override;

private:
    bool _isHeld = false;
};
BOOST_DESCRIBE_STRUCT(Button, (), (IsInteractable))

class Toggle : public Component, public IPointerTarget
{
public:
    Ref<Object> Mark; // active while it is on
    bool IsOn = false;

    Event<bool> Changed;

    void Set(bool isOn);

    void OnCreate() override;
    void OnClick(const PointerEvent&) override;
};
BOOST_DESCRIBE_STRUCT(Toggle, (), (Mark, IsOn))

// A bar that shows a part of 1, and lets the player set it unless it is a mere display.
class Slider : public Component, public IPointerTarget
{
public:
    Ref<Rect> FillArea; // its right anchor follows the value
    Ref<Rect> Handle;   // so do both of its own
    float Value = 0;
    bool IsInteractable = false;

    // When the player sets it.
    Event<float> Changed;

    void OnPointerDown(const PointerEvent& event) override;
    bool OnDragStart(const PointerEvent&) override { return IsInteractable; }
    void OnDrag(const PointerEvent& event) override;
    void OnLayout() override;

private:
    void SetFrom(const PointerEvent& event);
};
BOOST_DESCRIBE_STRUCT(Slider, (), (FillArea, Handle, Value, IsInteractable))

} // namespace Engine

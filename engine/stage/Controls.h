#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/EventSystem.h"
#include "engine/stage/Image.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Ref.h"
#include "engine/stage/Text.h"

#include <string>

// The plain controls of a canvas. What a game's own buttons do beyond a click, they build on these.
namespace Engine
{

class Button : public Component, public IPointerTarget
{
public:
    bool IsInteractable = true;

    Event<> Clicked;

    void OnClick(const PointerEvent&) override;
};
BOOST_DESCRIBE_STRUCT(Button, (), (IsInteractable))

class Toggle : public Component, public IPointerTarget
{
public:
    Ref<Object> Mark; // active while it is on
    bool IsOn = false;

    Event<bool> Changed;

    void Set(bool isOn);
    void OnClick(const PointerEvent&) override;
};
BOOST_DESCRIBE_STRUCT(Toggle, (), (Mark, IsOn))

// A bar that shows a part of 1, and lets the player set it unless it is a mere display.
class Slider : public Component, public IPointerTarget
{
public:
    Ref<Rect> FillArea; // its right anchor follows the value
    Ref<Rect> Handle;
    float Value = 0;
    bool IsInteractable = false;

    Event<float> Changed;

    void OnPointerDown(const PointerEvent& event) override;
    bool OnDragStart(const PointerEvent&) override { return IsInteractable; }
    void OnDrag(const PointerEvent& event) override;
    void OnLayout() override;
};
BOOST_DESCRIBE_STRUCT(Slider, (), (FillArea, Handle, Value, IsInteractable))

// A line of text that the player types.
class InputField : public Component, public IPointerTarget
{
public:
    Ref<Text> Label;
    Ref<Object> Placeholder; // active while the field is empty
    Ref<Object> Cursor;
    int MaximalLength = 0; // in characters; 0 is no limit

    // At once, for typed text and for SetContent alike, but only when the text really changes. A handler may
    // set the content again.
    Event<const std::string&> Changed;
    Event<> Submitted;

    const std::string& Content() const { return _content; }
    void SetContent(const std::string& content);

    // In characters.
    int Caret() const { return _caret; }
    void SetCaret(int caret);

    void Focus();
    void Leave();
    bool HasFocus() const { return _hasFocus; }

    void OnClick(const PointerEvent&) override;
    void OnInput() override;
    void OnLayout() override;

private:
    std::string _content;
    int _caret = 0;
    bool _hasFocus = false;
};
BOOST_DESCRIBE_STRUCT(InputField, (), (Label, Placeholder, Cursor, MaximalLength))

// A window on a larger content, which the player drags and flings. It clips what it shows.
class ScrollView : public Component, public IPointerTarget
{
public:
    Ref<Rect> Content;
    bool IsHorizontal = false;
    bool IsVertical = true;
    Vec2f Velocity; // of the fling, in units a second

    Event<> DragStarted;

    // From 0, the bottom or left end, to 1, the top or right end.
    Vec2f Position() const;
    void SetPosition(Vec2f position);

    void OnPointerDown(const PointerEvent&) override;
    bool OnDragStart(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;
    void OnUpdate() override;
    void OnDrawTree(DrawPlace& place) override;
};
BOOST_DESCRIBE_STRUCT(ScrollView, (), (Content, IsHorizontal, IsVertical))

} // namespace Engine

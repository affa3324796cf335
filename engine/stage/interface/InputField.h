#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/EventSystem.h"

#include <string>

namespace Engine
{

class Button;
struct Keystroke;

// A line of text that the player types, by keys or by an input method that composes it. A finger sets the
// caret and drags over what it selects, which brings the buttons for the clipboard; a second tap on the same
// place selects all.
class InputField : public Component, public IPointerTarget
{
public:
    Ref<Text> Label;         // what it says in the template is there from the start
    Ref<Object> Placeholder; // active while the field is empty
    Ref<Object> Cursor;
    Ref<Object> Selection; // lies behind what is selected or being composed
    Ref<Object> Menu;      // around the three buttons
    Ref<Button> Cut;
    Ref<Button> Copy;
    Ref<Button> Paste;
    int MaximalLength = 100; // in characters

    // At once, for typed text and for SetContent alike, but only when the text really changes. A handler may
    // set the content again.
    Event<const std::string&> Changed;
    Event<> Submitted;

    const std::string& Content() const { return _content; }
    void SetContent(const std::string& content);

    // In characters.
    int Caret() const;
    void SetCaret(int caret);
    void Select(int first, int end);
    std::string Selected() const;

    // Only one field of the stage has the focus.
    void Focus();
    void Leave();
    bool HasFocus() const;

    void OnCreate() override;
    void OnDeactivate() override { Leave(); }
    void OnPointerDown(const PointerEvent& event) override;
    void OnClick(const PointerEvent& event) override;
    bool OnDragStart(const PointerEvent&) override { return HasFocus(); }
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent&) override;
    void OnInput() override;
    void OnLateUpdate() override;

private:
    void HandleKey(const Keystroke& keystroke);
    void HandleShortcut(int key);
    void Change(std::string content, std::size_t caret);
    // In place of what is selected.
    void Insert(std::string_view typed);
    void CutSelection();
    void CopySelection() const;
    void ShowContent();
    bool IsMenuOpen() const;
    void CloseMenu();

    void MoveCaret(std::size_t byte, bool selects);
    // The place before or after a letter, which may be several characters.
    std::size_t Beside(std::size_t byte, bool after) const;
    std::size_t BeforeLastSign() const;

    const TextLayout& Lay() const;
    std::size_t ByteAt(const PointerEvent& event) const;
    float PlaceOf(std::size_t byte) const;
    void ShowSelection(std::size_t first, std::size_t end) const;
    void PlaceAt(Object& object, float x) const;

    // Places in the content, in bytes. What lies between the two is selected.
    std::size_t _caret = 0;
    std::size_t _anchor = 0;
    std::string _content;
    std::string _composed; // shown at the caret, not yet part of the content
    bool _repeatsTap = false;
    std::vector<Connection> _clicks;
    Connection _keyboardClosed;
};
BOOST_DESCRIBE_STRUCT(InputField, (),
                      (Label, Placeholder, Cursor, Selection, Menu, Cut, Copy, Paste, MaximalLength))

} // namespace Engine

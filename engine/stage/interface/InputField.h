#pragma once

#include "engine/base/Event.h"
#include "engine/stage/Component.h"
#include "engine/stage/Object.h"
#include "engine/stage/Text.h"
#include "engine/stage/interface/EventSystem.h"

#include <string>

namespace Engine
{

// A line of text that the player types.
class InputField : public Component, public IPointerTarget
{
public:
    Ref<Text> Label;         // what it says in the template is there from the start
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

    // Only one field of the stage has the focus.
    void Focus();
    void Leave();
    bool HasFocus() const;

    void OnCreate() override;
    void OnDeactivate() override { Leave(); }
    void OnClick(const PointerEvent& event) override;
    void OnInput() override;
    void OnLateUpdate() override;

private:
    void Insert(const std::string& typed);
    void Erase(int character);

    std::string _content;
    int _caret = 0;
};
BOOST_DESCRIBE_STRUCT(InputField, (), (Label, Placeholder, Cursor, MaximalLength))

} // namespace Engine

#pragma once

#include "engine/base/Event.h"
#include "engine/base/Vector.h"

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

namespace Engine
{

enum class TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Canceled
};

struct Touch
{
    int Finger = 0;
    Vec2f Position; // screen pixels from the lower left corner
    TouchPhase Phase = TouchPhase::Began;
};

enum class KeyModifier
{
    Shift = 1,
    Command = 2 // control, or the command key of a Mac
};

// A key that went down, or text that was typed.
struct Keystroke
{
    int Key = 0; // SDL key code
    int Modifiers = 0;
    std::string Text{};

    // What was held together with the key.
    bool Has(KeyModifier modifier) const { return (Modifiers & int(modifier)) != 0; }
};

// The text that is copied and pasted. The window shares it with other programs.
class Clipboard
{
public:
    std::function<std::string()> Reader;
    std::function<void(const std::string&)> Writer;

    std::string Read() const { return Reader ? Reader() : _text; }
    void Write(const std::string& text)
    {
        _text = text;
        if (Writer)
            Writer(text);
    }

private:
    std::string _text;
};

// Fingers and keys as they are in this frame. The mouse is finger 0. The window reports what happens, or a
// test does; each frame then takes it in as a whole: a finger that goes down and up between two frames is
// down in one and up in the next.
class Input
{
public:
    // In the order in which they came down.
    std::span<const Touch> Touches() const { return _touches; }
    const Touch* Find(int finger) const;

    // Any finger, in this frame.
    bool WentDown() const;
    Vec2f MousePosition() const { return _mousePosition; }

    bool WentDown(int key) const;
    // In their order: a phone's keyboard corrects a word with many at once.
    std::span<const Keystroke> Keystrokes() const { return _keystrokes; }
    // What an input method puts together before it is typed.
    const std::string& ComposedText() const { return _composed; }
    // The id of the object that takes typed text, or 0. A phone shows its keyboard meanwhile.
    int TypesInto = 0;
    // Where it appears, in pixels. Suggestions stand beside it.
    Vec2f TypingPlace;
    Engine::Clipboard Clipboard;

    // Raised at the start of the frame, whether the interface takes touches or not.
    Event<Vec2f> PointerDown;
    Event<Vec2f> PointerUp;

    // By the player, with the phone's own key. Raised when the frame has taken in what was typed before.
    Event<> KeyboardClosed;

    // What happened since the last frame.
    void Press(int finger, Vec2f position);
    void Move(int finger, Vec2f position);
    void Lift(int finger, Vec2f position);
    void Cancel(int finger);
    void PressKey(int key, int modifiers = 0);
    void Type(const std::string& text);
    void Compose(const std::string& text);

    // Takes in what happened. The stage calls it.
    void BeginFrame();

private:
    struct Report
    {
        int Finger;
        Vec2f Position;
        TouchPhase Phase;
    };

    std::vector<Touch> _touches;
    std::vector<Report> _reports; // not taken in yet
    std::vector<int> _busyFingers;
    std::vector<Keystroke> _keystrokes;
    std::vector<Keystroke> _reportedKeystrokes;
    std::string _composed;
    std::string _reportedComposition;
    Vec2f _mousePosition;
};

} // namespace Engine

#include "engine/stage/interface/InputField.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"
#include "engine/stage/Text.h"

#include <SDL_keycode.h>

#include <algorithm>

namespace Engine
{

namespace
{

using namespace std::chrono_literals;

constexpr bool StartsCharacter(char byte)
{
    return (static_cast<unsigned char>(byte) & 0xC0) != 0x80;
}

int CountCharacters(std::string_view text)
{
    return int(std::ranges::count_if(text, StartsCharacter));
}

// Where a character begins.
std::size_t ByteOf(std::string_view text, int character)
{
    for (std::size_t byte = 0; byte < text.size(); ++byte)
        if (StartsCharacter(text[byte]) && character-- == 0)
            return byte;
    return text.size();
}

} // namespace

void InputField::OnCreate()
{
    if (Label)
        _content = Label->Content;
    _caret = CountCharacters(_content);
    if (Placeholder)
        Placeholder->SetActive(_content.empty());
    if (Cursor)
        Cursor->SetActive(false);
}

void InputField::SetContent(const std::string& content)
{
    const std::string allowed =
        MaximalLength > 0 ? content.substr(0, ByteOf(content, MaximalLength)) : content;
    if (allowed == _content)
        return;
    _content = allowed;
    SetCaret(_caret);
    if (Label)
        Label->Content = _content;
    if (Placeholder)
        Placeholder->SetActive(_content.empty());
    Changed.Raise(_content);
}

void InputField::SetCaret(int caret)
{
    _caret = std::clamp(caret, 0, CountCharacters(_content));
}

void InputField::Focus()
{
    Stage().Input.TypesInto = Owner().Id();
}

void InputField::Leave()
{
    if (HasFocus())
        Stage().Input.TypesInto = 0;
}

bool InputField::HasFocus() const
{
    return Stage().Input.TypesInto == Owner().Id();
}

void InputField::OnClick(const PointerEvent&)
{
    Focus();
}

void InputField::OnInput()
{
    if (!HasFocus())
        return;
    const Input& input = Stage().Input;
    for (const Touch& touch : input.Touches())
        if (touch.Phase == TouchPhase::Began &&
            !Owner().Get<Rect>().Contains(Canvas::FromScreen(Stage().Screen, touch.Position)))
            return Leave();

    if (!input.TypedText().empty())
        Insert(input.TypedText());
    if (input.WentDown(SDLK_BACKSPACE))
        Erase(_caret - 1);
    if (input.WentDown(SDLK_DELETE))
        Erase(_caret);
    if (input.WentDown(SDLK_LEFT))
        SetCaret(_caret - 1);
    if (input.WentDown(SDLK_RIGHT))
        SetCaret(_caret + 1);
    if (input.WentDown(SDLK_HOME))
        SetCaret(0);
    if (input.WentDown(SDLK_END))
        SetCaret(CountCharacters(_content));
    if (input.WentDown(SDLK_RETURN))
    {
        Leave();
        Submitted.Raise();
    }
}

void InputField::Insert(const std::string& typed)
{
    const int room = MaximalLength > 0 ? MaximalLength - CountCharacters(_content) : int(typed.size());
    const std::string added = typed.substr(0, ByteOf(typed, std::max(room, 0)));
    std::string content = _content;
    content.insert(ByteOf(content, _caret), added);
    _caret += CountCharacters(added);
    SetContent(content);
}

void InputField::Erase(int character)
{
    const std::size_t first = ByteOf(_content, character);
    if (character < 0 || first == _content.size())
        return;
    std::string content = _content;
    content.erase(first, ByteOf(content, character + 1) - first);
    _caret = character;
    SetContent(content);
}

// The cursor blinks between two letters.
void InputField::OnLateUpdate()
{
    if (!Cursor)
        return;
    const bool isShown = HasFocus() && Stage().RealClock.Now() % 1s < 600ms;
    Cursor->SetActive(isShown);
    const Font* font = Label ? Label->Font() : nullptr;
    if (!isShown || !font)
        return;

    const Rect& area = Label->Owner().Get<Rect>();
    const std::vector<Glyph> glyphs = font->Lay(_content, Label->Style, area.Size());
    const std::size_t byte = ByteOf(_content, _caret);
    const Glyph* before = nullptr;
    const Glyph* after = nullptr;
    for (const Glyph& glyph : glyphs)
        if (!glyph.IsOutline && !after)
            (glyph.Byte < byte ? before : after) = &glyph;

    const Align align = Label->Style.Horizontal;
    float x = align == Align::Middle ? 0 : area.Width() / (align == Align::Start ? -2 : 2);
    if (before && after)
        x = (before->Max.x + after->Min.x) / 2;
    else if (before || after)
        x = before ? before->Max.x : after->Min.x;
    const Vec2f centre = (area.LowerLeft() + area.UpperRight()) * 0.5f;
    Cursor->SetWorldPosition(Label->Owner().World().Point({centre.x + x, centre.y, 0}));
}

} // namespace Engine

#include "engine/stage/interface/InputField.h"

#include "engine/stage/Canvas.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Stage.h"
#include "engine/stage/interface/Controls.h"

#include <SDL_keycode.h>
#include <boost/locale/utf.hpp>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <unicode/uchar.h>
#include <unicode/utf8.h>
#include <utility>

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
        if (StartsCharacter(text[byte]) && character-- <= 0)
            return byte;
    return text.size();
}

// The first characters of whatever was pasted, as far as it is text. A field has one line.
std::string FirstOnOneLine(std::string_view text, int count)
{
    using Utf8 = boost::locale::utf::utf_traits<char>;
    std::string line;
    for (auto next = text.begin(); next != text.end() && count > 0;)
    {
        const auto character = next;
        const char32_t code = Utf8::decode(next, text.end());
        if (!boost::locale::utf::is_valid_codepoint(code) || code == U'\r')
            continue;
        constexpr auto breaks = U_GC_CC_MASK | U_GC_ZL_MASK | U_GC_ZP_MASK;
        (U_GET_GC_MASK(UChar32(code)) & breaks) != 0 ? line.append(" ") : line.append(character, next);
        --count;
    }
    return line;
}

} // namespace

void InputField::OnCreate()
{
    if (Label)
        _content = Label->Content;
    _caret = _anchor = _content.size();
    for (Object* object : {Cursor.Get(), Selection.Get(), Menu.Get()})
        if (object)
            object->SetActive(false);
    if (Placeholder)
        Placeholder->SetActive(_content.empty());
    const auto serve = [this](const Ref<Button>& button, auto action)
    {
        if (button)
            _clicks.push_back(button->Clicked.Connect(
                [this, action]
                {
                    action();
                    CloseMenu();
                }));
    };
    serve(Cut, [this] { CutSelection(); });
    serve(Copy, [this] { CopySelection(); });
    serve(Paste, [this] { Insert(Stage().Input.Clipboard.Read()); });
    _keyboardClosed = Stage().Input.KeyboardClosed.Connect([this] { Leave(); });
}

void InputField::SetContent(const std::string& content)
{
    std::string allowed = FirstOnOneLine(content, MaximalLength);
    const std::size_t caret = ByteOf(allowed, Caret());
    Change(std::move(allowed), caret);
}

void InputField::Change(std::string content, std::size_t caret)
{
    _caret = _anchor = caret;
    if (content == _content)
        return;
    _content = std::move(content);
    ShowContent();
    Changed.Raise(_content);
}

int InputField::Caret() const
{
    return CountCharacters(std::string_view(_content).substr(0, _caret));
}

void InputField::SetCaret(int caret)
{
    Select(caret, caret);
}

void InputField::Select(int first, int end)
{
    _anchor = ByteOf(_content, first);
    _caret = ByteOf(_content, end);
}

std::string InputField::Selected() const
{
    const auto [first, end] = std::minmax(_caret, _anchor);
    return _content.substr(first, end - first);
}

void InputField::Focus()
{
    MoveCaret(_content.size(), false);
    Stage().Input.TypesInto = Owner().Id();
}

void InputField::Leave()
{
    if (!HasFocus())
        return;
    Stage().Input.TypesInto = 0;
    // The input method ends it without a word, and the player has seen it in the field.
    Stage().Input.Compose({});
    if (!_composed.empty())
        Insert(std::exchange(_composed, {}));
    _anchor = _caret;
    CloseMenu();
    ShowContent();
}

bool InputField::IsMenuOpen() const
{
    return Menu && Menu->IsActive();
}

void InputField::CloseMenu()
{
    if (Menu)
        Menu->SetActive(false);
}

bool InputField::HasFocus() const
{
    return Stage().Input.TypesInto == Owner().Id();
}

void InputField::OnPointerDown(const PointerEvent& event)
{
    const std::size_t place = ByteAt(event);
    _repeatsTap = HasFocus() && place == _caret;
    if (HasFocus() && _composed.empty() && !IsMenuOpen())
        MoveCaret(place, false);
}

void InputField::OnClick(const PointerEvent& event)
{
    if (!HasFocus() || IsMenuOpen())
    {
        Focus();
        CloseMenu();
        MoveCaret(ByteAt(event), false);
    }
    else if (Menu && _repeatsTap && _composed.empty())
    {
        Menu->SetActive(true);
        Select(0, CountCharacters(_content));
    }
}

void InputField::OnDrag(const PointerEvent& event)
{
    if (_composed.empty())
        MoveCaret(ByteAt(event), true);
}

void InputField::OnDragEnd(const PointerEvent&)
{
    if (Menu && _caret != _anchor)
        Menu->SetActive(true);
}

void InputField::OnInput()
{
    if (!HasFocus())
        return;
    const Input& input = Stage().Input;
    if (_composed != input.ComposedText())
    {
        if (_composed.empty())
            Insert({});
        _composed = input.ComposedText();
        ShowContent();
    }
    for (const Keystroke& keystroke : input.Keystrokes())
    {
        if (!HasFocus())
            return;
        if (!keystroke.Text.empty())
            Insert(keystroke.Text);
        else if (_composed.empty()) // or the input method has the keys
            HandleKey(keystroke);
    }

    const auto contains = [&](const Object* object, Vec2f place)
    { return object && object->IsActive() && object->Get<Rect>().Contains(place); };
    for (const Touch& touch : input.Touches())
        if (const Vec2f place = Canvas::FromScreen(Stage().Screen, touch.Position);
            touch.Phase == TouchPhase::Began && !contains(&Owner(), place) && !contains(Menu.Get(), place))
            return Leave();
}

void InputField::HandleKey(const Keystroke& keystroke)
{
    if (keystroke.Has(KeyModifier::Command))
        return HandleShortcut(keystroke.Key);
    const bool selects = keystroke.Has(KeyModifier::Shift);
    switch (keystroke.Key)
    {
    case SDLK_LEFT:
    case SDLK_RIGHT:
        return MoveCaret(Beside(_caret, (keystroke.Key == SDLK_RIGHT) != Lay().RunsLeft), selects);
    case SDLK_HOME:
        return MoveCaret(0, selects);
    case SDLK_END:
        return MoveCaret(_content.size(), selects);
    case SDLK_BACKSPACE:
    case SDLK_DELETE:
        if (_anchor == _caret)
            MoveCaret(keystroke.Key == SDLK_DELETE ? Beside(_caret, true) : BeforeLastSign(), true);
        return Insert({});
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        Leave();
        return Submitted.Raise();
    default:
        return;
    }
}

void InputField::HandleShortcut(int key)
{
    switch (key)
    {
    case SDLK_a:
        return Select(0, CountCharacters(_content));
    case SDLK_c:
        return CopySelection();
    case SDLK_x:
        return CutSelection();
    case SDLK_v:
        return Insert(Stage().Input.Clipboard.Read());
    default:
        return;
    }
}

void InputField::Insert(std::string_view typed)
{
    CloseMenu();
    const auto [first, end] = std::minmax(_caret, _anchor);
    std::string content = _content;
    content.erase(first, end - first);
    const std::string added = FirstOnOneLine(typed, MaximalLength - CountCharacters(content));
    content.insert(first, added);
    Change(std::move(content), first + added.size());
}

void InputField::CutSelection()
{
    CopySelection();
    Insert({});
}

void InputField::CopySelection() const
{
    if (_caret != _anchor)
        Stage().Input.Clipboard.Write(Selected());
}

void InputField::ShowContent()
{
    if (Label)
    {
        Label->Content = _content;
        Label->Content.insert(_caret, _composed);
    }
    if (Placeholder)
        Placeholder->SetActive(_content.empty() && _composed.empty());
}

void InputField::MoveCaret(std::size_t byte, bool selects)
{
    _caret = byte;
    if (!selects)
        _anchor = byte;
}

std::size_t InputField::Beside(std::size_t byte, bool after) const
{
    const std::vector<TextCell>& cells = Lay().Cells;
    if (after)
    {
        const auto next = std::ranges::find_if(cells, [&](const TextCell& cell) { return cell.End > byte; });
        return next == cells.end() ? _content.size() : next->End;
    }
    std::size_t before = 0;
    for (const TextCell& cell : cells)
        if (cell.Byte < byte)
            before = cell.Byte;
    return before;
}

// Phones' keyboards take the vowels and tones of Hindi or Thai back one by one, to put others in their place.
// An accent goes with its letter, and a picture as a whole, for which a phone sends a key for each of its
// characters at once.
std::size_t InputField::BeforeLastSign() const
{
    if (_caret == 0)
        return 0;
    auto start = std::int32_t(_caret);
    UChar32 sign = 0;
    U8_PREV(_content.data(), 0, start, sign);
    constexpr auto typed = U_GC_L_MASK | U_GC_M_MASK;
    constexpr int firstAccent = 200; // of the classes in which marks combine
    const bool standsAlone = (U_GET_GC_MASK(sign) & typed) != 0 && u_getCombiningClass(sign) < firstAccent &&
                             !u_hasBinaryProperty(sign, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
    const bool isOneOfMany =
        std::ranges::count(Stage().Input.Keystrokes(), SDLK_BACKSPACE, &Keystroke::Key) > 1;
    return standsAlone || isOneOfMany ? std::size_t(start) : Beside(_caret, false);
}

const TextLayout& InputField::Lay() const
{
    static const TextLayout nothing;
    return Label ? Label->Lay(Label->Owner().Get<Rect>().Size()) : nothing;
}

// The nearest place between two letters.
std::size_t InputField::ByteAt(const PointerEvent& event) const
{
    if (!Label)
        return _content.size();
    const Rect& area = Label->Owner().Get<Rect>();
    const Vec3f point = Label->Owner().World().Inverse().Point({event.Position.x, event.Position.y, 0});
    const float x = point.x - (area.LowerLeft().x + area.UpperRight().x) / 2;
    std::size_t nearest = 0;
    float distance = std::abs(x - PlaceOf(0));
    for (const TextCell& cell : Lay().Cells)
        if (const float next = std::abs(x - PlaceOf(cell.End)); next < distance)
        {
            nearest = cell.End;
            distance = next;
        }
    return std::min(nearest, _content.size());
}

// Beside the letter before it, from the middle of the label.
float InputField::PlaceOf(std::size_t byte) const
{
    const std::vector<TextCell>& cells = Lay().Cells;
    for (const TextCell& cell : cells)
        if (byte > 0 && cell.End >= byte)
            return cell.RunsLeft ? cell.Min.x : cell.Max.x;
    if (!cells.empty())
        return cells[0].RunsLeft ? cells[0].Max.x : cells[0].Min.x;
    const Align align = Label->Style.Horizontal;
    const float width = Label->Owner().Get<Rect>().Width();
    return align == Align::Middle ? 0 : width / (align == Align::Start ? -2 : 2);
}

void InputField::ShowSelection(std::size_t first, std::size_t end) const
{
    float left = INFINITY;
    float right = -INFINITY;
    for (const TextCell& cell : Lay().Cells)
        if (cell.Byte >= first && cell.End <= end)
        {
            left = std::min(left, cell.Min.x);
            right = std::max(right, cell.Max.x);
        }
    Selection->SetActive(left < right);
    if (left >= right)
        return;
    Rect& area = Selection->Get<Rect>();
    area.SetSize({right - left, area.Height()});
    PlaceAt(*Selection, (left + right) / 2);
}

void InputField::PlaceAt(Object& object, float x) const
{
    const Rect& area = Label->Owner().Get<Rect>();
    const Vec2f centre = (area.LowerLeft() + area.UpperRight()) * 0.5f;
    object.SetWorldPosition(Label->Owner().World().Point({centre.x + x, centre.y, 0}));
}

// The cursor blinks between two letters.
void InputField::OnLateUpdate()
{
    const bool hasFocus = HasFocus();
    const std::size_t caret = _caret + _composed.size();
    if (Selection && Label)
        hasFocus ? ShowSelection(std::min(_caret, _anchor), std::max(caret, _anchor))
                 : Selection->SetActive(false);
    if (!Cursor)
        return;
    Cursor->SetActive(hasFocus && Label && Stage().RealClock.Now() % 1s < 600ms);
    if (!Cursor->IsActive())
        return;
    PlaceAt(*Cursor, PlaceOf(caret));
    const Vec3f place = Cursor->WorldPosition();
    Stage().Input.TypingPlace = Canvas::ToScreen(Stage().Screen, {place.x, place.y});
}

} // namespace Engine

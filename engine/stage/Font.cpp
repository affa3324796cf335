#include "engine/stage/Font.h"

#include <boost/locale/utf.hpp>

#include <algorithm>
#include <cmath>

namespace Engine
{

namespace
{

constexpr float LineHeight = 1.2f; // part of the text's size

// A character at its place in a line.
struct Character
{
    char32_t Code;
    std::size_t Byte;
    float Advance;    // part of the text's size
    float Indent = 0; // before the letter
};

struct Line
{
    std::size_t First; // of the characters
    std::size_t End;
    float Width;
};

struct Paragraph
{
    std::vector<Line> Lines;
    Vec2f Size;
    bool SplitsWords = false;
};

bool IsSpace(char32_t code)
{
    return code == U' ' || code == U'\t' || code == U'\n';
}

bool IsDigit(char32_t code)
{
    return code >= U'0' && code <= U'9';
}

void WidenDigits(std::vector<Character>& characters, LetterAtlas& letters)
{
    float widest = 0;
    for (char32_t digit = U'0'; digit <= U'9'; ++digit)
        widest = std::max(widest, letters.AdvanceOf(digit));
    for (Character& character : characters)
        if (IsDigit(character.Code))
        {
            character.Indent = (widest - character.Advance) / 2;
            character.Advance = widest;
        }
}

std::vector<Character> Decode(std::string_view text, const TextStyle& style, LetterAtlas& letters)
{
    using Utf8 = boost::locale::utf::utf_traits<char>;
    std::vector<Character> characters;
    characters.reserve(text.size());
    for (auto next = text.begin(); next != text.end();)
    {
        const auto byte = std::size_t(next - text.begin());
        char32_t code = Utf8::decode(next, text.end());
        if (!boost::locale::utf::is_valid_codepoint(code))
            code = U'\uFFFD';
        characters.push_back({code, byte, code == U'\n' ? 0 : letters.AdvanceOf(code)});
    }
    if (style.EvenDigits)
        WidenDigits(characters, letters);
    return characters;
}

// Lines end where the text says so, and before the word that would be too long,
// or within it when it fills a line of its own.
Paragraph Break(const std::vector<Character>& characters, const TextStyle& style, float size, float width)
{
    Paragraph paragraph;
    const float limit = style.WrapsLines && width > 0 ? width / size * 1.0001f : INFINITY;
    const std::size_t count = characters.size();
    std::size_t first = 0;
    do
    {
        float x = 0;
        float visible = 0; // up to the last letter
        std::size_t end = first;
        std::size_t next = count;   // where the next line begins
        std::size_t afterSpace = 0; // the last place to break at
        Line line{first, count, 0};
        float widthAtSpace = 0;
        for (; end < count; ++end)
        {
            const Character& character = characters[end];
            if (character.Code == U'\n')
            {
                next = end + 1;
                break;
            }
            x += character.Advance;
            if (IsSpace(character.Code))
            {
                afterSpace = end + 1;
                widthAtSpace = visible;
                continue;
            }
            if (x > limit && end > first)
            {
                paragraph.SplitsWords |= afterSpace == 0;
                next = afterSpace != 0 ? afterSpace : end;
                visible = afterSpace != 0 ? widthAtSpace : visible;
                end = next;
                break;
            }
            visible = x;
        }
        line.End = end;
        line.Width = visible * size;
        paragraph.SplitsWords |= visible > limit;
        paragraph.Size.x = std::max(paragraph.Size.x, line.Width);
        paragraph.Lines.push_back(line);
        first = next;
    } while (first < count);
    paragraph.Size.y = (1 + style.LineSpacing * float(paragraph.Lines.size() - 1)) * LineHeight * size;
    return paragraph;
}

float FittingSize(const std::vector<Character>& characters, const TextStyle& style, Vec2f box)
{
    const auto fits = [&](float size)
    {
        const Paragraph paragraph = Break(characters, style, size, box.x);
        return !paragraph.SplitsWords && paragraph.Size.x <= box.x && paragraph.Size.y <= box.y;
    };
    if (!style.FitsBox || box == Vec2f() || style.MinSize >= style.Size || fits(style.Size))
        return style.Size;
    float low = style.MinSize;
    float high = style.Size;
    while (high - low > 0.25f)
    {
        const float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    return low;
}

} // namespace

Font::Font(const std::filesystem::path& file, const std::filesystem::path& second)
    : _letters(file, second)
{
}

Vec2f Font::Measure(std::string_view text, const TextStyle& style, float width) const
{
    return Break(Decode(text, style, _letters), style, style.Size, width).Size;
}

std::vector<Glyph> Font::Lay(std::string_view text, const TextStyle& style, Vec2f box) const
{
    const std::vector<Character> characters = Decode(text, style, _letters);
    const float size = FittingSize(characters, style, box);
    const Paragraph paragraph = Break(characters, style, size, box.x);
    const float outline = style.Outline / style.Size;

    // How far along the free room a text begins.
    const auto share = [](Align align) {
        return align == Align::Start ? 0.0f : align == Align::Middle ? 0.5f : 1.0f;
    };
    const float top = box.y / 2 - share(style.Vertical) * (box.y - paragraph.Size.y);

    std::vector<Glyph> glyphs;
    glyphs.reserve(characters.size() * (outline > 0 ? 2 : 1));
    const auto lay = [&](float width)
    {
        // The base line lies at three quarters of a line.
        float y = top - 0.75f * LineHeight * size;
        for (const Line& line : paragraph.Lines)
        {
            float x = -box.x / 2 + share(style.Horizontal) * (box.x - line.Width);
            for (std::size_t index = line.First; index < line.End; ++index)
            {
                const Character& character = characters[index];
                if (!IsSpace(character.Code))
                {
                    const LetterAtlas::Letter& letter = _letters.Draw(character.Code, width);
                    const Vec2f start{x + character.Indent * size, y};
                    glyphs.push_back({&letter.Picture, start + letter.Min * size, start + letter.Max * size,
                                      character.Byte, width > 0});
                }
                else if (width == 0)
                    glyphs.push_back({nullptr,
                                      {x, y},
                                      {x + character.Advance * size, y + size * 0.7f},
                                      character.Byte,
                                      false});
                x += character.Advance * size;
            }
            y -= style.LineSpacing * LineHeight * size;
        }
    };
    if (outline > 0)
        lay(outline);
    lay(0);
    return glyphs;
}

} // namespace Engine

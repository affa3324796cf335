/*
 * Turns a text into placed letters and the cells a caret steps over. Lay shapes the text, looks
 * for a size that fits, breaks it into lines and, if it is still too long, cuts it for dots; then
 * a pen walks each line from left to right. Advances are parts of the text's size until they are
 * multiplied by it. Positions count from the centre of the box, with y growing upwards.
 */
#include "engine/stage/Font.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace Engine
{

namespace
{

constexpr float lineHeight = 1.2f; // part of the text's size
constexpr float baseLine = 0.75f;  // of a line, from above

using Character = ShapedText::Character;

// Of the characters.
struct Line
{
    std::size_t First;
    std::size_t VisibleEnd; // spaces follow
    std::size_t End;
    float Width;
};

// SplitsWords also covers a line that is too wide although nothing could be split. FittingSize and
// BreakEvenly turn down such a result.
struct Paragraph
{
    std::vector<Line> Lines;
    Vec2f Size;
    bool SplitsWords = false;
};

// A part of a line that is written in one go.
struct Part
{
    const ShapedText::Run* Run;
    std::size_t First;
    std::size_t End;
    int Level;
};

bool IsDigit(char32_t code)
{
    return code >= U'0' && code <= U'9';
}

// Lines end where the text says so, and before the word that would be too long, or within it when it fills a
// line of its own.
Paragraph Break(std::span<const Character> characters, const TextStyle& style, float size, float width)
{
    Paragraph paragraph;
    // In parts of the text's size, as the advances are: a width of 400 at size 40 gives 10.001.
    // The small margin keeps rounding from breaking a line that fills the width exactly.
    const float limit = style.WrapsLines && width > 0 ? width / size * 1.0001f : INFINITY;
    const std::size_t count = characters.size();
    std::size_t first = 0;
    // Runs at least once, so an empty text has one line and the height below never counts fewer
    // than that.
    do
    {
        Line line{first, first, count, 0};
        // An End of count marks that no place to break has been found yet; places found later lie
        // before it.
        Line upToWord = line;
        std::size_t next = count; // where the next line begins
        float x = 0;
        for (std::size_t index = first; index < count; ++index)
        {
            const Character& character = characters[index];
            if (character.MayBeginLine && index > first)
                upToWord = {first, line.VisibleEnd, index, line.Width};
            if (character.Code == U'\n')
            {
                line.End = index;
                next = index + 1;
                break;
            }
            // Spaces move x on but neither break the line nor widen it, so those at its end may
            // stick out.
            x += character.Advance;
            if (character.IsSpace)
                continue;
            // The first character stays whatever its width, or the loop would never advance. A
            // shape that several characters share is not cut.
            if (x > limit && index > first && character.BeginsShape)
            {
                const bool splitsWord = upToWord.End == count;
                paragraph.SplitsWords |= splitsWord;
                line.End = index;
                if (!splitsWord)
                    line = upToWord;
                next = line.End;
                break;
            }
            line.VisibleEnd = index + 1;
            line.Width = x;
        }
        paragraph.SplitsWords |= line.Width > limit;
        line.Width *= size;
        paragraph.Size.x = std::max(paragraph.Size.x, line.Width);
        paragraph.Lines.push_back(line);
        first = next;
    } while (first < count);
    // The first line counts in full, the others by their spacing: three lines at size 40 and
    // spacing 1.5 are (1 + 3) * 1.2 * 40 = 192 high.
    paragraph.Size.y = (1 + style.LineSpacing * float(paragraph.Lines.size() - 1)) * lineHeight * size;
    return paragraph;
}

// The widest line hands words down for as long as that takes no further line: no last word stands alone below
// lines that could spare some.
Paragraph BreakEvenly(std::span<const Character> characters, const TextStyle& style, float size, float width)
{
    Paragraph paragraph = Break(characters, style, size, width);
    while (style.WrapsLines && paragraph.Lines.size() > 1 && paragraph.Size.x > 0)
    {
        // Slightly less than the widest line, so that this line has to give something up. Each
        // round gets narrower until a word would split or a line be added, which ends the loop.
        Paragraph narrower = Break(characters, style, size, paragraph.Size.x * 0.999f);
        if (narrower.SplitsWords || narrower.Lines.size() > paragraph.Lines.size())
            break;
        paragraph = std::move(narrower);
    }
    return paragraph;
}

bool IsWithin(const Paragraph& paragraph, Vec2f box)
{
    return paragraph.Size.x <= box.x && paragraph.Size.y <= box.y;
}

float FittingSize(std::span<const Character> characters, const TextStyle& style, Vec2f box)
{
    const auto fits = [&](float size)
    {
        const Paragraph paragraph = Break(characters, style, size, box.x);
        return !paragraph.SplitsWords && IsWithin(paragraph, box);
    };
    if (!style.FitsBox || box == Vec2f() || style.MinSize >= style.Size || fits(style.Size))
        return style.Size;
    float low = style.MinSize;
    float high = style.Size;
    // Halves the range until it is at most a quarter wide: from 10 to 40 takes seven rounds. The
    // result is a size that fitted, or MinSize, which is not tried here; Lay deals with a text
    // that is too long even then.
    while (high - low > 0.25f)
    {
        const float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    return low;
}

// Where a text may be cut for dots, in bytes: behind a letter.
std::vector<std::size_t> PlacesForDots(std::span<const Character> characters)
{
    // In rising order, which the search in Lay relies on. The place before the first letter is
    // left out, as Lay falls back to it by itself.
    std::vector<std::size_t> places;
    for (std::size_t index = 1; index < characters.size(); ++index)
        if (characters[index].BeginsLetter && !characters[index - 1].IsSpace)
            places.push_back(characters[index].Byte);
    return places;
}

// From left to right. Spaces at the end of a line go with the line, not with the word before them.
std::vector<Part> Arrange(const ShapedText& text, const Line& line)
{
    std::vector<Part> parts;
    int highest = 0;
    for (const ShapedText::Run& run : text.Runs)
    {
        const auto add = [&](std::size_t first, std::size_t end, int level)
        {
            first = std::max(first, run.First);
            end = std::min(end, run.End);
            if (first >= end)
                return;
            parts.push_back({&run, first, end, level});
            highest = std::max(highest, level);
        };
        add(line.First, line.VisibleEnd, text.Characters[run.First].Level);
        add(line.VisibleEnd, line.End, text.Characters[run.First].LineLevel);
    }
    // From the deepest level outwards, each stretch at that level or above is turned round. Parts
    // a, b, c, d with levels 0, 1, 1, 0 come out as a, c, b, d.
    for (int level = highest; level > 0; --level)
        for (auto first = parts.begin(); first != parts.end();)
        {
            const auto isNested = [&](const Part& part) { return part.Level >= level; };
            first = std::find_if(first, parts.end(), isNested);
            const auto end = std::find_if_not(first, parts.end(), isNested);
            std::reverse(first, end);
            first = end;
        }
    return parts;
}

// The letters of one shape share its width.
void AddCells(const ShapedText& text, std::size_t first, Vec2f start, float size,
              std::vector<TextCell>& cells)
{
    const std::span<const Character> characters = text.Characters;
    std::size_t end = first + 1;
    while (end < characters.size() && !characters[end].BeginsShape && characters[end].Code != U'\n')
        ++end;
    const auto isLetter = [](const Character& character) { return character.BeginsLetter; };
    // At least 1, since the width is divided by it.
    const auto count =
        std::max<std::ptrdiff_t>(1, std::ranges::count_if(characters.subspan(first, end - first), isLetter));
    const bool runsLeft = characters[first].Level % 2 != 0;
    const float width = characters[first].Advance * size / float(count);
    for (std::size_t index = first, place = 0; index < end; ++place)
    {
        std::size_t next = index + 1;
        while (next < end && !characters[next].BeginsLetter)
            ++next;
        // In a shape written to the left the first letter stands rightmost. With an advance of 0.6
        // at size 40, two letters get 12 each, and the first begins 12 after the start.
        const float x = start.x + width * float(runsLeft ? std::size_t(count) - 1 - place : place);
        cells.push_back({characters[index].Byte,
                         next < characters.size() ? characters[next].Byte : text.Size,
                         {x, start.y - (1 - baseLine) * lineHeight * size},
                         {x + width, start.y + baseLine * lineHeight * size},
                         runsLeft});
        index = next;
    }
}

// The spaces at the end of a line that is written to the left.
float SpacesBefore(std::span<const Character> characters, const Line& line)
{
    // Arrange puts these spaces at the left end, in front of the words. Lay begins the line
    // further left by their width, so that the visible words keep their alignment.
    float width = 0;
    if (line.End > line.VisibleEnd && characters[line.VisibleEnd].LineLevel % 2 != 0)
        for (const Character& space : characters.subspan(line.VisibleEnd, line.End - line.VisibleEnd))
            width += space.Advance;
    return width;
}

// How far along the free room a text begins.
float ShareBefore(Align align)
{
    return align == Align::Start ? 0.0f : align == Align::Middle ? 0.5f : 1.0f;
}

} // namespace

Font::Font(const std::vector<std::filesystem::path>& typefaces, std::shared_ptr<IDeviceTypefaces> device)
    : _shaper(typefaces, std::move(device))
{
    // The list needs at least one typeface, as the first one is read here.
    _letters.AddBaked(_shaper.MainTypeface(), typefaces[0]);
    _zeroWidth = _shaper.Shape("0").Characters[0].Advance;
}

ShapedText Font::Shape(std::string_view text, const TextStyle& style) const
{
    ShapedText shaped = _shaper.Shape(text);
    if (style.EvenDigits)
        for (ShapedText::Run& run : shaped.Runs)
            for (ShapedText::Shape& shape : run.Shapes)
                if (Character& character = shaped.Characters[shape.Character]; IsDigit(character.Code))
                {
                    // Centres the digit in its new width: with a zero of 0.6, a digit of 0.4 moves
                    // by 0.1. Shape and character must get the same advance, because Break adds up
                    // the characters' and the pen in Lay follows the shapes'.
                    shape.Offset.x += (_zeroWidth - shape.Advance) / 2;
                    shape.Advance = character.Advance = _zeroWidth;
                }
    return shaped;
}

Vec2f Font::Measure(std::string_view text, const TextStyle& style, float width) const
{
    // At the full size of the style, without shrinking or evening out lines, so Lay may come out
    // smaller.
    return Break(Shape(text, style).Characters, style, style.Size, width).Size;
}

TextLayout Font::Lay(std::string_view text, const TextStyle& style, Vec2f box) const
{
    ShapedText shaped = Shape(text, style);
    const float size = FittingSize(shaped.Characters, style, box);
    Paragraph paragraph = BreakEvenly(shaped.Characters, style, size, box.x);
    // At least one line high, so a box lower than that doesn't cut a single line.
    const Vec2f room{box.x, std::max(box.y, lineHeight * size)};
    const bool isTooLong =
        style.FitsBox && box != Vec2f() && !shaped.Characters.empty() && !IsWithin(paragraph, room);
    if (isTooLong)
    {
        // A letter that no longer joins the next one may be wider, and the dots come from its typeface.
        const auto cut = [&](std::size_t end)
        { return Shape(std::string(text.substr(0, end)).append("…"), style); };
        const auto fits = [&](std::size_t end)
        { return IsWithin(Break(cut(end).Characters, style, size, box.x), room); };
        const std::vector<std::size_t> places = PlacesForDots(shaped.Characters);
        const auto tooFar = std::ranges::partition_point(places, fits);
        // The last place that still fits, or the dots alone when none does. The search takes it
        // that once a cut is too long, all longer ones are too.
        shaped = cut(tooFar == places.begin() ? 0 : *std::prev(tooFar));
        // Broken in the same way as in the test above, so that it keeps to the room.
        paragraph = Break(shaped.Characters, style, size, box.x);
    }

    TextLayout layout{.Size = size,
                      .RunsLeft = !shaped.Characters.empty() && shaped.Characters[0].LineLevel % 2 != 0,
                      .Letters = {},
                      .Cells = {}};
    Vec2f pen;
    // A single line at size 40 in the middle of a box 100 high is 48 high, so its base line lies
    // at 50 - 26 - 36 = -12.
    pen.y =
        box.y / 2 - ShareBefore(style.Vertical) * (box.y - paragraph.Size.y) - baseLine * lineHeight * size;
    for (const Line& line : paragraph.Lines)
    {
        pen.x = -box.x / 2 + ShareBefore(style.Horizontal) * (box.x - line.Width) -
                SpacesBefore(shaped.Characters, line) * size;
        for (const Part& part : Arrange(shaped, line))
        {
            // No shape of this part has this index, so the first one gets its cells. Further
            // shapes of the same character, such as a separate accent, add none.
            std::size_t last = part.End;
            for (const ShapedText::Shape& shape : part.Run->Shapes)
            {
                if (shape.Character < part.First || shape.Character >= part.End)
                    continue;
                if (std::exchange(last, shape.Character) != shape.Character)
                    AddCells(shaped, shape.Character, pen, size, layout.Cells);
                const LetterAtlas::Letter& letter = _letters.Find(*part.Run->Face, shape.Id);
                // What has no texture is not placed, yet the pen moves on by its advance.
                if (letter.Texture)
                    layout.Letters.push_back({&letter, pen + (shape.Offset + Vec2f{Boldness / 2, 0}) * size});
                pen.x += shape.Advance * size;
            }
        }
        pen.y -= style.LineSpacing * lineHeight * size;
    }
    // They were added from left to right, which differs from the text's order where parts run
    // left.
    std::ranges::sort(layout.Cells, {}, &TextCell::Byte);
    if (isTooLong)
        layout.Cells.back().End = text.size(); // the dots stand for the rest
    return layout;
}

} // namespace Engine

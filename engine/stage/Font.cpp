#include "engine/stage/Font.h"

#include "engine/base/Files.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/RenderQueue.h"

#include <boost/locale/utf.hpp>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <utility>

namespace Engine
{

namespace
{

// The letters are drawn a little bolder than the typeface has them. Parts of
// their size, as all measures here.
constexpr float Boldness = 0.02f;
constexpr float LineHeight = 1.2f;

// Letters are drawn once, as the distances to their edges, and shown in every size.
constexpr int LetterPixels = 64;
constexpr int PageSize = 1024;

struct FreeTypeError : ContentError
{
    FreeTypeError()
        : ContentError("this is no typeface that can be drawn")
    {
    }
};

void Check(FT_Error error)
{
    if (error != 0)
        throw FreeTypeError();
}

class Library
{
public:
    Library() { Check(FT_Init_FreeType(&_library)); }
    ~Library() { FT_Done_FreeType(_library); }
    Library(const Library&) = delete;
    Library& operator=(const Library&) = delete;

    operator FT_Library() const { return _library; }

private:
    FT_Library _library = nullptr;
};

class Typeface
{
public:
    Typeface(FT_Library library, const std::filesystem::path& file)
    {
        std::optional<std::string> bytes = ReadFile(file);
        if (!bytes)
            throw ContentError(file.string() + ": the file is missing");
        _bytes = std::move(*bytes);
        if (FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(_bytes.data()),
                               FT_Long(_bytes.size()), 0, &_face) != 0)
            throw ContentError(file.string() + ": this is no typeface");
    }

    ~Typeface() { FT_Done_Face(_face); }
    Typeface(const Typeface&) = delete;
    Typeface& operator=(const Typeface&) = delete;

    FT_Face Face() const { return _face; }

private:
    std::string _bytes;
    FT_Face _face = nullptr;
};

// A character at its place in a line.
struct Character
{
    char32_t Code;
    std::size_t Byte;
    float Advance; // part of the text's size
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

class AtlasFont final : public Font
{
public:
    AtlasFont(const std::filesystem::path& file, const std::filesystem::path& second)
        : _typefaces{{_library, file}, {_library, second}}
    {
    }

    std::vector<Glyph> Lay(std::string_view text, const TextStyle& style, Vec2f box) const override;
    Vec2f Measure(std::string_view text, const TextStyle& style, float width) const override
    {
        return Break(Decode(text), style, style.Size, width).Size;
    }

private:
    // A drawn letter. Its box counts from the start of the base line, in parts of
    // the text's size.
    struct Drawn
    {
        Sprite Picture;
        Vec2f Min;
        Vec2f Max;
    };

    // Code, width of the outline in the drawn letter.
    using DrawnKey = std::pair<char32_t, int>;

    std::vector<Character> Decode(std::string_view text) const;
    static Paragraph Break(const std::vector<Character>& characters, const TextStyle& style, float size,
                           float width);
    static float FittingSize(const std::vector<Character>& characters, const TextStyle& style, Vec2f box);
    FT_Face FaceFor(char32_t code) const;
    float AdvanceOf(char32_t code) const;
    const Drawn& Draw(const DrawnKey& key) const;
    Box Reserve(int width, int height) const;

    Library _library;
    Typeface _typefaces[2];
    mutable std::map<char32_t, float> _advances;
    mutable std::map<DrawnKey, Drawn> _drawn;
    mutable std::shared_ptr<Texture> _page; // the one that is being filled
    mutable int _x = 0;
    mutable int _y = 0;
    mutable int _rowHeight = 0;
};

std::vector<Character> AtlasFont::Decode(std::string_view text) const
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
        characters.push_back({code, byte, AdvanceOf(code)});
    }
    return characters;
}

FT_Face AtlasFont::FaceFor(char32_t code) const
{
    for (const Typeface& typeface : _typefaces)
        if (FT_Get_Char_Index(typeface.Face(), code) != 0)
            return typeface.Face();
    return _typefaces[0].Face();
}

float AtlasFont::AdvanceOf(char32_t code) const
{
    const auto [found, isNew] = _advances.try_emplace(code);
    if (isNew && code != U'\n')
    {
        const FT_Face face = FaceFor(code);
        Check(FT_Load_Char(face, code, FT_LOAD_NO_SCALE));
        found->second =
            float(face->glyph->advance.x) / float(face->units_per_EM) + (IsSpace(code) ? 0 : Boldness);
    }
    return found->second;
}

// Lines end where the text says so, and before the word that would be too long,
// or within it when it fills a line of its own.
Paragraph AtlasFont::Break(const std::vector<Character>& characters, const TextStyle& style, float size,
                           float width)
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

float AtlasFont::FittingSize(const std::vector<Character>& characters, const TextStyle& style, Vec2f box)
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

std::vector<Glyph> AtlasFont::Lay(std::string_view text, const TextStyle& style, Vec2f box) const
{
    const std::vector<Character> characters = Decode(text);
    const float size = FittingSize(characters, style, box);
    const Paragraph paragraph = Break(characters, style, size, box.x);
    const int outline = int(std::lround(style.Outline / style.Size * LetterPixels));

    // How far along the free room a text begins.
    const auto share = [](Align align) {
        return align == Align::Start ? 0.0f : align == Align::Middle ? 0.5f : 1.0f;
    };
    const float top = box.y / 2 - share(style.Vertical) * (box.y - paragraph.Size.y);

    std::vector<Glyph> glyphs;
    glyphs.reserve(characters.size() * (outline > 0 ? 2 : 1));
    const auto lay = [&](int outlinePixels)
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
                    const Drawn& drawn = Draw({character.Code, outlinePixels});
                    const Vec2f start{x, y};
                    glyphs.push_back({&drawn.Picture, start + drawn.Min * size, start + drawn.Max * size,
                                      character.Byte, outlinePixels > 0});
                }
                else if (outlinePixels == 0)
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

const AtlasFont::Drawn& AtlasFont::Draw(const DrawnKey& key) const
{
    const auto known = _drawn.find(key);
    if (known != _drawn.end())
        return known->second;

    const auto [code, outline] = key;
    const FT_Face face = FaceFor(code);
    // The edge that is shown lies this far outside the typeface's own.
    const float swelling = Boldness / 2 * LetterPixels + float(outline);
    constexpr int farthest = 32;
    const int spread = std::min(int(std::ceil(swelling)) + EdgeReach, farthest);
    Check(FT_Property_Set(_library, "bsdf", "spread", &spread));
    Check(FT_Set_Pixel_Sizes(face, 0, LetterPixels));
    Check(FT_Load_Char(face, code, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP));
    // Measured on a picture of the letter: the lines of a typeface may overlap.
    Check(FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL));
    if (face->glyph->bitmap.rows > 0) // a space that breaks no line has nothing to show
        Check(FT_Render_Glyph(face->glyph, FT_RENDER_MODE_SDF));

    const FT_Bitmap& distances = face->glyph->bitmap;
    const int width = int(distances.width);
    const int height = int(distances.rows);
    const Box place = Reserve(width, height);
    const std::span<Pixel> rows = _page->ChangeRows(int(place.Min.y), height);
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column)
        {
            const int stored = distances.buffer[(height - 1 - row) * distances.pitch + column];
            const float inside = float(stored - 128) / 128 * float(spread) + swelling;
            const float opacity = std::clamp(0.5f + inside / (2 * EdgeReach), 0.0f, 1.0f);
            rows[std::size_t(row) * PageSize + std::size_t(int(place.Min.x) + column)] = {
                255, 255, 255, std::uint8_t(std::lround(opacity * 255))};
        }

    const float scale = 1.0f / LetterPixels;
    // Half of the boldness lies before the letter.
    const Vec2f min{float(face->glyph->bitmap_left) * scale + Boldness / 2,
                    float(face->glyph->bitmap_top - height) * scale};
    const Vec2f max = min + Vec2f{float(width), float(height)} * scale;
    constexpr float uv = 1.0f / PageSize;
    return _drawn
        .emplace(key, Drawn{{.Texture = _page, .UvMin = place.Min * uv, .UvMax = place.Max * uv}, min, max})
        .first->second;
}

// Fills pages row by row.
Box AtlasFont::Reserve(int width, int height) const
{
    if (_x + width > PageSize)
    {
        _x = 0;
        _y += _rowHeight;
        _rowHeight = 0;
    }
    if (!_page || _y + height > PageSize)
    {
        _page = std::make_shared<Texture>(PageSize, PageSize, Filter::Edges);
        _x = _y = _rowHeight = 0;
    }
    const Vec2f min{float(_x), float(_y)};
    _x += width;
    _rowHeight = std::max(_rowHeight, height);
    return {min, min + Vec2f{float(width), float(height)}};
}

} // namespace

std::shared_ptr<const Font> LoadFont(const std::filesystem::path& file, const std::filesystem::path& second)
{
    return std::make_shared<AtlasFont>(file, second);
}

} // namespace Engine

#include "engine/stage/LetterAtlas.h"

#include "engine/base/Files.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/DistanceField.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

namespace Engine
{

namespace
{

// The letters are a little bolder than the typeface has them.
constexpr float Boldness = 0.02f;
constexpr int LetterPixels = 64;
constexpr int FinePixels = 3; // in each of a letter's pixels, for measuring
constexpr int PageSize = 1024;

void Check(FT_Error error)
{
    if (error != 0)
        throw ContentError("this is no typeface that can be drawn");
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

// How far the pixels of a letter lie inside its edge.
struct Distances
{
    int Left; // of the whole picture, from the start of the base line
    int Bottom;
    int Width;
    int Height;
    std::vector<float> Fine; // row by row from the bottom

    float At(int column, int row) const
    {
        float sum = 0;
        for (int y = row * FinePixels; y < (row + 1) * FinePixels; ++y)
            for (int x = column * FinePixels; x < (column + 1) * FinePixels; ++x)
                sum += Fine[std::size_t(y * Width * FinePixels + x)];
        return sum / (FinePixels * FinePixels * FinePixels);
    }
};

// The coarse pixel in which a fine one lies.
int Coarse(int fine)
{
    return int(std::floor(float(fine) / FinePixels));
}

} // namespace

class LetterAtlas::Typefaces
{
public:
    Typefaces(const std::filesystem::path& file, const std::filesystem::path& second)
        : _typefaces{{_library, file}, {_library, second}}
    {
    }

    // The letter is then in the slot that this answers.
    FT_GlyphSlot Load(char32_t character, FT_Int32 flags) const
    {
        FT_Face face = _typefaces[0].Face();
        for (const Typeface& typeface : _typefaces)
            if (FT_Get_Char_Index(typeface.Face(), character) != 0)
            {
                face = typeface.Face();
                break;
            }
        Check(FT_Set_Pixel_Sizes(face, 0, LetterPixels * FinePixels));
        Check(FT_Load_Char(face, character, flags));
        return face->glyph;
    }

    // With a border around the letter.
    Distances Measure(char32_t character, int border) const
    {
        const FT_GlyphSlot letter = Load(character, FT_LOAD_NO_HINTING | FT_LOAD_RENDER);
        const FT_Bitmap& bitmap = letter->bitmap;
        const int left = letter->bitmap_left;
        const int top = letter->bitmap_top;
        const int right = left + int(bitmap.width);
        const int bottom = top - int(bitmap.rows);

        Distances result{Coarse(left) - border, Coarse(bottom) - border, 0, 0, {}};
        result.Width = Coarse(right) + 1 + border - result.Left;
        result.Height = Coarse(top) + 1 + border - result.Bottom;
        const int width = result.Width * FinePixels;
        const int height = result.Height * FinePixels;
        std::vector<std::uint8_t> coverage(std::size_t(width * height));
        for (int row = 0; row < int(bitmap.rows); ++row)
            std::copy_n(bitmap.buffer + row * bitmap.pitch, bitmap.width,
                        coverage.begin() + (top - 1 - row - result.Bottom * FinePixels) * width + left -
                            result.Left * FinePixels);
        result.Fine = MeasureDistances(coverage, width, height);
        return result;
    }

private:
    Library _library;
    Typeface _typefaces[2];
};

LetterAtlas::LetterAtlas(const std::filesystem::path& file, const std::filesystem::path& second)
    : _typefaces(std::make_unique<Typefaces>(file, second))
{
}

LetterAtlas::~LetterAtlas() = default;

float LetterAtlas::AdvanceOf(char32_t character)
{
    const auto [known, isNew] = _advances.try_emplace(character);
    if (isNew)
    {
        const FT_GlyphSlot letter = _typefaces->Load(character, FT_LOAD_NO_SCALE);
        known->second = float(letter->advance.x) / float(letter->face->units_per_EM) +
                        (letter->outline.n_points > 0 ? Boldness : 0);
    }
    return known->second;
}

const LetterAtlas::Letter& LetterAtlas::Draw(char32_t character, float outline)
{
    const int outlinePixels = int(std::lround(outline * LetterPixels));
    const auto [known, isNew] = _letters.try_emplace({character, outlinePixels});
    if (!isNew)
        return known->second;

    // The edge that is shown lies this far outside the typeface's own.
    const float swelling = Boldness / 2 * LetterPixels + float(outlinePixels);
    const Distances distances = _typefaces->Measure(character, int(std::ceil(swelling)) + EdgeReach);
    const Vec2f place = Reserve(distances.Width, distances.Height);
    const std::span<Pixel> rows = _page->ChangeRows(int(place.y), distances.Height);
    for (int row = 0; row < distances.Height; ++row)
        for (int column = 0; column < distances.Width; ++column)
        {
            const float inside = distances.At(column, row) + swelling;
            const float opacity = std::clamp(0.5f + inside / (2 * EdgeReach), 0.0f, 1.0f);
            rows[std::size_t(row) * PageSize + std::size_t(int(place.x) + column)] = {
                255, 255, 255, std::uint8_t(std::lround(opacity * 255))};
        }

    const Vec2f size{float(distances.Width), float(distances.Height)};
    // Half of the boldness lies before the letter.
    const Vec2f min = Vec2f{float(distances.Left), float(distances.Bottom)} * (1.0f / LetterPixels) +
                      Vec2f{Boldness / 2, 0};
    known->second = {
        {.Texture = _page, .UvMin = place * (1.0f / PageSize), .UvMax = (place + size) * (1.0f / PageSize)},
        min,
        min + size * (1.0f / LetterPixels)};
    return known->second;
}

// Fills pages row by row.
Vec2f LetterAtlas::Reserve(int width, int height)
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
    const Vec2f place{float(_x), float(_y)};
    _x += width;
    _rowHeight = std::max(_rowHeight, height);
    return place;
}

} // namespace Engine

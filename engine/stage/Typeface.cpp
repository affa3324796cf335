/*
 * Reads a typeface and makes pictures of its letters: FreeType draws them and HarfBuzz puts
 * characters together, both from the same bytes. Measure fixes the area of a letter, and DrawEdges
 * and DrawColors fill exactly that area from the bottom row up. Scalable typefaces give distances
 * to the edge, the others colours brought to size by Scale. Even the const methods change the size
 * and the glyph slot of the one FreeType face, so calls for one typeface must not overlap on
 * several threads.
 */
#include "engine/stage/Typeface.h"

#include "engine/stage/DataValue.h"
#include "engine/stage/DistanceField.h"
#include "engine/stage/Owned.h"
#include "engine/stage/Texture.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <algorithm>
#include <cmath>
#include <hb-ot.h>

namespace Engine
{

namespace
{

// FreeType and HarfBuzz count parts of pixels.
constexpr int pixelParts = 64;

// Owns the FreeType library and cannot be copied, as two owners would release it twice.
class Library
{
public:
    Library()
    {
        if (FT_Init_FreeType(&_library) != 0)
            throw std::bad_alloc();
    }
    ~Library() { FT_Done_FreeType(_library); }
    Library(const Library&) = delete;
    Library& operator=(const Library&) = delete;

    operator FT_Library() const { return _library; }

private:
    FT_Library _library = nullptr;
};

int RoundDown(float pixels)
{
    // A mere cast goes towards zero: -0.5 would become 0 instead of -1 and cut off what lies left
    // of the start or below the base line.
    return int(std::floor(pixels));
}

int RoundUp(float pixels)
{
    return int(std::ceil(pixels));
}

} // namespace

// The destructor releases the face before the members go, because the face reads from Bytes and
// belongs to FreeType. If loading failed there is no face, and FT_Done_Face merely returns an
// error.
struct Typeface::Data
{
    Library FreeType;
    Owned<hb_blob_t, hb_blob_destroy> Bytes;
    Owned<hb_font_t, hb_font_destroy> Shaper;
    FT_Face Face = nullptr;
    float Scale = 1; // of a typeface of pictures, which come in a size of their own

    ~Data() { FT_Done_Face(Face); }

    void SetSize(int precision) const
    {
        // Typefaces of pictures use their first size whatever the precision. For others the
        // precision multiplies the height: 3 gives 192 pixels.
        if (!FT_IS_SCALABLE(Face))
            FT_Select_Size(Face, 0);
        else
            FT_Set_Pixel_Sizes(Face, 0, FT_UInt(LetterPixels * precision));
    }

    // None for what is damaged or empty.
    FT_GlyphSlot Load(std::uint32_t letter, FT_Int32 flags) const
    {
        // The face has a single slot, which the next call overwrites, so its content must be used
        // before that.
        return FT_Load_Glyph(Face, letter, flags) == 0 ? Face->glyph : nullptr;
    }
};

Typeface::Typeface(const std::filesystem::path& file, int index)
    : _data(std::make_unique<Data>())
{
    _data->Bytes.reset(hb_blob_create_from_file_or_fail(file.c_str()));
    if (!_data->Bytes)
        throw ContentError(file.string() + ": the file is missing");
    unsigned size = 0;
    const char* bytes = hb_blob_get_data(_data->Bytes.get(), &size);
    // FreeType does not copy the bytes, so the blob has to live as long as the face.
    if (FT_New_Memory_Face(_data->FreeType, reinterpret_cast<const FT_Byte*>(bytes), FT_Long(size), index,
                           &_data->Face) != 0)
        throw ContentError(file.string() + ": this is no typeface");
    // y_ppem counts 64ths of a pixel: pictures 128 pixels high have 8192, which gives a scale of
    // 4096 / 8192 = 0.5.
    if (!FT_IS_SCALABLE(_data->Face) && _data->Face->num_fixed_sizes > 0)
        _data->Scale = float(LetterPixels) * pixelParts / float(_data->Face->available_sizes[0].y_ppem);

    const Owned<hb_face_t, hb_face_destroy> face(hb_face_create(_data->Bytes.get(), unsigned(index)));
    // The font takes its own reference to the face, so the local one may go at the end of the
    // constructor.
    _data->Shaper.reset(hb_font_create(face.get()));
    hb_font_set_scale(_data->Shaper.get(), LetterPixels * pixelParts, LetterPixels * pixelParts);
}

Typeface::~Typeface() = default;

std::uint32_t Typeface::Find(char32_t character) const
{
    return FT_Get_Char_Index(_data->Face, character);
}

bool Typeface::HasColors() const
{
    return !FT_IS_SCALABLE(_data->Face);
}

hb_font_t* Typeface::Shaper() const
{
    return _data->Shaper.get();
}

LetterArea Typeface::Measure(std::uint32_t letter) const
{
    // DrawEdges may have left a larger size behind.
    _data->SetSize(1);
    if (HasColors())
    {
        const FT_GlyphSlot slot = _data->Load(letter, FT_LOAD_COLOR | FT_LOAD_BITMAP_METRICS_ONLY);
        if (!slot || slot->bitmap.width == 0)
            return {};
        // Rounded outwards on all sides so that no part is lost. At a scale of 0.5, a left of 3
        // and a width of 100 reach from 1.5 to 51.5, which becomes 1 to 52 and a width of 51.
        const int left = RoundDown(float(slot->bitmap_left) * _data->Scale);
        const int top = RoundUp(float(slot->bitmap_top) * _data->Scale);
        const float right = float(slot->bitmap_left + int(slot->bitmap.width)) * _data->Scale;
        const float bottom = float(slot->bitmap_top - int(slot->bitmap.rows)) * _data->Scale;
        return {left, RoundDown(bottom), RoundUp(right) - left, top - RoundDown(bottom)};
    }
    // Hinting would bend the outline differently at each size, and the area would not fit what
    // DrawEdges draws at a higher precision.
    const FT_GlyphSlot slot = _data->Load(letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP);
    if (!slot || slot->outline.n_points == 0)
        return {};
    FT_BBox box;
    // This box also holds the control points of curves, so it may be larger than the shape but not
    // smaller. An xMin of 130 and an xMax of 1900 are 2.03 and 29.69 pixels; rounded and widened
    // by EdgeReach they go from -10 to 42, a width of 52.
    FT_Outline_Get_CBox(&slot->outline, &box);
    const int left = RoundDown(float(box.xMin) / pixelParts) - EdgeReach;
    const int bottom = RoundDown(float(box.yMin) / pixelParts) - EdgeReach;
    return {left, bottom, RoundUp(float(box.xMax) / pixelParts) + EdgeReach - left,
            RoundUp(float(box.yMax) / pixelParts) + EdgeReach - bottom};
}

// Draws the letter larger by the precision, measures distances there and averages each square of
// precision by precision values into one byte. Measure has to come first, since it sets the size
// back to 1 and overwrites the slot.
std::vector<std::uint8_t> Typeface::DrawEdges(std::uint32_t letter, int precision) const
{
    const LetterArea area = Measure(letter);
    std::vector<std::uint8_t> edges(std::size_t(area.Width * area.Height));
    _data->SetSize(precision);
    const FT_GlyphSlot slot = _data->Load(letter, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP | FT_LOAD_RENDER);
    if (!slot || edges.empty())
        return edges;

    const int width = area.Width * precision;
    const int height = area.Height * precision;
    std::vector<std::uint8_t> coverage(std::size_t(width * height));
    const FT_Bitmap& bitmap = slot->bitmap;
    // Places the bitmap within the area, in the larger pixels. With an area.Left of -10, a
    // precision of 3 and a bitmap_left of 6 this is 36, the EdgeReach of 12 pixels three times.
    const int left = slot->bitmap_left - area.Left * precision;
    const int top = slot->bitmap_top - area.Bottom * precision;
    // FreeType's rows come from the top, so the first one goes to top - 1 and the others below it.
    // The pitch leads from row to row, as it may differ from the width.
    for (int row = 0; row < int(bitmap.rows); ++row)
        std::copy_n(bitmap.buffer + row * bitmap.pitch, bitmap.width,
                    coverage.begin() + (top - 1 - row) * width + left);

    const std::vector<float> distances = MeasureDistances(coverage, width, height);
    for (int row = 0; row < area.Height; ++row)
        for (int column = 0; column < area.Width; ++column)
        {
            float sum = 0;
            for (int y = row * precision; y < (row + 1) * precision; ++y)
                for (int x = column * precision; x < (column + 1) * precision; ++x)
                    sum += distances[std::size_t(y * width + x)];
            // Two of the divisions make the average, the third turns larger pixels into those of
            // the area. At a precision of 3, nine distances of 9 make 81 / 27 = 3, and the byte is
            // 255 * (0.5 + 3 / 24), rounded to 159. A distance of 0 gives 128.
            const float inside = sum / float(precision * precision * precision);
            edges[std::size_t(row * area.Width + column)] =
                std::uint8_t(std::lround(255 * std::clamp(0.5f + inside / (2 * EdgeReach), 0.0f, 1.0f)));
        }
    return edges;
}

std::vector<Pixel> Typeface::DrawColors(std::uint32_t letter) const
{
    const LetterArea area = Measure(letter);
    std::vector<Pixel> pixels(std::size_t(area.Width * area.Height));
    // Needs no SetSize, as Measure has just chosen the size.
    const FT_GlyphSlot slot = _data->Load(letter, FT_LOAD_COLOR);
    if (!slot || pixels.empty() || slot->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
        return pixels;

    // Each pixel is the average of those that it covers in the larger picture, and beyond its edges.
    const FT_Bitmap& bitmap = slot->bitmap;
    // Finds the larger picture's pixels under one small pixel: the range clipped to the picture,
    // and its length before clipping. At a scale of 0.5, a low of 1 and a start of 3 give -1 to 1,
    // clipped to 0 to 1, with a length of 2. Neighbours share their rounded bounds, so no pixel is
    // counted twice or left out between them.
    const auto covered = [&](float low, int start, int count)
    {
        const int first = int(std::lround(low / _data->Scale)) - start;
        const int end = int(std::lround((low + 1) / _data->Scale)) - start;
        return std::tuple(std::clamp(first, 0, count), std::clamp(end, 0, count), end - first);
    };
    for (int row = 0; row < area.Height; ++row)
        for (int column = 0; column < area.Width; ++column)
        {
            const auto [left, right, width] =
                covered(float(area.Left + column), slot->bitmap_left, int(bitmap.width));
            const auto [low, high, height] =
                covered(float(area.Bottom + row), slot->bitmap_top - int(bitmap.rows), int(bitmap.rows));
            int sums[4] = {};
            for (int y = low; y < high; ++y)
                for (int x = left; x < right; ++x)
                    for (int channel = 0; channel < 4; ++channel)
                        sums[channel] +=
                            bitmap.buffer[(int(bitmap.rows) - 1 - y) * bitmap.pitch + x * 4 + channel];
            // Also keeps the divisions below from zero when an enlarged picture gives an empty
            // range, since nothing was summed then.
            if (sums[3] == 0)
                continue;
            // Its colours are multiplied by their opacity, those of a texture are not.
            const auto color = [&](int channel)
            { return std::uint8_t(std::min(255, sums[channel] * 255 / sums[3])); };
            // The source has blue first, so red is channel 2. Opacity is divided by the unclipped
            // area, so a pixel half beyond the edge fades: two opaque pixels of four give 510 / 4
            // = 127.
            pixels[std::size_t(row * area.Width + column)] = {color(2), color(1), color(0),
                                                              std::uint8_t(sums[3] / (width * height))};
        }
    return pixels;
}

} // namespace Engine

/*
 * Holds pictures in main memory and keeps a half-open range of rows that have changed since the
 * renderer last sent them. Writers get spans from ChangeRows or ChangeEdges, which widen that
 * range before the caller has written anything; the renderer later sends the range and empties it.
 * Pixels lie from the bottom row up, so PNG data is read and written with its rows reversed.
 */
#include "engine/stage/Texture.h"

#include "engine/base/Errors.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/ShownTexture.h"

#include <algorithm>
#include <png.h>
#include <stdexcept>

namespace Engine
{

namespace
{

constexpr int maximalSize = 8192;

int RowsFromBelow(const png_image& image)
{
    // A negative stride tells libpng that the buffer begins with the bottom row: 100 pixels of
    // RGBA give -400.
    return -int(PNG_IMAGE_ROW_STRIDE(image));
}

} // namespace

Texture::Texture(int width, int height, Filter filter)
    : _width(width)
    , _height(height)
    , _filter(filter)
    , _shown(std::make_shared<Shown>())
{
    // Checked before the multiplication, as a negative side would turn into a huge std::size_t.
    if (width < 1 || height < 1 || width > maximalSize || height > maximalSize)
        throw ArgumentError("A texture cannot have " + std::to_string(width) + " x " +
                            std::to_string(height) + " pixels.");
    const std::size_t count = std::size_t(width) * std::size_t(height);
    if (filter == Filter::Edges)
        _edges.resize(count);
    else if (filter == Filter::Nearest)
        _pixels.resize(count);
    // Others get theirs with the first change: cameras that draw into them need none, and a whole screen of
    // pixels takes longer than a frame.
}

// Allocates no pixels: the reader in Shown is what tells the renderer to load this texture from
// files.
Texture::Texture(int width, int height, Reader read)
    : _width(width)
    , _height(height)
    , _filter(Filter::Smooth)
    , _shown(std::make_shared<Shown>(Shown{.Read = std::move(read)}))
{
}

void Texture::NoteChange(int first, int count)
{
    // Equal bounds mean that nothing has changed, and then the old bounds must not count, or row 0
    // would always be included. Rows 2 to 4 give [2, 5); row 10 after them gives [2, 11), so the
    // rows between are sent too.
    const bool isFirst = _firstChangedRow == _endOfChangedRows;
    _firstChangedRow = isFirst ? first : std::min(_firstChangedRow, first);
    _endOfChangedRows = isFirst ? first + count : std::max(_endOfChangedRows, first + count);
}

std::span<Pixel> Texture::ChangeRows(int first, int count)
{
    NoteChange(first, count);
    // Allocates transparent pixels at the first change of a smooth texture; later the size is the
    // same and nothing moves.
    _pixels.resize(std::size_t(_width) * std::size_t(_height));
    return std::span(_pixels).subspan(std::size_t(first) * std::size_t(_width),
                                      std::size_t(count) * std::size_t(_width));
}

std::span<std::uint8_t> Texture::ChangeEdges(int first, int count)
{
    NoteChange(first, count);
    return std::span(_edges).subspan(std::size_t(first) * std::size_t(_width),
                                     std::size_t(count) * std::size_t(_width));
}

// Straight to its place: a page of an atlas is too large to be copied about.
std::shared_ptr<Texture> Texture::FromPng(std::string_view bytes)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    // Frees what libpng holds on every way out, also when the constructor of the texture refuses
    // the size.
    const std::unique_ptr<png_image, decltype(&png_image_free)> close(&image, png_image_free);
    const ContentError damage("This is no whole PNG picture.");
    if (png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()) == 0)
        throw damage;
    image.format = PNG_FORMAT_RGBA;
    auto texture = std::make_shared<Texture>(int(image.width), int(image.height));
    if (png_image_finish_read(&image, nullptr, texture->Change().data(), RowsFromBelow(image), nullptr) == 0)
        throw damage;
    return texture;
}

std::string Texture::ToPng() const
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(_width);
    image.height = png_uint_32(_height);
    image.format = PNG_FORMAT_RGBA;
    // An upper bound; writing sets size to the bytes really used, and the string is cut to that.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    if (png_image_write_to_memory(&image, bytes.data(), &size, 0, _pixels.data(), RowsFromBelow(image),
                                  nullptr) == 0)
        throw std::runtime_error(std::string("The picture could not be written: ") + image.message);
    bytes.resize(size);
    return bytes;
}

} // namespace Engine

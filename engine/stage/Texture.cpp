#include "engine/stage/Texture.h"

#include "engine/base/Errors.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/ShownTexture.h"
#include "engine/stage/Surface.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>
#include <new>
#include <png.h>

namespace Engine
{

namespace
{

constexpr int maximalSize = 8192;

} // namespace

Texture::Texture(int width, int height, Filter filter)
    : _width(width)
    , _height(height)
    , _filter(filter)
    , _shown(std::make_shared<Shown>())
{
    if (width < 1 || height < 1 || width > maximalSize || height > maximalSize)
        throw ArgumentError("A texture cannot have " + std::to_string(width) + " x " +
                            std::to_string(height) + " pixels.");
    const std::size_t count = std::size_t(width) * std::size_t(height);
    if (filter == Filter::Edges)
        _edges.resize(count);
    else
        _pixels.resize(count);
}

Texture::Texture(int width, int height, Reader read)
    : _width(width)
    , _height(height)
    , _filter(Filter::Smooth)
    , _shown(std::make_shared<Shown>(Shown{.Read = std::move(read)}))
{
}

void Texture::NoteChange(int first, int count)
{
    const bool isFirst = _firstChangedRow == _endOfChangedRows;
    _firstChangedRow = isFirst ? first : std::min(_firstChangedRow, first);
    _endOfChangedRows = isFirst ? first + count : std::max(_endOfChangedRows, first + count);
}

std::span<Pixel> Texture::ChangeRows(int first, int count)
{
    NoteChange(first, count);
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
    const std::unique_ptr<png_image, decltype(&png_image_free)> close(&image, png_image_free);
    const ContentError damage("This is no whole PNG picture.");
    if (png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()) == 0)
        throw damage;
    image.format = PNG_FORMAT_RGBA;
    auto texture = std::make_shared<Texture>(int(image.width), int(image.height));
    const int rowsFromBelow = -int(PNG_IMAGE_ROW_STRIDE(image));
    if (png_image_finish_read(&image, nullptr, texture->Change().data(), rowsFromBelow, nullptr) == 0)
        throw damage;
    return texture;
}

std::string Texture::ToPng() const
{
    const Surface surface(SDL_CreateRGBSurfaceWithFormat(0, _width, _height, 32, SDL_PIXELFORMAT_RGBA32),
                          SDL_FreeSurface);
    const std::unique_ptr<SDL_RWops, decltype(&SDL_FreeRW)> stream(SDL_AllocRW(), SDL_FreeRW);
    if (!surface || !stream)
        throw std::bad_alloc();
    for (int row = 0; row < _height; ++row)
        std::memcpy(static_cast<char*>(surface->pixels) + row * surface->pitch,
                    &_pixels[std::size_t(_height - 1 - row) * std::size_t(_width)],
                    std::size_t(_width) * sizeof(Pixel));

    std::string bytes;
    stream->hidden.unknown.data1 = &bytes;
    stream->write = [](SDL_RWops* self, const void* data, std::size_t size, std::size_t count)
    {
        static_cast<std::string*>(self->hidden.unknown.data1)
            ->append(static_cast<const char*>(data), size * count);
        return count;
    };
    if (IMG_SavePNG_RW(surface.get(), stream.get(), 0) != 0)
        throw std::runtime_error(std::string("The picture could not be written: ") + IMG_GetError());
    return bytes;
}

void CopyPixels(SDL_Surface& from, Texture& to, int x, int y)
{
    Surface converted = OwnSurface(nullptr);
    if (from.format->format != SDL_PIXELFORMAT_RGBA32)
        converted.reset(SDL_ConvertSurfaceFormat(&from, SDL_PIXELFORMAT_RGBA32, 0));
    const SDL_Surface& source = converted ? *converted : from;
    const std::span<Pixel> pixels = to.Change();
    for (int row = 0; row < source.h; ++row)
        std::memcpy(&pixels[std::size_t(y + source.h - 1 - row) * std::size_t(to.Width()) + std::size_t(x)],
                    static_cast<const char*>(source.pixels) + row * source.pitch,
                    std::size_t(source.w) * sizeof(Pixel));
}

} // namespace Engine

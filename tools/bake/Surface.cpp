#include "tools/bake/Surface.h"

#include "engine/stage/Texture.h"

#include <cstring>
#include <span>

namespace Engine
{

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

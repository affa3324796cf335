#include "tools/bake/Flags.h"

#include "engine/stage/Texture.h"
#include "engine/stage/Typeface.h"

#include <SDL_surface.h>

#include <algorithm>
#include <hb.h>
#include <memory>
#include <new>

namespace Engine
{

namespace
{

constexpr char32_t firstLetter = U'\U0001F1E6'; // the A of flags

// 0 when the letters stay apart, since there is no such country.
std::uint32_t FindFlag(const Typeface& typeface, const std::string& country)
{
    const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> buffer(hb_buffer_create(),
                                                                            hb_buffer_destroy);
    for (const char letter : country)
        hb_buffer_add(buffer.get(), firstLetter + char32_t(letter - 'A'), 0);
    hb_buffer_set_content_type(buffer.get(), HB_BUFFER_CONTENT_TYPE_UNICODE);
    hb_buffer_guess_segment_properties(buffer.get());
    hb_shape(typeface.Shaper(), buffer.get(), nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* shapes = hb_buffer_get_glyph_infos(buffer.get(), &count);
    return count == 1 ? shapes->codepoint : 0;
}

Surface Draw(const Typeface& typeface, std::uint32_t flag)
{
    const LetterArea area = typeface.Measure(flag);
    const std::vector<Pixel> pixels = typeface.DrawColors(flag);
    Surface surface =
        OwnSurface(SDL_CreateRGBSurfaceWithFormat(0, area.Width, area.Height, 32, SDL_PIXELFORMAT_RGBA32));
    if (!surface)
        throw std::bad_alloc();
    for (int row = 0; row < area.Height; ++row)
        std::copy_n(pixels.begin() + (area.Height - 1 - row) * area.Width, area.Width,
                    reinterpret_cast<Pixel*>(static_cast<char*>(surface->pixels) + row * surface->pitch));
    return surface;
}

} // namespace

std::vector<Flag> DrawFlags(const std::filesystem::path& file)
{
    const Typeface typeface(file);
    const std::uint32_t unknown = FindFlag(typeface, "QQ"); // no country has these letters
    std::vector<Flag> flags;
    for (char first = 'A'; first <= 'Z'; ++first)
        for (char second = 'A'; second <= 'Z'; ++second)
        {
            const std::string country{first, second};
            if (const std::uint32_t flag = FindFlag(typeface, country); flag != 0 && flag != unknown)
                flags.push_back({country, Draw(typeface, flag)});
        }
    return flags;
}

} // namespace Engine

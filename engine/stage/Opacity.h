#pragma once

#include "engine/stage/Texture.h"

#include <span>

namespace Engine
{

// As pictures lie in video memory and in the files for it.
inline void MultiplyByOpacity(std::span<Pixel> pixels)
{
    for (Pixel& pixel : pixels)
    {
        const auto multiply = [&](std::uint8_t value) { return std::uint8_t((value * pixel.a + 127) / 255); };
        pixel = {multiply(pixel.r), multiply(pixel.g), multiply(pixel.b), pixel.a};
    }
}

} // namespace Engine

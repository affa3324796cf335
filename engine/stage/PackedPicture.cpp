/*
 * Decodes a WebP picture into a new texture. The header gives the size, the texture is made to
 * fit, and the decoder writes into its pixels. Failure to read the header or the picture raises
 * the same ContentError.
 */
#include "engine/stage/PackedPicture.h"

#include "engine/stage/DataValue.h"

#include <webp/decode.h>

namespace Engine
{

std::shared_ptr<Texture> UnpackPicture(std::string_view bytes)
{
    const ContentError damage("This is no whole WebP picture.");
    const auto* data = reinterpret_cast<const std::uint8_t*>(bytes.data());
    WebPDecoderConfig config;
    if (!WebPInitDecoderConfig(&config) ||
        WebPGetFeatures(data, bytes.size(), &config.input) != VP8_STATUS_OK)
        throw damage;
    auto texture = std::make_shared<Texture>(config.input.width, config.input.height);
    const std::span<Pixel> pixels = texture->Change();
    config.options.flip = 1; // row 0 is at the bottom
    config.output.colorspace = MODE_RGBA;
    // The decoder writes straight into memory that the texture owns, so it allocates no output
    // buffer that would have to be freed here.
    config.output.is_external_memory = 1;
    config.output.u.RGBA.rgba = reinterpret_cast<std::uint8_t*>(pixels.data());
    config.output.u.RGBA.stride = texture->Width() * int(sizeof(Pixel));
    config.output.u.RGBA.size = pixels.size_bytes();
    if (WebPDecode(data, bytes.size(), &config) != VP8_STATUS_OK)
        throw damage;
    return texture;
}

} // namespace Engine

#include "tools/bake/PackPicture.h"

#include <memory>
#include <stdexcept>
#include <vector>
#include <webp/encode.h>

namespace Engine
{

std::string PackPicture(const Texture& picture)
{
    WebPConfig config;
    WebPPicture source;
    if (!WebPConfigInit(&config) || !WebPPictureInit(&source))
        throw std::runtime_error("The library for WebP is another one than it was built with.");
    config.lossless = 1;
    config.exact = 1;
    config.quality = 50; // more takes long and saves little
    config.method = 3;

    WebPMemoryWriter written;
    WebPMemoryWriterInit(&written);
    const std::unique_ptr<WebPMemoryWriter, decltype(&WebPMemoryWriterClear)> freeWritten(
        &written, WebPMemoryWriterClear);
    const std::unique_ptr<WebPPicture, decltype(&WebPPictureFree)> freeSource(&source, WebPPictureFree);
    source.use_argb = 1;
    source.width = picture.Width();
    source.height = picture.Height();
    source.writer = WebPMemoryWrite;
    source.custom_ptr = &written;

    const auto width = std::size_t(picture.Width());
    std::vector<Pixel> fromAbove;
    fromAbove.reserve(picture.Pixels().size());
    for (std::size_t row = std::size_t(picture.Height()); row > 0; --row)
    {
        const auto pixels = picture.Pixels().subspan((row - 1) * width, width);
        fromAbove.insert(fromAbove.end(), pixels.begin(), pixels.end());
    }
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(fromAbove.data());
    if (!WebPPictureImportRGBA(&source, bytes, picture.Width() * int(sizeof(Pixel))) ||
        !WebPEncode(&config, &source))
        throw std::runtime_error("A picture cannot be packed.");
    return {reinterpret_cast<const char*>(written.mem), written.size};
}

} // namespace Engine

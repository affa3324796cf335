#pragma once

#include "engine/base/Files.h"
#include "engine/stage/Content.h"
#include "engine/stage/Texture.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <cstdlib>
#include <filesystem>

namespace Engine
{

// A quarter as wide and high, so that a softer edge is no difference.
inline Texture Shrink(const Texture& picture)
{
    constexpr int block = 4;
    Texture small(picture.Width() / block, picture.Height() / block);
    const auto pixels = small.Change();
    for (int y = 0; y < small.Height(); ++y)
        for (int x = 0; x < small.Width(); ++x)
        {
            int red = 0;
            int green = 0;
            int blue = 0;
            for (int i = 0; i < block * block; ++i)
            {
                const int place = (y * block + i / block) * picture.Width() + x * block + i % block;
                const Pixel& pixel = picture.Pixels()[static_cast<std::size_t>(place)];
                red += pixel.r;
                green += pixel.g;
                blue += pixel.b;
            }
            const auto mean = [](int sum) { return static_cast<std::uint8_t>(sum / (block * block)); };
            pixels[static_cast<std::size_t>(y * small.Width() + x)] = {mean(red), mean(green), mean(blue),
                                                                       255};
        }
    return small;
}

// Fails when a picture of the screen differs from the golden one in more than a small spot. What was seen is
// then in the folder "seen" beside the test program. After a wanted change SWITCHER_NEW_PICTURES=1 makes what
// is seen golden; look at it there before you commit it.
inline void ExpectGolden(const Texture& picture, const std::filesystem::path& golden)
{
    constexpr int tolerance = 24;
    const std::filesystem::path file = ContentFolder().parent_path() / "seen" / golden.filename();
    const Texture seen = Shrink(picture);
    if (std::getenv("SWITCHER_NEW_PICTURES"))
    {
        WriteFileSafely(golden, seen.ToPng());
        WriteFileSafely(file, picture.ToPng());
    }
    const auto text = ReadFile(golden);
    ASSERT_TRUE(text) << golden;
    const auto expected = Texture::FromPng(*text);
    ASSERT_EQ(expected->Pixels().size(), seen.Pixels().size());

    const auto differ = [](int one, int other) { return std::abs(one - other) > tolerance; };
    std::size_t different = 0;
    for (std::size_t i = 0; i < seen.Pixels().size(); ++i)
    {
        const Pixel& now = seen.Pixels()[i];
        const Pixel& then = expected->Pixels()[i];
        different += differ(now.r, then.r) || differ(now.g, then.g) || differ(now.b, then.b) ? 1 : 0;
    }
    if (different * 200 <= seen.Pixels().size())
        return;
    WriteFileSafely(file, picture.ToPng());
    ADD_FAILURE() << golden.stem() << " looks different in " << different << " places: " << file;
}

} // namespace Engine

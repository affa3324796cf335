/*
 * Draws the flags from an emoji font and looks for see-through pixels in the middle of each
 * picture, where they would be holes in the drawing.
 */
#include "engine/stage/Texture.h"
#include "tools/bake/Flags.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace Engine
{

TEST(Flags, HaveNoHoles)
{
    const std::vector<Flag> flags = DrawFlags("/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf");
    EXPECT_GT(flags.size(), 200u);
    for (const Flag& flag : flags)
    {
        const SDL_Surface& picture = *flag.Picture;
        const auto* pixels = static_cast<const Pixel*>(picture.pixels);
        int clearest = 255;
        // Only the middle third each way is searched, so clear margins don't count. The pitch is
        // in bytes, hence the division by four bytes a pixel.
        for (int row = picture.h / 3; row < picture.h * 2 / 3; ++row)
            for (int column = picture.w / 3; column < picture.w * 2 / 3; ++column)
                clearest = std::min<int>(clearest, pixels[row * picture.pitch / 4 + column].a);
        if (flag.Country != "NP") // whose flag is two triangles
        {
            EXPECT_GT(clearest, 240) << flag.Country;
        }
    }
}

} // namespace Engine

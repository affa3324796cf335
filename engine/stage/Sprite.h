#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Assets.h"
#include "engine/stage/RenderQueue.h"
#include "engine/stage/Texture.h"

#include <string>

namespace Engine
{

// A picture that can be shown: usually a part of an atlas. Assets.Load<Sprite>("icons/coin") finds it.
struct Sprite
{
    std::string Name{};
    std::shared_ptr<const Engine::Texture> Texture{};
    // The part of the texture, from (0, 0) at the lower left to (1, 1).
    Vec2f UvMin{0, 0};
    Vec2f UvMax{1, 1};
    Vec2f Size{100, 100}; // in reference pixels, whatever the density of the screen
    Vec2f Pivot{0.5f, 0.5f};
    float PixelsPerUnit = 100;
    // Margins that keep their size when an image is stretched.
    Vec2f BorderMin{};
    Vec2f BorderMax{};
    PictureParts Parts{};
};

} // namespace Engine

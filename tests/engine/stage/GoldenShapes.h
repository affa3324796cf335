#pragma once

#include "engine/stage/GoldenPicture.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <filesystem>
#include <functional>
#include <span>

namespace Engine
{

// A long phone, a usual one, an old one, a tablet and a wide window.
inline constexpr Vec2f FiveShapes[] = {{274, 640}, {295, 640}, {360, 640}, {480, 640}, {1138, 640}};

// Puts a picture into a larger one that is as high or higher.
inline void Paste(const Texture& picture, Texture& all, int left)
{
    for (int row = 0; row < picture.Height(); ++row)
        std::copy_n(picture.Pixels().begin() + row * picture.Width(), picture.Width(),
                    all.Change().begin() + row * all.Width() + left);
}

// Screens of several shapes side by side. Each is stepped before it is looked at.
inline Texture ShowShapes(Stage& stage, Renderer& renderer, std::span<const Vec2f> shapes,
                          const std::function<void()>& step)
{
    Vec2f size;
    for (const Vec2f shape : shapes)
        size = {size.x + shape.x, std::max(size.y, shape.y)};
    Texture all(static_cast<int>(size.x), static_cast<int>(size.y));
    int left = 0;
    for (const Vec2f shape : shapes)
    {
        stage.Screen.Size = stage.Screen.SafeMax = shape;
        stage.Screen.Resized.Raise();
        step();
        const auto picture = renderer.Screenshot(stage);
        Paste(*picture, all, left);
        left += picture->Width();
    }
    return all;
}

// Like ExpectGolden, with the screens of a long phone, a usual one and a tablet. The screen is that of a
// usual phone after that.
inline void ExpectGoldenShapes(Stage& stage, Renderer& renderer, const std::function<void()>& step,
                               const std::filesystem::path& golden)
{
    constexpr Vec2f shapes[] = {{540, 1260}, {540, 960}, {720, 960}};
    const Texture all = ShowShapes(stage, renderer, shapes, step);
    stage.Screen.Size = stage.Screen.SafeMax = shapes[1];
    stage.Screen.Resized.Raise();
    step();
    ExpectGolden(all, golden);
}

} // namespace Engine

#pragma once

#include "engine/stage/GoldenPicture.h"
#include "engine/stage/Renderer.h"
#include "engine/stage/Stage.h"

#include <algorithm>
#include <filesystem>
#include <functional>

namespace Engine
{

// Like ExpectGolden, with the screens of a long phone, a usual one and a tablet side by side. Each shape is
// stepped before it is looked at; the screen is that of a usual phone after that.
inline void ExpectGoldenShapes(Stage& stage, Renderer& renderer, const std::function<void()>& step,
                               const std::filesystem::path& golden)
{
    const auto setScreen = [&](Vec2f shape)
    {
        stage.Screen.Size = stage.Screen.SafeMax = shape;
        stage.Screen.Resized.Raise();
        step();
    };
    Texture all(1800, 1260);
    int left = 0;
    for (const Vec2f shape : {Vec2f{540, 1260}, {540, 960}, {720, 960}})
    {
        setScreen(shape);
        const auto picture = renderer.Screenshot(stage);
        for (int row = 0; row < picture->Height(); ++row)
            std::copy_n(picture->Pixels().begin() + row * picture->Width(), picture->Width(),
                        all.Change().begin() + row * all.Width() + left);
        left += picture->Width();
    }
    setScreen({540, 960});
    ExpectGolden(all, golden);
}

} // namespace Engine

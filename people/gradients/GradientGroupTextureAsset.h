#pragma once

#include "engine/stage/Gradient.h"
#include "engine/stage/Texture.h"

#include <memory>
#include <vector>

namespace Vorsk::Shared
{

// Gradients that lie ready in a texture.
// Nothing in the game uses this.
struct GradientGroupTextureAsset
{
    std::vector<Engine::Gradient> Gradients;
    std::shared_ptr<const Engine::Texture> Texture;
    int GradientHeight = 1;

    operator const std::shared_ptr<const Engine::Texture>&() const { return Texture; }
    bool Equals(const Engine::Texture* texture) const { return Texture && Texture.get() == texture; }

    static Engine::Gradient DefaultGradient()
    {
        return {.Colors = {{0, {0, 0, 0, 1}}, {1, Engine::White}}, .Opacities = {{1, 1}}};
    }
};

} // namespace Vorsk::Shared

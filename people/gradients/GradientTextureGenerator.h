#pragma once

#include "engine/stage/Texture.h"
#include "people/gradients/GradientLibrary.h"

#include <array>
#include <memory>

namespace Vorsk::Shared
{

// Paints the chosen gradient of each group of a library, one above the other, for Skeleton::SetGradient.
class GradientTextureGenerator
{
public:
    // Of the rows of a group there is at least one.
    GradientTextureGenerator(const GradientLibrary& library, int gradientHeight);

    // A value that the group doesn't have gives the nearest one.
    void SetEntryIndex(int index, int value);

    std::shared_ptr<Engine::Texture> GenerateTexture() { return GenerateOrUpdateTexture(nullptr); }
    void UpdateTexture(Engine::Texture& texture) const;
    std::shared_ptr<Engine::Texture> GenerateOrUpdateTexture(std::shared_ptr<Engine::Texture> texture);
    void GradientToTexture(const Engine::Gradient& gradient, Engine::Texture& texture, int yOffset) const;

private:
    const GradientLibrary& _library;
    int _gradientHeight;
    std::array<int, 7> _entryIndices{};
};

} // namespace Vorsk::Shared

/*
 * Paints one band of rows per gradient group into a texture, from the entry chosen for that group.
 * SetEntryIndex only stores a choice; the texture changes at the next update.
 * GenerateOrUpdateTexture makes a texture if none is given, and UpdateTexture paints it band by
 * band through GradientToTexture.
 */
#include "people/gradients/GradientTextureGenerator.h"

#include "engine/base/Errors.h"

#include <algorithm>
#include <cstddef>

namespace Vorsk::Shared
{

// The library is kept by reference and has to outlive the generator.
GradientTextureGenerator::GradientTextureGenerator(const GradientLibrary& library, int gradientHeight)
    : _library(library)
    , _gradientHeight(std::max(gradientHeight, 1))
{
}

void GradientTextureGenerator::SetEntryIndex(int index, int value)
{
    // The bounds are those of the seven slots, 0 to 6, and not of the library's groups.
    if (index < 0 || index >= static_cast<int>(_entryIndices.size()))
        throw Engine::ArgumentOutOfRangeError("index", "Index out of range for entry indices.");
    _entryIndices[static_cast<std::size_t>(index)] = value;
}

void GradientTextureGenerator::UpdateTexture(Engine::Texture& texture) const
{
    // Groups beyond the seventh have no slot and stay unpainted; slots beyond the last group are
    // ignored.
    for (std::size_t group = 0; group < std::min(_library.Groups.size(), _entryIndices.size()); ++group)
    {
        const auto& entries = _library.Groups[group].Entries;
        // With three entries a value of 5 gives entry 2, and -1 gives entry 0.
        const int chosen = std::clamp(_entryIndices[group], 0, static_cast<int>(entries.size()) - 1);
        GradientToTexture(entries[static_cast<std::size_t>(chosen)].Gradient, texture,
                          static_cast<int>(group) * _gradientHeight);
    }
}

std::shared_ptr<Engine::Texture>
GradientTextureGenerator::GenerateOrUpdateTexture(std::shared_ptr<Engine::Texture> texture)
{
    constexpr int width = 256;
    // Four groups of 2 rows make a texture of 256 by 8. One that is passed in keeps its size.
    if (!texture)
        texture = std::make_shared<Engine::Texture>(
            width, static_cast<int>(_library.Groups.size()) * _gradientHeight, Engine::Filter::Nearest);
    UpdateTexture(*texture);
    return texture;
}

void GradientTextureGenerator::GradientToTexture(const Engine::Gradient& gradient, Engine::Texture& texture,
                                                 int yOffset) const
{
    const auto rows = texture.ChangeRows(yOffset, _gradientHeight);
    const auto width = static_cast<std::size_t>(texture.Width());
    // Every row of the band gets the whole gradient, so the rows are alike.
    for (std::size_t start = 0; start < rows.size(); start += width)
        gradient.Paint(rows.subspan(start, width));
}

} // namespace Vorsk::Shared

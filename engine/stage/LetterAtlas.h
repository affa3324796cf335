#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Sprite.h"

#include <filesystem>
#include <map>
#include <memory>
#include <utility>

namespace Engine
{

// The letters of a typeface, each drawn when it is first needed: as the distances to its edge, so that one
// drawing is sharp in every size. All measures are parts of the text's size.
class LetterAtlas
{
public:
    // The second typeface serves characters that the first one doesn't have. Raises a ContentError for a
    // damaged file.
    LetterAtlas(const std::filesystem::path& file, const std::filesystem::path& second);
    ~LetterAtlas();

    struct Letter
    {
        Sprite Picture;
        Vec2f Min; // from the start of the base line
        Vec2f Max;
    };

    // As wide as this outline on every side.
    const Letter& Draw(char32_t character, float outline);
    // From the start of a letter to the start of the next one.
    float AdvanceOf(char32_t character);

private:
    class Typefaces;

    Vec2f Reserve(int width, int height);

    std::unique_ptr<Typefaces> _typefaces;
    std::map<char32_t, float> _advances;
    std::map<std::pair<char32_t, int>, Letter> _letters; // by character and pixels of the outline
    std::shared_ptr<Texture> _page;                      // the one that is being filled
    int _x = 0;
    int _y = 0;
    int _rowHeight = 0;
};

} // namespace Engine

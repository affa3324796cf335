#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Color.h"
#include "engine/stage/LetterAtlas.h"
#include "engine/stage/Sprite.h"

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include <filesystem>
#include <string_view>
#include <vector>

namespace Engine
{

class Font;

enum class Align
{
    Start, // left, or top
    Middle,
    End
};
BOOST_DESCRIBE_ENUM(Align, Start, Middle, End)

// Those with a name stand in content/styles/Texts.json.
struct TextStyle
{
    static constexpr bool HasNames = true;

    Asset<Engine::Font> Font{};
    float Size = 40;
    // With FitsBox the text shrinks down to this, so that it stays inside its rectangle.
    float MinSize = 10;
    bool FitsBox = false;
    bool WrapsLines = true;
    Align Horizontal = Align::Middle;
    Align Vertical = Align::Middle;
    float LineSpacing = 1;
    // For numbers that count: all digits are as wide as the widest.
    bool EvenDigits = false;
    // Around the letters; none at 0.
    float Outline = 0;
    Color OutlineColor{0, 0, 0, 1};
    // From the upper half to the lower one.
    Color Top{};
    Color Bottom{};

    bool operator==(const TextStyle&) const = default;
};
BOOST_DESCRIBE_STRUCT(TextStyle, (),
                      (Font, Size, MinSize, FitsBox, WrapsLines, Horizontal, Vertical, LineSpacing,
                       EvenDigits, Outline, OutlineColor, Top, Bottom))

struct Glyph
{
    const Sprite* Picture; // none for a space
    Vec2f Min;             // from the centre of the text's box
    Vec2f Max;
    std::size_t Byte; // where its character begins in the text
    bool IsOutline;
};

// Text is UTF-8 and never markup; a character that the font doesn't have shows as a box.
class Font
{
public:
    // The second typeface serves characters that the first one doesn't have. Raises a ContentError for a
    // damaged file.
    Font(const std::filesystem::path& file, const std::filesystem::path& second);

    // Puts a text into a box; a box of (0, 0) has no limits. All outlines come before the letters.
    std::vector<Glyph> Lay(std::string_view text, const TextStyle& style, Vec2f box) const;
    Vec2f Measure(std::string_view text, const TextStyle& style, float width = 0) const;

private:
    mutable LetterAtlas _letters;
};

} // namespace Engine

#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Assets.h"
#include "engine/stage/Color.h"
#include "engine/stage/LetterAtlas.h"
#include "engine/stage/TextShaper.h"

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
    // With FitsBox the text shrinks down to this, so that it stays inside its rectangle. What is still too
    // long ends in dots.
    float MinSize = 10;
    bool FitsBox = false;
    bool WrapsLines = true;
    Align Horizontal = Align::Middle;
    Align Vertical = Align::Middle;
    float LineSpacing = 1;
    // For numbers that count: all digits are as wide as a zero.
    bool EvenDigits = false;
    // Around the letters; none at 0.
    float Outline = 0;
    Color OutlineColor{0, 0, 0, 1};
    // From the top of a capital letter to the base line.
    Color Top{};
    Color Bottom{};
    // How far a line bends, in degrees: its ends point down, as on a banner, or up with a minus.
    float Arc = 0;

    bool operator==(const TextStyle&) const = default;
};
BOOST_DESCRIBE_STRUCT(TextStyle, (),
                      (Font, Size, MinSize, FitsBox, WrapsLines, Horizontal, Vertical, LineSpacing,
                       EvenDigits, Outline, OutlineColor, Top, Bottom, Arc))

// A letter at its place, from the centre of the text's box.
struct PlacedLetter
{
    const LetterAtlas::Letter* Picture;
    Vec2f Start; // of its base line
};

// What a caret steps over: a character with its accents, at its place in the text's box.
struct TextCell
{
    std::size_t Byte; // where it begins and ends in the text
    std::size_t End;
    Vec2f Min;
    Vec2f Max;
    bool RunsLeft; // as in Arabic
};

struct TextLayout
{
    float Size = 0;        // of the letters, which may have shrunk
    bool RunsLeft = false; // as a whole, whatever words in other scripts do
    std::vector<PlacedLetter> Letters;
    std::vector<TextCell> Cells; // in the order of the text
};

// Lays out texts in any script. Text is UTF-8 and never markup; a character that neither the game nor the
// device has a typeface for shows as a box.
class Font
{
public:
    // The later typefaces serve characters that the first one doesn't have, then those of the device do.
    // Raises a ContentError for a damaged file.
    Font(const std::vector<std::filesystem::path>& typefaces, std::shared_ptr<IDeviceTypefaces> device);

    // Puts a text into a box; a box of (0, 0) has no limits.
    TextLayout Lay(std::string_view text, const TextStyle& style, Vec2f box) const;
    Vec2f Measure(std::string_view text, const TextStyle& style, float width = 0) const;

    // Letters that are new to the game get their pictures a few in each frame.
    void DrawMissingLetters(std::uint64_t frame) const { _letters.DrawMissing(frame); }

private:
    ShapedText Shape(std::string_view text, const TextStyle& style) const;

    mutable TextShaper _shaper;
    mutable LetterAtlas _letters;
    float _zeroWidth = 0;
};

} // namespace Engine

#pragma once

#include <boost/describe/class.hpp>

#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

struct hb_font_t;

namespace Engine
{

struct Pixel;

// The height of the letters in their pictures. All measures of a typeface are parts of a text's size.
inline constexpr int LetterPixels = 64;
// Letters are shown a little bolder than the typefaces have them.
inline constexpr float Boldness = 0.02f;

// The part of a letter's picture that it covers, in pixels from the start of its base line.
struct LetterArea
{
    int Left = 0;
    int Bottom = 0;
    int Width = 0;
    int Height = 0;
};
BOOST_DESCRIBE_STRUCT(LetterArea, (), (Left, Bottom, Width, Height))

// A file with the shapes of letters. Each letter that it draws has a number of its own, which is not that of
// a character: several characters may be written as one letter.
class Typeface
{
public:
    // Some files hold several typefaces. Raises a ContentError for one that is damaged.
    explicit Typeface(const std::filesystem::path& file, int index = 0);
    ~Typeface();
    Typeface(const Typeface&) = delete;
    Typeface& operator=(const Typeface&) = delete;

    // The letter of a single character, or 0.
    std::uint32_t Find(char32_t character) const;
    // Little pictures in place of shapes.
    bool HasColors() const;
    // Puts characters together to letters. It measures in LetterPixels * 64 for the text's size.
    hb_font_t* Shaper() const;

    // With room for an outline around it; nothing for a space.
    LetterArea Measure(std::uint32_t letter) const;
    // Row by row from the bottom: how far inside its edge each pixel lies, as a texture of edges has it. The
    // time grows with the precision, which 1 has enough of for names and 3 for titles.
    std::vector<std::uint8_t> DrawEdges(std::uint32_t letter, int precision) const;
    std::vector<Pixel> DrawColors(std::uint32_t letter) const;

private:
    struct Data;

    std::unique_ptr<Data> _data;
};

} // namespace Engine

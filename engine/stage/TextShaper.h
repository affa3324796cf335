#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/DeviceTypefaces.h"
#include "engine/stage/Typeface.h"

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace Engine
{

// A text as it is written, before it is broken into lines. All measures are parts of the text's size.
struct ShapedText
{
    struct Character
    {
        char32_t Code = 0;
        std::size_t Byte = 0;       // where it begins in the text
        float Advance = 0;          // to the next one; the first character of a shape has all of it
        std::uint8_t Level = 0;     // odd ones are written to the left
        std::uint8_t LineLevel = 0; // of the whole line
        bool IsSpace = false;
        bool MayBeginLine = false;
        bool BeginsLetter = false; // accents belong to the character before
        bool BeginsShape = false;  // several letters may be written as one shape
    };

    struct Shape
    {
        std::uint32_t Id = 0; // the letter of the typeface
        std::size_t Character = 0;
        Vec2f Offset;
        float Advance = 0;
    };

    // Characters that are written alike, with their shapes from left to right.
    struct Run
    {
        std::size_t First = 0;
        std::size_t End = 0;
        const Typeface* Face = nullptr;
        std::uint32_t Script = 0;
        std::vector<Shape> Shapes{};
    };

    std::vector<Character> Characters;
    std::size_t Size = 0; // of the text, in bytes
    std::vector<Run> Runs;
};

// Finds out how a text is written: in which direction, with which typefaces and letters, and where its lines
// may end. Text is UTF-8.
class TextShaper
{
public:
    // Characters that no typeface of the game has are looked up in those of the device.
    TextShaper(std::vector<std::filesystem::path> typefaces, std::shared_ptr<IDeviceTypefaces> device);
    ~TextShaper();

    ShapedText Shape(std::string_view text);
    const Typeface& MainTypeface() const { return *_own.front(); }

private:
    struct Tools;

    void FindBreaks(std::string_view text, ShapedText& shaped);
    void FindDirections(ShapedText& shaped);
    void FindRuns(ShapedText& shaped);
    void FindShapes(ShapedText& text, ShapedText::Run& run);
    const Typeface* FindOwnTypeface(std::span<const ShapedText::Character> word) const;
    const Typeface& FindTypeface(std::span<const ShapedText::Character> letter);
    const Typeface* FindOnDevice(char32_t character, bool inColors);

    std::vector<std::unique_ptr<Typeface>> _own;
    std::shared_ptr<IDeviceTypefaces> _device;
    std::map<std::pair<std::filesystem::path, int>, std::unique_ptr<Typeface>> _borrowed;
    std::map<std::pair<char32_t, bool>, const Typeface*> _found; // none for a character that nobody has
    std::unique_ptr<Tools> _tools;
};

} // namespace Engine

#pragma once

#include "engine/base/Vector.h"
#include "engine/stage/Typeface.h"

#include <boost/describe/class.hpp>

#include <cstdint>
#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Engine
{

class Texture;

// A letter as the build has drawn it.
struct BakedLetter
{
    std::uint32_t Id = 0;
    LetterArea Area;
    int X = 0; // of the lower left pixel in its page
    int Y = 0;
};
BOOST_DESCRIBE_STRUCT(BakedLetter, (), (Id, Area, X, Y))

// Stands beside a typeface as round.letters, and the page with their edges as round.edges: its rows from the
// bottom, a byte for each pixel.
struct BakedLetters
{
    int Width = 0;
    int Height = 0;
    std::vector<BakedLetter> Letters;
};
BOOST_DESCRIBE_STRUCT(BakedLetters, (), (Width, Height, Letters))

// Finds room for letters on a page, row by row.
class LetterShelf
{
public:
    explicit LetterShelf(int width)
        : _width(width)
    {
    }

    // The lower left pixel.
    std::pair<int, int> Place(int width, int height);
    // What is taken so far.
    int Height() const { return _y + _rowHeight; }

private:
    int _width;
    int _x = 0;
    int _y = 0;
    int _rowHeight = 0;
};

// The pictures of letters. Common ones come with the game. Others are drawn when a text first needs them, a
// few in each frame: a list of names in another script doesn't hold up the game, its letters follow within a
// moment.
class LetterAtlas
{
public:
    struct Letter
    {
        std::shared_ptr<const Engine::Texture> Texture{}; // none for a space
        Vec2f PageSize{};
        Vec2f Place{}; // in its page, in pixels
        LetterArea Area{};
        bool HasColors = false;
    };

    // Takes the letters that were drawn for the typeface of a file, if there are any.
    void AddBaked(const Typeface& typeface, std::filesystem::path file);

    // The answer stays where it is. Its picture may follow.
    const Letter& Find(const Typeface& typeface, std::uint32_t letter);
    // Once a frame, or more often.
    void DrawMissing(std::uint64_t frame);

private:
    struct Page
    {
        std::shared_ptr<Engine::Texture> Texture;
        LetterShelf Shelf;
    };

    struct Missing
    {
        const Typeface* Face;
        std::uint32_t Id;
        const Letter* Result;
        std::shared_ptr<Engine::Texture> Texture;
    };

    Page& PageFor(const LetterArea& area, bool hasColors);
    static void Draw(const Missing& missing);

    std::map<std::pair<const Typeface*, std::uint32_t>, Letter> _letters;
    std::unique_ptr<Page> _edges; // the ones that are being filled
    std::unique_ptr<Page> _colors;
    std::deque<Missing> _missing;
    std::uint64_t _frame = 0;
    int _drawnInFrame = 0;
};

} // namespace Engine

#include "tools/bake/Letters.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/stage/LetterAtlas.h"

#include <algorithm>
#include <set>

namespace Engine
{

namespace
{

constexpr int pageWidth = 1024;
constexpr int precision = 3;

// First and last characters of what Latin languages need.
constexpr std::pair<char32_t, char32_t> common[] = {
    {U'!', U'~'},           {U'\u00A1', U'\u017F'}, {U'\u0218', U'\u021B'}, {U'\u2010', U'\u2026'},
    {U'\u2030', U'\u203A'}, {U'\u20AC', U'\u20AC'}, {U'\u2122', U'\u2122'}, {U'\uFB00', U'\uFB04'},
};

} // namespace

void BakeLetters(const std::filesystem::path& file, std::filesystem::path target)
{
    const Typeface typeface(file);
    std::set<std::uint32_t> ids;
    for (const auto& [first, last] : common)
        for (char32_t character = first; character <= last; ++character)
            ids.insert(typeface.Find(character));
    ids.erase(0);

    BakedLetters baked{.Width = pageWidth, .Height = 0, .Letters = {}};
    for (const std::uint32_t id : ids)
        if (const LetterArea area = typeface.Measure(id); area.Width > 0)
            baked.Letters.push_back({.Id = id, .Area = area});
    // Equally high ones fill a shelf best.
    std::ranges::stable_sort(baked.Letters, std::greater(),
                             [](const BakedLetter& letter) { return letter.Area.Height; });
    LetterShelf shelf(pageWidth);
    for (BakedLetter& letter : baked.Letters)
        std::tie(letter.X, letter.Y) = shelf.Place(letter.Area.Width, letter.Area.Height);
    baked.Height = shelf.Height();

    std::string edges(std::size_t(baked.Width * baked.Height), '\0');
    for (const BakedLetter& letter : baked.Letters)
    {
        const std::vector<std::uint8_t> picture = typeface.DrawEdges(letter.Id, precision);
        for (int row = 0; row < letter.Area.Height; ++row)
            std::copy_n(picture.begin() + row * letter.Area.Width, letter.Area.Width,
                        edges.begin() + (letter.Y + row) * pageWidth + letter.X);
    }
    WriteFileSafely(target.replace_extension("edges"), edges);
    WriteFileSafely(target.replace_extension("letters"), ToJson(baked));
}

} // namespace Engine

#include "engine/stage/LetterAtlas.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/stage/Texture.h"

#include <algorithm>

namespace Engine
{

namespace
{

constexpr int pageSize = 512;
// Each takes up to a quarter of a millisecond.
constexpr int lettersInFrame = 8;

} // namespace

std::pair<int, int> LetterShelf::Place(int width, int height)
{
    if (_x + width > _width)
    {
        _x = 0;
        _y += std::exchange(_rowHeight, 0);
    }
    _rowHeight = std::max(_rowHeight, height);
    return {std::exchange(_x, _x + width), _y};
}

void LetterAtlas::AddBaked(const Typeface& typeface, std::filesystem::path file)
{
    const auto index = ReadFile(file.replace_extension("letters"));
    const auto edges = ReadFile(file.replace_extension("edges"));
    if (!index || !edges)
        return;
    const auto baked = FromJson<BakedLetters>(*index);
    const auto page = std::make_shared<Texture>(baked.Width, baked.Height, Filter::Edges);
    const std::span<std::uint8_t> bytes = page->ChangeEdges(0, baked.Height);
    if (bytes.size() != edges->size())
        return;
    std::ranges::copy(*edges, reinterpret_cast<char*>(bytes.data()));
    for (const BakedLetter& letter : baked.Letters)
        _letters[{&typeface, letter.Id}] = {.Texture = page,
                                            .PageSize = {float(baked.Width), float(baked.Height)},
                                            .Place = {float(letter.X), float(letter.Y)},
                                            .Area = letter.Area};
}

const LetterAtlas::Letter& LetterAtlas::Find(const Typeface& typeface, std::uint32_t letter)
{
    const auto [known, isNew] = _letters.try_emplace({&typeface, letter});
    Letter& result = known->second;
    if (!isNew)
        return result;
    result.Area = typeface.Measure(letter);
    if (result.Area.Width == 0)
        return result;
    result.HasColors = typeface.HasColors();
    Page& page = PageFor(result.Area, result.HasColors);
    const auto [x, y] = page.Shelf.Place(result.Area.Width, result.Area.Height);
    result.Texture = page.Texture;
    result.PageSize = {float(page.Texture->Width()), float(page.Texture->Height())};
    result.Place = {float(x), float(y)};
    _missing.push_back({&typeface, letter, &result, page.Texture});
    return result;
}

LetterAtlas::Page& LetterAtlas::PageFor(const LetterArea& area, bool hasColors)
{
    std::unique_ptr<Page>& page = hasColors ? _colors : _edges;
    if (page && area.Width <= page->Texture->Width())
    {
        LetterShelf after = page->Shelf;
        after.Place(area.Width, area.Height);
        if (after.Height() <= page->Texture->Height())
            return *page;
    }
    // Some letters are a whole sentence.
    const int width = std::max(pageSize, area.Width);
    const int height = std::max(pageSize, area.Height);
    page = std::make_unique<Page>(
        Page{std::make_shared<Texture>(width, height, hasColors ? Filter::Smooth : Filter::Edges),
             LetterShelf(width)});
    return *page;
}

void LetterAtlas::DrawMissing(std::uint64_t frame)
{
    if (frame != _frame)
        _drawnInFrame = 0;
    _frame = frame;
    for (; !_missing.empty() && _drawnInFrame < lettersInFrame; ++_drawnInFrame)
    {
        Draw(_missing.front());
        _missing.pop_front();
    }
}

void LetterAtlas::Draw(const Missing& missing)
{
    const auto& [area, place] = std::pair(missing.Result->Area, missing.Result->Place);
    const auto copy = [&](const auto& picture, auto rows)
    {
        for (int row = 0; row < area.Height; ++row)
            std::copy_n(picture.begin() + row * area.Width, area.Width,
                        rows.begin() + row * missing.Texture->Width() + int(place.x));
    };
    if (missing.Result->HasColors)
        copy(missing.Face->DrawColors(missing.Id), missing.Texture->ChangeRows(int(place.y), area.Height));
    else
        copy(missing.Face->DrawEdges(missing.Id, 1), missing.Texture->ChangeEdges(int(place.y), area.Height));
}

} // namespace Engine

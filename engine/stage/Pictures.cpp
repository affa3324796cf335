/*
 * Makes sprites and fonts loadable by name. AddPictures sets the loaders; the one for sprites
 * keeps a Pictures, which starts to read the index on a thread and looks each name up in it.
 * Sprites share their atlas page as long as something holds it, and the page's Texture is given a
 * reader for its files.
 */
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/stage/Content.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/Font.h"
#include "engine/stage/PackedPicture.h"
#include "engine/stage/PictureIndex.h"
#include "engine/stage/Sprite.h"

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>

#include <algorithm>
#include <future>
#include <optional>

namespace Engine
{

namespace
{

// Changes just A to Z, whatever the locale, and leaves the bytes of other letters as they are.
std::string LowerCase(std::string text)
{
    std::ranges::transform(text, text.begin(),
                           [](char letter)
                           { return letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter; });
    return text;
}

Asset<Texture> ReadPage(const std::filesystem::path& folder, int number, int halvings)
{
    const std::filesystem::path file = folder / PageFile(number, halvings);
    const std::optional<std::string> bytes = ReadFile(file);
    if (!bytes)
        throw ContentError(file.string() + ": the file is missing");
    try
    {
        return UnpackPicture(*bytes);
    }
    catch (const ContentError& error)
    {
        // Puts the file's name before the message, as UnpackPicture is given only the bytes.
        throw ContentError(file.string() + ": " + error.what());
    }
}

PictureParts PartsOf(const BakedPicture& picture)
{
    PictureParts parts{.Visible = {}, .Opaque = {picture.Opaque.Min, picture.Opaque.Max}};
    for (const PagePart& part : picture.Visible)
        parts.Visible.push_back({part.Min, part.Max});
    return parts;
}

struct KnownPictures
{
    std::map<std::string, BakedPicture> ByName; // in lower case
    std::vector<PageSize> Pages;
};

KnownPictures ReadIndex(const std::filesystem::path& file)
{
    const std::optional<std::string> text = ReadFile(file);
    if (!text)
        throw ContentError(file.string() + ": the file is missing");
    try
    {
        PictureIndex index = FromJson<PictureIndex>(*text);
        KnownPictures known{.ByName = {}, .Pages = std::move(index.Pages)};
        for (BakedPicture& picture : index.Pictures)
        {
            std::string key = LowerCase(picture.Name);
            // The key is made first, since the picture is moved from here. Of names that differ
            // just in case, the last one stays.
            known.ByName.insert_or_assign(std::move(key), std::move(picture));
        }
        return known;
    }
    catch (const std::exception& error)
    {
        throw ContentError(file.string() + ": " + error.what());
    }
}

// The atlas pages, each there while a picture of it is in use.
class Pictures
{
public:
    // _folder must be declared before _known, as the path for the thread is made from it.
    explicit Pictures(const std::filesystem::path& content)
        : _folder(content / "pictures")
        , _known(std::async(std::launch::async, ReadIndex, _folder / "index.json"))
    {
    }

    Asset<Sprite> Load(const std::string& name)
    {
        // Waits for the index when it isn't read yet. An index that failed throws its error here
        // at each Load.
        const KnownPictures& known = _known.get();
        const auto found = known.ByName.find(LowerCase(name));
        if (found == known.ByName.end())
            throw ContentError("pictures/" + name + ".svg: there is no such picture");
        const BakedPicture& picture = found->second;
        if (!picture.Damage.empty())
            throw ContentError("pictures/" + picture.Name + ".svg: " + picture.Damage);
        // at throws for a page number that the list doesn't have; a negative one becomes a huge
        // index and throws too.
        return std::make_shared<Sprite>(
            Sprite{picture.Name, Page(picture.Page, known.Pages.at(std::size_t(picture.Page))), picture.UvMin,
                   picture.UvMax, picture.Size, picture.Pivot, picture.PixelsPerUnit, picture.BorderMin,
                   picture.BorderMax, PartsOf(picture)});
    }

private:
    std::shared_ptr<const Texture> Page(int number, PageSize size)
    {
        // A weak pointer, so the map doesn't keep a page alive; one that has gone is made anew for
        // the next sprite.
        std::weak_ptr<const Texture>& shown = _pages[number];
        std::shared_ptr<const Texture> page = shown.lock();
        if (!page)
            shown = page = std::make_shared<Texture>(size.Width, size.Height,
                                                     [folder = _folder, number](int halvings)
                                                     { return ReadPage(folder, number, halvings); });
        return page;
    }

    std::filesystem::path _folder;
    std::shared_future<KnownPictures> _known; // a long list, read while the game sets up what needs none
    std::map<int, std::weak_ptr<const Texture>> _pages;
};

// Cannot be overlooked.
Asset<Sprite> MakePlaceholder()
{
    constexpr int size = 8;
    auto texture = std::make_shared<Texture>(size, size, Filter::Nearest);
    const std::span<Pixel> pixels = texture->Change();
    // The row's number shifts the pattern by one pixel a row: 0 is bright, 1 is dark, and 8, which
    // begins the second row, gives 8 + 1 and is dark.
    for (int index = 0; index < size * size; ++index)
        pixels[std::size_t(index)] =
            (index + index / size) % 2 == 0 ? Pixel{255, 0, 255, 255} : Pixel{64, 0, 64, 255};
    return std::make_shared<Sprite>(Sprite{.Name = "placeholder", .Texture = texture});
}

} // namespace

std::filesystem::path ContentFolder()
{
    // SDL's string has to be freed with SDL_free. Without one the folder is "content" in the
    // working directory.
    const std::unique_ptr<char, decltype(&SDL_free)> folder(SDL_GetBasePath(), SDL_free);
    return std::filesystem::path(folder ? folder.get() : "") / "content";
}

void AddPictures(Assets& assets, const std::filesystem::path& content)
{
    // Shared with the loader, which keeps the index and the map of pages after this function.
    const auto pictures = std::make_shared<Pictures>(content);
    assets.SetLoader<Sprite>([pictures](const std::string& name) { return pictures->Load(name); },
                             MakePlaceholder());
    assets.SetLoader<Font>(
        [fonts = content / "fonts", device = std::shared_ptr(MakeDeviceTypefaces())](const std::string& name)
        {
            return std::make_shared<Font>(std::vector{fonts / (name + ".ttf"), fonts / "more-letters.ttf"},
                                          device);
        },
        nullptr);
    AddStyles(assets, content);
}

} // namespace Engine

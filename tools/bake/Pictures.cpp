#include "tools/bake/Pictures.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/stage/Halving.h"
#include "engine/stage/Opacity.h"
#include "engine/stage/PictureIndex.h"
#include "engine/stage/Texture.h"
#include "tools/bake/Flags.h"
#include "tools/bake/PackPicture.h"
#include "tools/bake/Parts.h"
#include "tools/bake/Surface.h"

#include <SDL_image.h>
#include <boost/property_tree/xml_parser.hpp>

#include <algorithm>
#include <cmath>
#include <deque>
#include <future>
#include <map>
#include <memory>
#include <ostream>
#include <set>
#include <sstream>
#include <stdexcept>

namespace Engine
{

namespace
{

using boost::property_tree::ptree;

// A page is in memory while one of its pictures is seen, so it is small, and no larger than its pictures
// need.
constexpr PageSize ordinaryPage{1024, 512};
// But what a level shows at the same time stays together, for fewer calls.
constexpr PageSize levelPage{2048, 4096};
constexpr int largePicture = 100'000; // pixels; it has a page of its own
// Smooth filtering reads beyond the edge of a picture, most of all in the small copies of a page.
constexpr int bleeding = 4;

struct DrawnPicture
{
    BakedPicture Info;
    Surface Pixels = OwnSurface(nullptr);
    int X = 0; // of the lower left pixel in its page
    int Y = 0;
};

// The library that draws SVG leaves out in silence what it doesn't know, and takes the parts of a gradient's
// axis for pixels unless they are percentages.
void CheckElements(const ptree& parent)
{
    static const std::set<std::string> drawn{
        "svg",  "g",        "path",    "rect",      "circle",         "ellipse",
        "line", "polyline", "polygon", "defs",      "linearGradient", "radialGradient",
        "stop", "title",    "desc",    "<xmlattr>", "<xmltext>",      "<xmlcomment>"};
    for (const auto& [name, element] : parent)
    {
        if (!drawn.contains(name))
            throw std::runtime_error("<" + name + "> cannot be drawn");
        if (name.ends_with("Gradient") && element.get("<xmlattr>.gradientUnits", "") != "userSpaceOnUse")
            for (const char* axis : {"x1", "y1", "x2", "y2", "cx", "cy", "r", "fx", "fy"})
                if (!element.get(std::string("<xmlattr>.") + axis, "0%").ends_with('%'))
                    throw std::runtime_error("<" + name + "> needs its " + axis + " in percent");
        if (name != "<xmlattr>")
            CheckElements(element);
    }
}

template <std::size_t Count>
void ReadNumbers(const ptree& root, const std::string& name, const std::array<float*, Count>& numbers)
{
    const auto text = root.get_optional<std::string>("<xmlattr>." + name);
    if (!text)
        return;
    std::istringstream stream(*text);
    for (float* number : numbers)
        stream >> *number;
    if (stream.fail() || !(stream >> std::ws).eof())
        throw std::runtime_error(name + " needs " + std::to_string(Count) + " numbers");
}

void Draw(const std::string& svg, float density, DrawnPicture& picture)
{
    ptree document;
    std::istringstream text(svg);
    read_xml(text, document);
    const auto root = document.get_child_optional("svg");
    if (!root)
        throw std::runtime_error("it has no <svg>");
    CheckElements(document);

    BakedPicture& info = picture.Info;
    info.Size = {};
    ReadNumbers<1>(*root, "width", {&info.Size.x});
    ReadNumbers<1>(*root, "height", {&info.Size.y});
    if (!(info.Size.x > 0 && info.Size.y > 0))
        throw std::runtime_error("it has no size");
    ReadNumbers<2>(*root, "data-pivot", {&info.Pivot.x, &info.Pivot.y});
    ReadNumbers<1>(*root, "data-units", {&info.PixelsPerUnit});
    ReadNumbers<4>(*root, "data-border",
                   {&info.BorderMin.x, &info.BorderMin.y, &info.BorderMax.x, &info.BorderMax.y});

    const auto pixels = [&](float size) { return std::max(1, int(std::lround(size * density))); };
    const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> stream(
        SDL_RWFromConstMem(svg.data(), int(svg.size())), SDL_RWclose);
    picture.Pixels = OwnSurface(IMG_LoadSizedSVG_RW(stream.get(), pixels(info.Size.x), pixels(info.Size.y)));
    if (!picture.Pixels)
        throw std::runtime_error(IMG_GetError());
}

// An atlas page, filled from below.
class Page
{
public:
    Page(DrawnPicture& first, PageSize size)
        : _maximalHeight(std::max(size.Height, first.Pixels->h + 2 * bleeding))
        , _tops(std::size_t(std::max(size.Width, first.Pixels->w + 2 * bleeding)))
    {
        TryPlace(first);
    }

    int Width() const
    {
        const auto isTaken = [](int top) { return top > 0; };
        return RoundUp(int(std::find_if(_tops.rbegin(), _tops.rend(), isTaken).base() - _tops.begin()));
    }
    int Height() const { return RoundUp(*std::ranges::max_element(_tops)); }

    // Finds the lowest place with room for a picture and what bleeds around it.
    bool TryPlace(DrawnPicture& picture)
    {
        const int width = picture.Pixels->w + 2 * bleeding;
        const int height = picture.Pixels->h + 2 * bleeding;
        const auto topAt = [&](int x)
        { return *std::max_element(_tops.begin() + x, _tops.begin() + x + width); };
        int lowest = _maximalHeight;
        for (int x = 0; x + width <= int(_tops.size()); ++x)
            if (const int top = topAt(x); top < lowest)
            {
                lowest = top;
                picture.X = x + bleeding;
                picture.Y = top + bleeding;
            }
        if (lowest + height > _maximalHeight)
            return false;
        std::fill_n(_tops.begin() + picture.X - bleeding, width, lowest + height);
        return true;
    }

private:
    // So that the small copies of a page are exactly half and a quarter of its size.
    static int RoundUp(int size) { return (size + 3) / 4 * 4; }

    int _maximalHeight;
    std::vector<int> _tops; // how far up each column is taken
};

// Its pictures share pages.
struct Group
{
    std::string Name;
    PageSize Page;

    bool operator==(const Group& other) const { return Name == other.Name; }
};

Group GroupOf(const DrawnPicture& picture)
{
    static const std::map<std::string, std::string> inLevels{
        {"board", "level"},  {"effects", "level"},  {"obstacles", "level"}, {"pieces", "level"},
        {"places", "level"}, {"powerups", "level"}, {"goals", "bars"},      {"hud", "bars"}};
    const std::string& name = picture.Info.Name;
    const std::string folder = name.substr(0, name.rfind('/'));
    if (folder.starts_with("places/") || folder == "figures/avatar")
        return {folder, levelPage};
    if (const auto level = inLevels.find(folder); level != inLevels.end())
        return {level->second, levelPage};
    return {picture.Pixels->w * picture.Pixels->h < largePicture ? folder : name, ordinaryPage};
}

std::vector<Page> Place(std::vector<DrawnPicture>& pictures)
{
    std::vector<DrawnPicture*> order;
    for (DrawnPicture& picture : pictures)
        if (picture.Pixels)
            order.push_back(&picture);
    const auto folderAndHeight = [](const DrawnPicture* picture)
    {
        const std::string& name = picture->Info.Name;
        return std::pair(name.substr(0, name.find('/')), -picture->Pixels->h);
    };
    std::ranges::stable_sort(order, {}, folderAndHeight);

    std::vector<Page> pages;
    std::vector<Group> groups; // of the pages
    for (DrawnPicture* picture : order)
    {
        const Group group = GroupOf(*picture);
        std::size_t page = 0;
        while (page < pages.size() && !(groups[page] == group && pages[page].TryPlace(*picture)))
            ++page;
        picture->Info.Page = int(page);
        if (page < pages.size())
            continue;
        pages.emplace_back(*picture, group.Page);
        groups.push_back(group);
    }
    return pages;
}

// Repeats the edge of a picture around it.
void Bleed(Texture& page, int x, int y, int width, int height)
{
    const std::span<Pixel> pixels = page.Change();
    const auto at = [&](int column, int row) -> Pixel&
    { return pixels[std::size_t(row) * std::size_t(page.Width()) + std::size_t(column)]; };
    for (int row = y - bleeding; row < y + height + bleeding; ++row)
        for (int column = x - bleeding; column < x + width + bleeding; ++column)
        {
            const int innerColumn = std::clamp(column, x, x + width - 1);
            const int innerRow = std::clamp(row, y, y + height - 1);
            if (innerColumn != column || innerRow != row)
                at(column, row) = at(innerColumn, innerRow);
        }
}

std::vector<DrawnPicture> DrawAll(const std::filesystem::path& source, float density,
                                  std::ostream& complaints)
{
    std::set<std::filesystem::path> files; // in the same order on every machine
    for (const auto& entry : std::filesystem::recursive_directory_iterator(source))
        if (entry.path().extension() == ".svg")
            files.insert(entry.path());

    std::vector<DrawnPicture> pictures;
    for (const std::filesystem::path& file : files)
    {
        DrawnPicture& picture = pictures.emplace_back();
        picture.Info.Name = file.lexically_relative(source).replace_extension().generic_string();
        try
        {
            Draw(ReadFile(file).value(), density, picture);
        }
        catch (const std::exception& error)
        {
            picture.Info.Damage = error.what();
            complaints << file.string() << ": " << error.what() << '\n';
        }
    }
    return pictures;
}

void AddFlags(std::vector<DrawnPicture>& pictures, const std::filesystem::path& flags)
{
    for (Flag& flag : DrawFlags(flags))
    {
        DrawnPicture& picture = pictures.emplace_back();
        picture.Info.Name = "flags/" + flag.Country;
        picture.Info.Size = {float(flag.Picture->w), float(flag.Picture->h)};
        picture.Pixels = std::move(flag.Picture);
    }
}

void CopyTo(Texture& page, DrawnPicture& picture)
{
    const int width = picture.Pixels->w;
    const int height = picture.Pixels->h;
    CopyPixels(*picture.Pixels, page, picture.X, picture.Y);
    Bleed(page, picture.X, picture.Y, width, height);
    const auto uv = [&](int x, int y) {
        return Vec2f{float(x) / float(page.Width()), float(y) / float(page.Height())};
    };
    picture.Info.UvMin = uv(picture.X, picture.Y);
    picture.Info.UvMax = uv(picture.X + width, picture.Y + height);
    const PictureParts parts = FindParts(page, picture.X, picture.Y, width, height);
    for (const Box& part : parts.Visible)
        picture.Info.Visible.push_back({part.Min, part.Max});
    picture.Info.Opaque = {parts.Opaque.Min, parts.Opaque.Max};
}

void WriteWithCopies(Texture page, int number, const std::filesystem::path& target)
{
    MultiplyByOpacity(page.Change());
    const int halvings = HalvingsOf(page.Width(), page.Height());
    for (int halved = 0;; page = Halve(page))
    {
        WriteFileSafely(target / PageFile(number, halved), PackPicture(page));
        if (++halved > halvings)
            return;
    }
}

} // namespace

void BakePictures(const std::filesystem::path& source, const std::filesystem::path& target, float density,
                  const std::filesystem::path& flags, std::ostream& complaints)
{
    std::vector<DrawnPicture> pictures = DrawAll(source, density, complaints);
    if (!flags.empty())
        AddFlags(pictures, flags);

    std::vector<Texture> pages;
    for (const Page& page : Place(pictures))
        pages.emplace_back(page.Width(), page.Height());
    PictureIndex index;
    for (DrawnPicture& picture : pictures)
    {
        if (picture.Pixels)
            CopyTo(pages[std::size_t(picture.Info.Page)], picture);
        index.Pictures.push_back(std::move(picture.Info));
    }

    constexpr std::size_t atOnce = 8; // packing takes time, and memory
    std::deque<std::future<void>> written;
    const auto wait = [&](std::size_t most)
    {
        for (; written.size() > most; written.pop_front())
            written.front().get();
    };
    for (Texture& page : pages)
    {
        wait(atOnce - 1);
        const int number = int(index.Pages.size());
        index.Pages.push_back({page.Width(), page.Height()});
        written.push_back(std::async(std::launch::async, [&page, number, &target]
                                     { WriteWithCopies(std::move(page), number, target); }));
    }
    wait(0);
    WriteFileSafely(target / "index.json", ToJson(index));
}

} // namespace Engine

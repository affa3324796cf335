/*
 * Writes small SVG files into a temporary folder, bakes them into atlas pages with an index, and
 * reads them back both as sprites and as raw pixels. A test first calls Add for its sources and
 * then Bake, which also registers the result with the asset store, so sprites can be asked for
 * only after that. Colours are checked against the unpacked pages, since a sprite tells only where
 * on its page it lies. The last test needs no folder and sends a texture straight through the two
 * file formats.
 */
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/Content.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/PackedPicture.h"
#include "engine/stage/PictureIndex.h"
#include "engine/stage/Sprite.h"
#include "tools/bake/PackPicture.h"
#include "tools/bake/Pictures.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <map>
#include <sstream>

namespace Engine
{

namespace
{

using testing::HasSubstr;

class Pictures : public testing::Test
{
protected:
    void Add(const std::string& name, const std::string& svg)
    {
        WriteFileSafely(folder / "source" / (name + ".svg"), svg);
    }

    // Hands back what the baker complained of, so an empty string means that it took every source.
    // The pictures are registered only once the baked folder is there.
    std::string Bake(float density = 1)
    {
        std::ostringstream complaints;
        BakePictures(folder / "source", folder / "content/pictures", density, {}, complaints);
        AddPictures(assets, folder / "content");
        return complaints.str();
    }

    // Get throws for a picture that can't be had, while Load falls back to a placeholder. Only the
    // throw carries the reason, so it is caught here, and an empty string stands for success.
    std::string ErrorOf(const std::string& name)
    {
        try
        {
            assets.Get<Sprite>(name);
            return "";
        }
        catch (const ContentError& error)
        {
            return error.what();
        }
    }

    // A place of the picture, from (0, 0) at its lower left to (1, 1).
    Pixel At(const Sprite& picture, float x, float y)
    {
        const auto index = FromJson<PictureIndex>(*ReadFile(folder / "content/pictures/index.json"));
        // The search result is used unchecked, so the sprite has to be one that the index lists
        // under the very same spelling.
        const int number = std::ranges::find(index.Pictures, picture.Name, &BakedPicture::Name)->Page;
        // A page is unpacked once and then kept by its number for the rest of the test. A test
        // that baked a second time would still see the old pixels here.
        std::shared_ptr<Texture>& read = pages[number];
        if (!read)
            read = UnpackPicture(*ReadFile(folder / "content/pictures" / PageFile(number)));
        const Texture& page = *read;
        // Goes the given share of the way between the two edges and rounds down to a pixel: 0.5
        // between 0.25 and 0.75 on a page 1024 wide is pixel 512. A share of 1 is already the
        // first pixel past the picture, so tests ask for 0.99. Shares below 0 or above 1 reach
        // into the margin.
        const auto at = [](float min, float max, float share, int size) {
            return static_cast<std::size_t>(
                std::floor(std::lerp(min, max, share) * static_cast<float>(size)));
        };
        return page.Pixels()[at(picture.UvMin.y, picture.UvMax.y, y, page.Height()) *
                                 static_cast<std::size_t>(page.Width()) +
                             at(picture.UvMin.x, picture.UvMax.x, x, page.Width())];
    }

    const TemporaryFolder temporary;
    // Members are built in the order they are declared, so the temporary folder has to stand above
    // the path made from it.
    const std::filesystem::path folder = temporary / "pictures";
    Assets assets;
    std::map<int, std::shared_ptr<Texture>> pages;
};

// SVG counts y downwards, so red is the upper half and blue the lower one. The four border numbers
// are left, bottom, right and top, as the first test reads them back.
const std::string flagPicture =
    R"(<svg width="40" height="20" data-pivot="0.5 0" data-units="50" data-border="3 4 5 6">
    <rect width="40" height="10" fill="#ff0000"/><rect y="10" width="40" height="10" fill="#0000ff"/></svg>)";

} // namespace

TEST_F(Pictures, AreFoundInTheirAtlasWithWhatTheirFileSays)
{
    Add("flags/xx", flagPicture);
    for (int index = 0; index < 30; ++index)
        Add("other/" + std::to_string(index),
            R"(<svg width="300" height="200"><rect width="300" height="200"/></svg>)");
    Add("large",
        R"(<svg width="1080" height="1500"><rect width="1080" height="1500" fill="#00ff00"/></svg>)");
    EXPECT_EQ(Bake(2), "");

    // Asked for in capitals on purpose: the lookup ignores case, and the sprite keeps the spelling
    // of its file.
    const auto flag = assets.Get<Sprite>("flags/XX");
    EXPECT_EQ(flag->Name, "flags/xx");
    // Sizes stay in the units of the SVG, 40 by 20, although the picture was baked at a density of
    // 2.
    EXPECT_EQ(flag->Size, (Vec2f{40, 20}));
    EXPECT_EQ(flag->Pivot, (Vec2f{0.5f, 0}));
    EXPECT_EQ(flag->PixelsPerUnit, 50);
    EXPECT_EQ(flag->BorderMin, (Vec2f{3, 4}));
    EXPECT_EQ(flag->BorderMax, (Vec2f{5, 6}));
    EXPECT_EQ(At(*flag, 0.01f, 0.01f), (Pixel{0, 0, 255, 255}));
    EXPECT_EQ(At(*flag, 0.99f, 0.99f), (Pixel{255, 0, 0, 255}));
    EXPECT_EQ(At(*flag, -0.04f, 1.04f), (Pixel{255, 0, 0, 255})); // goes on around it
    EXPECT_EQ(At(*assets.Get<Sprite>("large"), 0.5f, 0.5f), (Pixel{0, 255, 0, 255}));
    for (int index = 0; index < 30; ++index)
        EXPECT_EQ(At(*assets.Get<Sprite>("other/" + std::to_string(index)), 0.5f, 0.99f),
                  (Pixel{0, 0, 0, 255}));
}

TEST_F(Pictures, HaveCopiesOfHalfAndAQuarterOfTheirSize)
{
    Add("flag", flagPicture);
    Bake();
    const PageSize page = FromJson<PictureIndex>(*ReadFile(folder / "content/pictures/index.json")).Pages[0];
    for (const int halvings : {0, 1, 2})
    {
        const auto copy = UnpackPicture(*ReadFile(folder / "content/pictures" / PageFile(0, halvings)));
        EXPECT_EQ(copy->Width(), page.Width >> halvings);
        EXPECT_EQ(copy->Height(), page.Height >> halvings);
        // A quarter of all pixels is the start of the row a quarter up, and a quarter of the width
        // leads into that row. On a copy of 64 by 32 that is 512 + 16, or row 8, column 16. It has
        // to fall into the blue lower half of the flag at each size.
        const std::size_t inFlag = copy->Pixels().size() / 4 + std::size_t(copy->Width() / 4);
        EXPECT_EQ(copy->Pixels()[inFlag], (Pixel{0, 0, 255, 255}));
    }
}

TEST_F(Pictures, ADamagedOneIsNamedAndShowsAPlaceholder)
{
    Add("good", flagPicture);
    Add("icons/cut", flagPicture.substr(0, flagPicture.size() / 2));
    Add("icons/words", R"(<svg width="9" height="9"><text>Hello</text></svg>)");
    Add("icons/flat", R"(<svg width="9" height="0"/>)");
    Add("icons/axis", R"(<svg width="9" height="9"><linearGradient id="a" x2="1"/></svg>)");
    const std::string complaints = Bake();
    std::string logged;
    const LogSink log([&](LogLevel, std::string_view text) { logged += text; });
    for (const std::string name : {"icons/cut", "icons/words", "icons/flat", "icons/axis", "icons/missing"})
    {
        EXPECT_THAT(ErrorOf(name), HasSubstr("pictures/" + name + ".svg: "));
        // The missing picture has no source, so the baker can't complain of it, and only asking
        // for it brings the error.
        if (name != "icons/missing")
        {
            EXPECT_THAT(complaints, HasSubstr(name + ".svg: "));
        }
        EXPECT_EQ(assets.Load<Sprite>(name), assets.Placeholder<Sprite>());
        EXPECT_THAT(logged, HasSubstr(name + ".svg"));
    }
    // Damaged neighbours don't keep a sound picture from being baked.
    EXPECT_EQ(ErrorOf("good"), "");
}

TEST_F(Pictures, HaveColoursMultipliedByTheirOpacity)
{
    Add("pale",
        R"(<svg width="9" height="9"><rect width="9" height="9" fill="#ff0000" opacity="0.5"/></svg>)");
    Bake();
    const Pixel pixel = At(*assets.Get<Sprite>("pale"), 0.5f, 0.5f);
    // Red of 255 at half opacity is stored as about 128, the same number as its alpha.
    EXPECT_NEAR(pixel.r, 128, 2);
    EXPECT_EQ(pixel.r, pixel.a);
}

TEST_F(Pictures, ADamagedIndexIsNamed)
{
    Add("good", flagPicture);
    Bake();
    WriteFileSafely(folder / "content/pictures/index.json", "{");
    // Registered anew so that the store meets the spoiled index. The error then names the index
    // and not the picture that was asked for.
    AddPictures(assets, folder / "content");
    EXPECT_THAT(ErrorOf("good"), HasSubstr("index.json: "));
}

TEST_F(Pictures, SurviveTheWayThroughAFile)
{
    Texture texture(3, 2);
    std::uint8_t value = 0;
    // Six pixels of four channels take 24 steps of 10 and end at 240, so each value is different
    // and none overflows its byte. Braces are evaluated from left to right, which keeps the order
    // certain.
    for (Pixel& pixel : texture.Change())
        pixel = {value += 10, value += 10, value += 10, value += 10};
    for (const auto& copy : {Texture::FromPng(texture.ToPng()), UnpackPicture(PackPicture(texture))})
    {
        EXPECT_EQ(copy->Width(), 3);
        EXPECT_TRUE(std::ranges::equal(copy->Pixels(), texture.Pixels()));
    }
}

} // namespace Engine

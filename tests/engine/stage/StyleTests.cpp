/*
 * Checks that text styles and colorings written as JSON are found by name. The fixture writes both
 * files into a temporary folder before AddStyles is given it, and registers Text so that templates
 * can hold one. The text tests read small templates and look at the resulting style or at the
 * mistakes noted; the coloring test looks at pixels.
 */
#include "engine/base/Files.h"
#include "engine/base/TemporaryFolder.h"
#include "engine/stage/Coloring.h"
#include "engine/stage/ComponentType.h"
#include "engine/stage/Content.h"
#include "engine/stage/Object.h"
#include "engine/stage/Template.h"
#include "engine/stage/Text.h"
#include "engine/stage/Texture.h"

#include <gmock/gmock.h>

namespace Engine
{

namespace
{

class Styles : public testing::Test
{
protected:
    Styles()
    {
        std::filesystem::create_directories(content / "styles");
        WriteFileSafely(content / "styles/Texts.json", R"({
            "Loud": { "Size": 90, "Outline": 5 },
            "LoudLeft": { "Like": "Loud", "Horizontal": "Start" },
            "Hen": { "Like": "Egg" },
            "Egg": { "Like": "Hen" },
            "Odd": { "Sise": 5 }
        })");
        WriteFileSafely(content / "styles/Colorings.json",
                        R"({
            "Plain": { "Colors": [{ "Color": "#000000" }] },
            "Sea": {
                "Colors": [
                    { "Time": 0, "Color": "#000000" },
                    { "Time": 0.5, "Color": "#0000FF" },
                    { "Time": 1, "Color": "#FFFFFF" }
                ]
            }
        })");
        components.Add<Text>();
        AddStyles(assets, content);
    }

    // The style is put into the JSON as it stands, so a name must bring its own quotes, and an
    // object can be passed as well.
    Template Read(const std::string& style)
    {
        return Template(ParseData(R"({ "Components": { "Text": { "Style": )" + style + " } } }", "sign.json"),
                        "sign.json", components, assets);
    }

    TemporaryFolder folder;
    const std::filesystem::path content = folder / "content";
    ComponentRegistry components;
    Assets assets;
};

} // namespace

TEST_F(Styles, OfTextsAreUsedByNameAndChangedInPart)
{
    const auto style = [this](const std::string& text)
    {
        const Template sign = Read(text);
        EXPECT_EQ(sign.Mistakes, "");
        return sign.Root().Get<Text>().Style;
    };
    EXPECT_EQ(style(R"("Loud")"), (TextStyle{.Size = 90, .Outline = 5}));
    // LoudLeft takes size 90 and outline 5 from Loud and adds its alignment; the size of 20 given
    // on the spot then wins over the 90.
    EXPECT_EQ(style(R"({ "Like": "LoudLeft", "Size": 20 })"),
              (TextStyle{.Size = 20, .Horizontal = Align::Start, .Outline = 5}));
    // Mistakes are collected in the template rather than thrown. Hen and Egg name each other, and
    // this must be noticed instead of followed forever.
    for (const auto& [text, mistake] : {std::pair{R"("Quiet")", R"(has no "Quiet")"},
                                        {R"("Hen")", "is like itself"},
                                        {R"({ "Like": "Odd" })", R"("Sise" is unknown here)"}})
        EXPECT_THAT(Read(text).Mistakes, testing::HasSubstr(mistake));
}

TEST_F(Styles, ColoringsShareATextureAndRunFromDarkToLight)
{
    const auto plain = assets.Get<Coloring>("Plain");
    const auto sea = assets.Get<Coloring>("Sea");
    ASSERT_EQ(plain->Texture, sea->Texture);
    ASSERT_NE(plain->Row, sea->Row);
    // Each coloring owns one row of 256 pixels in the shared texture.
    const auto row = sea->Texture->Pixels().subspan(std::size_t(sea->Row) * 256, 256);
    EXPECT_EQ(row[0], (Pixel{0, 0, 0, 255}));
    // 64 / 255 is about 0.251, half of the way to the blue at 0.5, which gives 0.502 * 255 = 128.
    EXPECT_EQ(row[64], (Pixel{0, 0, 128, 255}));
    EXPECT_EQ(row[255], (Pixel{255, 255, 255, 255}));
}

} // namespace Engine

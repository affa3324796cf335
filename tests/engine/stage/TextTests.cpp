#include "engine/stage/Content.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/Rect.h"
#include "engine/stage/ScreenTest.h"
#include "engine/stage/Text.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace Engine
{

namespace
{

class Words : public ScreenTest
{
protected:
    Words()
    {
        AddPictures(assets, ContentFolder());
        font = assets.Get<Font>("round");
    }

    // Lines as they are broken: each begins farther left than the last one ended.
    std::vector<std::string> Lines(std::string_view text, const TextStyle& style, Vec2f box) const
    {
        std::vector<std::string> lines;
        float right = 0;
        for (const Glyph& glyph : font->Lay(text, style, box))
        {
            if (lines.empty() || glyph.Min.x < right - style.Size)
                lines.emplace_back();
            right = glyph.Min.x;
            lines.back() += text[glyph.Byte];
        }
        return lines;
    }

    Asset<Font> font;
};

Box Around(const std::vector<Glyph>& glyphs)
{
    Box box{glyphs[0].Min, glyphs[0].Max};
    for (const Glyph& glyph : glyphs)
    {
        box.Min = {std::min(box.Min.x, glyph.Min.x), std::min(box.Min.y, glyph.Min.y)};
        box.Max = {std::max(box.Max.x, glyph.Max.x), std::max(box.Max.y, glyph.Max.y)};
    }
    return box;
}

} // namespace

TEST_F(Words, BreakBetweenWordsAndWithinOneOnlyWhenItIsTooLong)
{
    using testing::ElementsAre;
    const TextStyle style{.Size = 40};
    const float width = font->Measure("one two", style).x;
    EXPECT_THAT(Lines("one two three", style, {width, 500}), ElementsAre("one two ", "three"));
    EXPECT_THAT(Lines("one\ntwo", style, {width, 500}), ElementsAre("one", "two"));
    EXPECT_EQ(Lines("Abcdefghijklmnop", style, {width, 500}).size(), 3u);
    EXPECT_EQ(font->Measure("one two three", style, width).y, 2 * font->Measure("one", style).y);
    EXPECT_EQ(font->Measure("a bc", style, 1).y, 3 * font->Measure("one", style).y);
}

TEST_F(Words, ShrinkIntoTheirBox)
{
    const TextStyle style{.Size = 100, .MinSize = 8, .FitsBox = true};
    const Vec2f room{300, 90};
    for (const char* text : {"Play", "A rather long button", "Donaudampfschifffahrtsgesellschaft"})
    {
        const Box box = Around(font->Lay(text, style, room));
        EXPECT_GE(box.Min.x, -room.x / 2) << text;
        EXPECT_LE(box.Max.x, room.x / 2) << text;
        EXPECT_GE(box.Min.y, -room.y / 2) << text;
        EXPECT_LE(box.Max.y, room.y / 2) << text;
    }
    EXPECT_GT(Around(font->Lay("Play", style, room)).Max.y, 20);
}

TEST_F(Words, AreShownLetterByLetterWhateverTheyHold)
{
    struct
    {
        const char* Text;
        std::size_t Letters;
    } const cases[] = {
        {"<b>{0}</b>", 10}, {"Zo\u00EB", 3}, {"\u041F\u0440\u0438", 3}, {"\u4F60", 1},
        {"\xFF\xC3", 2},    {"", 0},         {"\u00A0\u200B", 2},
    };
    for (const auto& [text, letters] : cases)
        EXPECT_EQ(font->Lay(text, {}, {}).size(), letters) << text;
    const auto outlined = font->Lay("Hi", {.Outline = 3}, {});
    ASSERT_EQ(outlined.size(), 4u);
    EXPECT_TRUE(outlined[1].IsOutline);
    EXPECT_FALSE(outlined[2].IsOutline);
}

TEST_F(Words, FollowTheirContentAndStyle)
{
    stage.DefaultFont = font;
    Text& text = stage.Root().AddChild("Text").Add<Text>();
    text.Style.Size = 300;
    const auto brightness = [&]
    {
        long sum = 0;
        const auto picture = Draw();
        for (const Pixel pixel : picture->Pixels())
            sum += pixel.r;
        return sum;
    };
    EXPECT_EQ(brightness(), 0);
    text.Content = "l";
    const long thin = brightness();
    EXPECT_GT(thin, 0);
    text.Content = "M";
    const long wide = brightness();
    EXPECT_GT(wide, thin * 3 / 2);
    text.Style.Size = 100;
    EXPECT_LT(brightness(), wide / 4);
    text.Style.Top = text.Style.Bottom = {0, 1, 0, 1};
    EXPECT_EQ(brightness(), 0);
}

// On its way from outside to inside, an edge is a mixture for at most two pixels.
TEST_F(Words, AreSharpInEverySizeAndOnEveryPartOfAPixel)
{
    stage.DefaultFont = font;
    Text& text = stage.Root().AddChild("Text").Add<Text>();
    text.Content = "l";
    for (const float size : {20, 45, 90, 300})
        for (const float offset : {0.0f, 0.003f, 0.005f})
        {
            text.Style.Size = size;
            text.Owner().LocalPosition.x = offset;
            const auto picture = Draw();
            const auto row = picture->Pixels().subspan(200 * 400, 400);
            const auto isMixed = [](Pixel pixel) { return pixel.r > 10 && pixel.r < 245; };
            EXPECT_LE(std::ranges::count_if(row, isMixed), 4) << size << " at " << offset;
            EXPECT_GT(std::ranges::count(row, Pixel{255, 255, 255, 255}), size / 25)
                << size << " at " << offset;
        }
}

TEST_F(Words, NeedATypefaceThatIsOne)
{
    EXPECT_THROW(assets.Get<Font>("missing"), ContentError);
    EXPECT_THROW(Font("CMakeLists.txt", "CMakeLists.txt"), ContentError);
}

} // namespace Engine

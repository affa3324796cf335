/*
 * Lays out texts with real typefaces and checks where lines break, how texts shrink or end in
 * dots, and which letters are drawn. Most tests ask a Font for a TextLayout and look at its cells,
 * which stand for pieces of the text, and its letters, which are pictures. Lines and Around turn
 * such a layout into strings or into one box. Other tests put a Text on the stage and judge the
 * drawn pixels, for which Brightness gives one number. LentTypefaces takes the place of the
 * device's typefaces, so that the outcome does not depend on the machine.
 */
#include "engine/stage/Content.h"
#include "engine/stage/DataValue.h"
#include "engine/stage/DeviceTypefaces.h"
#include "engine/stage/Rect.h"
#include "engine/stage/ScreenTest.h"
#include "engine/stage/Text.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <set>
#include <thread>

namespace Engine
{

namespace
{

using testing::ElementsAre;

class Words : public ScreenTest
{
protected:
    Words()
    {
        AddPictures(assets, ContentFolder());
        font = assets.Get<Font>("round");
    }

    // As they are broken.
    std::vector<std::string> Lines(const std::string& text, const TextStyle& style, float width) const
    {
        std::vector<std::string> lines;
        // Infinity lets the first cell open a line, so lines.back() has something to return.
        float top = INFINITY;
        for (const TextCell& cell : font->Lay(text, style, {width, 500}).Cells)
        {
            // Cells follow the order of the text and y grows upwards, so a top lower than the one
            // before means a new line. This relies on the cells of a line having the same top.
            if (cell.Max.y < top)
                lines.emplace_back();
            top = cell.Max.y;
            // Byte and End count bytes, not characters, which suits substr with any script.
            lines.back() += text.substr(cell.Byte, cell.End - cell.Byte);
        }
        return lines;
    }

    // What of the screen is lit.
    long Brightness()
    {
        // Only red is summed. White text counts in full, and green text counts as nothing.
        long sum = 0;
        const auto picture = Draw();
        for (const Pixel pixel : picture->Pixels())
            sum += pixel.r;
        return sum;
    }

    Asset<Font> font;
};

Box Around(const TextLayout& layout)
{
    // The box starts inside out so that the first cell sets all its sides. Without cells it stays
    // that way, and then every check that it lies within some room holds.
    Box box{{INFINITY, INFINITY}, {-INFINITY, -INFINITY}};
    for (const TextCell& cell : layout.Cells)
    {
        box.Min = {std::min(box.Min.x, cell.Min.x), std::min(box.Min.y, cell.Min.y)};
        box.Max = {std::max(box.Max.x, cell.Max.x), std::max(box.Max.y, cell.Max.y)};
    }
    return box;
}

// Lends what a test puts into it.
class LentTypefaces : public IDeviceTypefaces
{
public:
    std::optional<File> Find(char32_t, bool) override
    {
        // Counts each question, whatever the character, so a test can tell what the font remembers
        // by itself.
        ++Searches;
        return Answer;
    }

    // Empty means that the device has no typeface to offer.
    std::optional<File> Answer;
    int Searches = 0;
};

} // namespace

TEST_F(Words, BreakBetweenWordsAndWithinOneOnlyWhenItIsTooLong)
{
    const TextStyle style{.Size = 40};
    // Widths are measured with the same font and style, so the tests need no numbers that belong
    // to one typeface.
    const auto width = [&](const char* text) { return font->Measure(text, style).x; };
    // The space at the end stays in the first line although the width was measured without it: it
    // takes no room there.
    EXPECT_THAT(Lines("one two three", style, width("one two")), ElementsAre("one two ", "three"));
    EXPECT_THAT(Lines("one\ntwo", style, 500), ElementsAre("one", "two"));
    // Sixteen letters where about seven fit make three lines.
    EXPECT_EQ(Lines("Abcdefghijklmnop", style, width("Abcdefg")).size(), 3u);
    EXPECT_EQ(font->Measure("one two three", style, width("one two")).y, 2 * font->Measure("one", style).y);
    // Not even one letter fits into a width of 1, yet each line takes one: "a", "b" and "c".
    EXPECT_EQ(font->Measure("a bc", style, 1).y, 3 * font->Measure("one", style).y);
    // Without spaces: between characters that are words, and as a dictionary has it.
    EXPECT_THAT(Lines("王小明王小明", style, width("王小明王")), ElementsAre("王小明", "王小明"));
    // The width has room for the first character of the last word as well, but the break goes back
    // to where that word begins.
    EXPECT_THAT(Lines("ฉันรักแมว", style, width("ฉันรักแ")), ElementsAre("ฉันรัก", "แมว"));
}

TEST_F(Words, LeaveNoneAloneInTheLastLine)
{
    const TextStyle style{.Size = 40};
    const auto width = [&](const char* text) { return font->Measure(text, style).x; };
    // "Make 25 colour" would fit, but "balls" would then stand alone, so "colour" goes down with
    // it.
    EXPECT_THAT(Lines("Make 25 colour balls", style, width("Make 25 colour")),
                ElementsAre("Make 25 ", "colour balls"));
    // Here the break is in the text itself and the second line just fits, so no word moves.
    EXPECT_THAT(Lines("You win.\nAn evening off.", style, width("An evening off.")),
                ElementsAre("You win.", "An evening off."));
}

TEST_F(Words, ShrinkIntoTheirBox)
{
    const TextStyle style{.Size = 100, .MinSize = 8, .FitsBox = true};
    const Vec2f room{300, 130};
    for (const char* text : {"Play", "A rather long button", "Donaudampfschifffahrtsgesellschaft"})
    {
        const Box box = Around(font->Lay(text, style, room));
        // The layout has its middle at 0, so a room of 300 by 130 reaches from -150 to 150 and
        // from -65 to 65. The 0.1 allows for rounding.
        EXPECT_GE(box.Min.x, -room.x / 2 - 0.1f) << text;
        EXPECT_LE(box.Max.x, room.x / 2 + 0.1f) << text;
        EXPECT_GE(box.Min.y, -room.y / 2 - 0.1f) << text;
        EXPECT_LE(box.Max.y, room.y / 2 + 0.1f) << text;
    }
    // What fits at its full size is not made smaller.
    EXPECT_EQ(font->Lay("Play", style, room).Size, 100);
}

// Whoever points at the dots means what they stand for.
TEST_F(Words, EndInDotsWhereEvenSmallOnesHaveNoRoom)
{
    const std::string word = "Donaudampfschifffahrtsgesellschaftskapitän";
    const Vec2f room{300, 130};
    for (const auto& [text, wraps] : {std::pair(word, false),
                                      {word + " " + word + " " + word + " " + word, true},
                                      {"محمد عبد الرحمن بن عبد العزيز آل سعود", false}})
    {
        // The size may fall from 60 to 36 only, which is still too large for these texts, so they
        // have to be cut.
        const TextStyle style{.Size = 60, .MinSize = 36, .FitsBox = true, .WrapsLines = wraps};
        const TextLayout layout = font->Lay(text, style, room);
        const Box box = Around(layout);
        EXPECT_GE(box.Min.x, -room.x / 2 - 0.1f) << text;
        EXPECT_LE(box.Max.x, room.x / 2 + 0.1f) << text;
        EXPECT_GE(box.Min.y, -room.y / 2 - 0.1f) << text;
        // Dots alone would also lie within the box, so at least ten cells have to remain.
        EXPECT_GT(layout.Cells.size(), 9u) << text;
        // The last cell reaches to the last byte of the text, so all that was cut belongs to the
        // dots.
        EXPECT_EQ(layout.Cells.back().End, text.size()) << text;
    }
}

// Cut words join, run and borrow their dots in other ways than whole ones.
TEST_F(Words, EndInDotsWithinTheirBoxInEveryScript)
{
    for (const std::string text :
         {"Maximilian von Hohenstein", "عبد الرحمن المصطفى الحسيني", "نننننننننننننننننننننننن",
          "מיכאל בן אברהם הכהן מירושלים", "Łukasz 3 محمد عبد الرحمن", "محمد Alexander 33 عبد العزيز",
          "عبدالعزيز 12345 الاسكندرية", "Владимир Александрович"})
        for (const bool wraps : {false, true})
            for (float width = 100; width < 200; ++width)
            {
                // Size and MinSize are the same, so shrinking cannot help and only the dots can
                // make a text fit. Eight texts, with and without wrapping, in a hundred widths
                // make 1600 layouts.
                const TextStyle style{.Size = 24, .MinSize = 24, .FitsBox = true, .WrapsLines = wraps};
                const Box box = Around(font->Lay(text, style, {width, 30}));
                EXPECT_GE(box.Min.x, -width / 2 - 0.1f) << text << " in " << width;
                EXPECT_LE(box.Max.x, width / 2 + 0.1f) << text << " in " << width;
                EXPECT_GE(box.Min.y, -15) << text << " in " << width;
                // Guards against cutting too much: less than two sizes may stay unused. In a width
                // of 100 at size 24, the text has to be wider than 52.
                EXPECT_GT(box.Max.x - box.Min.x, width - 2 * style.Size) << text << " in " << width;
            }
}

TEST_F(Words, MayBeNoneWhereThereIsNoRoom)
{
    const TextStyle style{.FitsBox = true};
    EXPECT_TRUE(font->Lay("", style, {-20, 50}).Letters.empty());
    EXPECT_TRUE(font->Lay("\n\n", style, {500, 50}).Letters.empty());
    // A text that holds something still shows one letter, even when the width is below zero.
    EXPECT_EQ(font->Lay("Play", style, {-20, 50}).Letters.size(), 1u) << "of the dots";
}

// One letter that is a sentence may be wider than the page on which others are drawn.
TEST_F(Words, HaveRoomForTheWidestLetter)
{
    const TextLayout layout = font->Lay("\uFDFD", {}, {});
    ASSERT_EQ(layout.Letters.size(), 1u);
    const LetterAtlas::Letter& letter = *layout.Letters[0].Picture;
    // Place is where the letter lies on its page, so its right edge must not pass the edge of the
    // page.
    EXPECT_LE(letter.Place.x + float(letter.Area.Width), letter.PageSize.x);
    // Laying out gives a letter its place, while drawing is a step of its own that has to cope
    // with this width too.
    font->DrawMissingLetters(1);
}

TEST_F(Words, AreShownLetterByLetterWhateverTheyHold)
{
    // Cells are what a reader counts as characters, Letters are the pictures drawn for them. A
    // space has a cell but no picture, an accent shares the cell of its letter, a joined emoji is
    // one of each, and every broken byte gets one of each. Tags and braces are plain text.
    struct
    {
        const char* Text;
        std::size_t Cells;
        std::size_t Letters;
    } const cases[] = {
        {"<b>{0}</b>", 10, 10}, {"Zo\u00EB", 3, 3},           {"Zoe\u0308", 3, 3},
        {"a b", 3, 2},          {"\xFF\xC3", 2, 2},           {"", 0, 0},
        {"\uE000", 1, 1},       {"👩‍👩‍👧", 1, 1}, {"a\u3164b", 3, 2},
    };
    for (const auto& [text, cells, letters] : cases)
    {
        const TextLayout layout = font->Lay(text, {}, {});
        EXPECT_EQ(layout.Cells.size(), cells) << text;
        EXPECT_EQ(layout.Letters.size(), letters) << text;
    }
}

TEST_F(Words, RunAndJoinAsTheirScriptDoes)
{
    const TextLayout mixed = font->Lay("ab محمد", {}, {});
    ASSERT_EQ(mixed.Cells.size(), 7u);
    // Cells are numbered by the order of the text, not by their place. 0 and 1 are "a" and "b" and
    // go to the right; 3 to 6 are the Arabic letters and go to the left, so 6 ends up next to the
    // space at 2.
    EXPECT_LT(mixed.Cells[0].Max.x, mixed.Cells[1].Max.x);
    EXPECT_GT(mixed.Cells[3].Min.x, mixed.Cells[4].Min.x);
    EXPECT_GE(mixed.Cells[6].Min.x, mixed.Cells[2].Max.x - 0.1f);

    // A letter looks different at the start, in the middle and at the end of a word.
    std::set<const LetterAtlas::Letter*> shapes;
    // Letters that look the same share one picture, so the number of different pointers is the
    // number of shapes.
    for (const PlacedLetter& letter : font->Lay("ههه", {}, {}).Letters)
        shapes.insert(letter.Picture);
    EXPECT_EQ(shapes.size(), 3u);

    // A name cannot turn what stands around it.
    EXPECT_LT(font->Lay("\u202Eab", {}, {}).Cells[0].Min.x, 0);
}

TEST_F(Words, CountWithoutTrembling)
{
    const auto width = [&](const char* digits, bool isEven)
    { return font->Measure(digits, {.EvenDigits = isEven}).x; };
    // Shows that 1 and 8 differ in width in this typeface. Otherwise the next check would hold
    // without EvenDigits as well.
    EXPECT_NE(width("1111", false), width("8888", false));
    EXPECT_EQ(width("1111", true), width("8888", true));
}

TEST_F(Words, BorrowLettersFromTheDevice)
{
    const std::filesystem::path round = ContentFolder() / "fonts/round.ttf";
    const auto device = std::make_shared<LentTypefaces>();
    const Font poor({round}, device);
    // No typeface here has this character, so its picture is the box that stands for whatever is
    // missing.
    const auto box = poor.Lay("\uE000", {}, {}).Letters.at(0).Picture;
    EXPECT_EQ(poor.Lay("Ж", {}, {}).Letters.at(0).Picture, box);
    EXPECT_EQ(poor.Lay("ЖЖ", {}, {}).Letters.at(0).Picture, box);
    EXPECT_EQ(device->Searches, 2); // each character once

    // The next check needs a character not seen before: Ж has been looked up already.
    device->Answer = {ContentFolder() / "fonts/more-letters.ttf"};
    EXPECT_NE(poor.Lay("Я", {}, {}).Letters.at(0).Picture, box);
    poor.Lay("Привет", {}, {});
    EXPECT_EQ(device->Searches, 3); // what it has lent serves the others

    // A lent file that is no typeface counts as none and leads to the box. It does not throw,
    // unlike such a file among the font's own.
    device->Answer = {"CMakeLists.txt"};
    EXPECT_EQ(poor.Lay("王", {}, {}).Letters.at(0).Picture, box);
}

TEST_F(Words, PileUpNoTowersOfAccents)
{
    const Font rich({ContentFolder() / "fonts/more-letters.ttf"}, std::make_shared<LentTypefaces>());
    const auto letters = [&](const std::string& accent, int count)
    {
        std::string text = "a";
        for (; count > 0; --count)
            text += accent;
        return rich.Lay(text, {}, {}).Letters.size();
    };
    // Up to a point more accents mean more pictures. This keeps the next check from passing just
    // because accents are never drawn.
    EXPECT_GT(letters("\u0301", 4), letters("\u0301", 2));
    EXPECT_EQ(letters("\u0301", 15), letters("\u0301", 4));
    // U+200D is an invisible joiner. Put between the accents, it must not make their count begin
    // again.
    EXPECT_EQ(letters("\u0301\u200D", 15), letters("\u0301", 4));
}

TEST_F(Words, LeaveOutAccentsThatNobodyHas)
{
    const Font poor({ContentFolder() / "fonts/round.ttf"}, std::make_shared<LentTypefaces>());
    const auto width = [&](const std::string& text) { return poor.Measure(text, {}).x; };
    const std::string accent = "\u1ABF";
    EXPECT_GT(width(accent), 0) << "by itself it is a box";
    // After a letter, a missing accent takes no room at all, where a box for each would push the
    // "b" away.
    EXPECT_EQ(width("a" + accent + accent + "b"), width("ab"));
    // The same holds after a character that is itself shown as a box.
    EXPECT_EQ(width("\uE000" + accent), width("\uE000"));
}

// Whether it has been looked up early or is asked for before that.
TEST(DeviceTypefaces, AlwaysFindTheSameForACharacter)
{
    const auto device = MakeDeviceTypefaces();
    std::map<char32_t, std::filesystem::path> first;
    for (int round = 0; round < 3; ++round)
    {
        for (const char32_t character : {U'א', U'م', U'क', U'ป', U'ะ', U'한', U'王', U'さ'})
        {
            const auto file = device->Find(character, false);
            ASSERT_TRUE(file) << int(character);
            // try_emplace stores the path in the first round only and afterwards returns the
            // stored one, so later rounds are compared with the first.
            EXPECT_EQ(first.try_emplace(character, file->Path).first->second, file->Path);
            // Glyph 0 stands for a missing character, so the file has to hold what it was offered
            // for.
            EXPECT_NE(Typeface(file->Path, file->Index).Find(character), 0u) << int(character);
        }
        // Gives a look-up that runs alongside some time, so the rounds meet it at different
        // stages.
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
}

TEST_F(Words, FollowTheirContentAndStyle)
{
    // The Text below is given no font of its own and takes this one.
    stage.DefaultFont = font;
    Text& text = stage.Root().AddChild("Text").Add<Text>();
    text.Style.Size = 300;
    EXPECT_EQ(Brightness(), 0);
    text.Content = "l";
    const long thin = Brightness();
    EXPECT_GT(thin, 0);
    text.Content = "M";
    const long wide = Brightness();
    EXPECT_GT(wide, thin * 3 / 2);
    text.Style.Outline = 20;
    text.Style.OutlineColor = White;
    EXPECT_GT(Brightness(), wide * 6 / 5);
    text.Style.Size = 100;
    text.Style.Outline = 0;
    // A third of the size covers about a ninth of the area, so a quarter is a generous limit.
    EXPECT_LT(Brightness(), wide / 4);
    // Top and bottom become green, which has no red to count. The letters are still there.
    text.Style.Top = text.Style.Bottom = {0, 1, 0, 1};
    EXPECT_EQ(Brightness(), 0);
}

// Letters that the game was not built with cost time: they come in over a few frames.
TEST_F(Words, ArriveInPartsWhenTheyAreNewToTheGame)
{
    stage.DefaultFont = font;
    Text& text = stage.Root().AddChild("Text").Add<Text>();
    text.Content = "ЖЯДФЩЮЭЛПИЦЧ";
    text.Style.Size = 40;
    long before = 0;
    for (int frame = 0; frame < 2; ++frame)
    {
        stage.Step(std::chrono::milliseconds(16));
        const long now = Brightness();
        // Nothing was lit before the first frame, so any light will do there. The second has to
        // add more than a quarter to it.
        EXPECT_GT(now, before * 5 / 4);
        before = now;
    }
    // The third frame changes nothing, so all twelve letters were there after two.
    stage.Step(std::chrono::milliseconds(16));
    EXPECT_EQ(Brightness(), before);
}

TEST_F(Words, StandOnAnArc)
{
    stage.DefaultFont = font;
    Text& text = stage.Root().AddChild("Text").Add<Text>();
    text.Content = "lll";
    text.Style.Arc = 60;
    RenderQueue queue;
    stage.Draw(queue);
    const auto vertices = queue.Vertices();
    ASSERT_EQ(vertices.size(), 12u);
    // Each letter has four vertices. Vertices 0 and 2 lie one above the other when it stands
    // upright, so their distance in x tells how far it leans, and to which side.
    const auto lean = [&](std::size_t letter)
    { return vertices[letter * 4 + 2].Position.x - vertices[letter * 4].Position.x; };
    EXPECT_LT(lean(0), -0.01f);
    EXPECT_NEAR(lean(1), 0, 0.005f);
    EXPECT_GT(lean(2), 0.01f);
    // On the arc the first letter stands lower than the middle one.
    EXPECT_LT(vertices[0].Position.y, vertices[4].Position.y);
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
            // The row in the middle of a picture 400 pixels wide, where it crosses the stem of the
            // "l".
            const auto row = picture->Pixels().subspan(200 * 400, 400);
            const auto isMixed = [](Pixel pixel) { return pixel.r > 10 && pixel.r < 245; };
            // The stem has two edges with at most two mixed pixels each.
            EXPECT_LE(std::ranges::count_if(row, isMixed), 4) << size << " at " << offset;
            // Without some full white, a stem that is blurred or not there would pass. Size 300
            // needs more than 12 such pixels, size 20 at least one.
            EXPECT_GT(std::ranges::count(row, Pixel{255, 255, 255, 255}), size / 25)
                << size << " at " << offset;
        }
}

TEST_F(Words, NeedATypefaceThatIsOne)
{
    // No other font steps in for one that cannot be read: the error reaches the caller.
    EXPECT_THROW(assets.Get<Font>("missing"), ContentError);
    EXPECT_THROW(Font({"CMakeLists.txt"}, nullptr), ContentError);
}

} // namespace Engine

/*
 * Writes described records as JSON and reads them back, then tries changed, wrong, oversized and
 * damaged texts. BOOST_DESCRIBE lists the members, and that list gives both the names and their
 * order in the text. Sample fills a record with extreme values and serves the tests of the exact
 * text, of the round trip and of random damage. RecordsEqual compares the results by content, and
 * ReadingError turns a JsonError into its text so that the field it names can be checked.
 */
#include "engine/base/Json.h"
#include "engine/base/OrderedMap.h"

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <limits>
#include <random>
#include <set>

namespace
{

using Engine::FromJson;
using Engine::JsonError;
using Engine::JsonValue;
using Engine::OrderedMap;
using Engine::ToJson;

enum class Reward : std::int32_t
{
    Life = 1,
    Coin = 4
};
BOOST_DESCRIBE_ENUM(Reward, Life, Coin)

enum class Tint : std::uint8_t
{
    // Stored in 8 bits without a sign, so 300 and -1 are refused by size before their meaning
    // matters.
    Red,
    Blue
};
BOOST_DESCRIBE_ENUM(Tint, Red, Blue)

struct Purse
{
    OrderedMap<Reward, std::int64_t> items;
    OrderedMap<Reward, std::int64_t> temporalItems;
};
BOOST_DESCRIBE_STRUCT(Purse, (), (items, temporalItems))

struct Cell
{
    // Neither default is 0, so a field that was left alone can be told from one that was read as
    // 0.
    Tint color = Tint::Blue;
    std::int8_t X = 3;
};
BOOST_DESCRIBE_STRUCT(Cell, (), (color, X))

struct BoardConfig
{
    std::vector<Cell> cells;
    std::array<int, 2> size{};
};
BOOST_DESCRIBE_STRUCT(BoardConfig, (), (cells, size))

struct Message
{
    std::int64_t position = 0;
};
BOOST_DESCRIBE_STRUCT(Message, (), (position))

struct Everything : Message
{
    // The members of the base come first in the text, so "position" stands before "won".
    bool won = false;
    std::uint64_t id = 0;
    float amount = 0;
    double exact = 0;
    std::string name;
    std::optional<std::string> country;
    std::unique_ptr<Cell> cell;
    std::shared_ptr<Everything> next;
    std::vector<bool> switches;
    std::set<int> seen;
    OrderedMap<std::string, std::vector<Tint>> tints;
    OrderedMap<std::int64_t, BoardConfig> boards;
    Engine::DateTime time;
    JsonValue extra;
};
BOOST_DESCRIBE_STRUCT(Everything, (Message),
                      (won, id, amount, exact, name, country, cell, next, switches, seen, tints, boards, time,
                       extra))

Everything Sample()
{
    Everything sample;
    sample.position = std::numeric_limits<std::int64_t>::min();
    sample.won = true;
    sample.id = std::numeric_limits<std::uint64_t>::max();
    // Has to be written as 0.1, the shortest text that reads back as the same float; widened to
    // double it would be 0.10000000149011612.
    sample.amount = 0.1f;
    sample.exact = 0.1;
    sample.name = "Zo\u00eb \"Z\" \\ \n\x01 \U0001F431";
    sample.cell = std::make_unique<Cell>(Cell{Tint::Red, -128});
    sample.next = std::make_shared<Everything>();
    sample.switches = {true, false};
    // A set sorts itself and is written as [1,3], while the OrderedMap below keeps "b" before "a"
    // as they were put in.
    sample.seen = {3, 1};
    sample.tints = {{"b", {Tint::Blue}}, {"a", {}}};
    sample.boards = {{-7, {{{}}, {9, 9}}}};
    sample.time = Engine::DateTime::FromUnixMilliseconds(1'709'209'800'500);
    sample.extra = JsonValue::From(Cell());
    return sample;
}

// An exception of another type is not caught and fails the test.
std::string ReadingError(auto&& action)
{
    try
    {
        action();
        return "no error";
    }
    catch (const JsonError& error)
    {
        return error.what();
    }
}

TEST(Json, WritesMembersInOrderOnOneLine)
{
    EXPECT_EQ(
        ToJson(Sample()),
        R"({"position":-9223372036854775808,"won":true,"id":18446744073709551615,"amount":0.1,"exact":0.1,)"
        R"("name":"Zoë \"Z\" \\ \n\u0001 🐱","country":null,"cell":{"color":0,"X":-128},)"
        R"("next":{"position":0,"won":false,"id":0,"amount":0,"exact":0,"name":"","country":null,"cell":null,)"
        R"("next":null,"switches":[],"seen":[],"tints":{},"boards":{},"time":"0001-01-01T00:00:00","extra":null},)"
        R"("switches":[true,false],"seen":[1,3],"tints":{"b":[1],"a":[]},)"
        R"("boards":{"-7":{"cells":[{"color":1,"X":3}],"size":[9,9]}},"time":"2024-02-29T12:30:00.5Z",)"
        R"("extra":{"color":1,"X":3}})");
}

TEST(Json, ReadsBackWhatItWrote)
{
    const Everything sample = Sample();
    const auto copy = FromJson<Everything>(ToJson(sample));
    // The copy has objects of its own behind its pointers, so this has to compare what they point
    // to and not the addresses.
    EXPECT_TRUE(Engine::RecordsEqual(copy, sample)) << ToJson(copy);
    // Moments can be equal across kinds, so the kind is checked by itself.
    EXPECT_EQ(copy.time.Kind(), Engine::DateTimeKind::Utc);
}

TEST(Json, KeysOfEnumerationsAreNumbersInTheirOrder)
{
    const Purse wallet{{{Reward::Coin, 250}, {Reward::Life, 5}}, {}};
    EXPECT_EQ(ToJson(wallet), R"({"items":{"4":250,"1":5},"temporalItems":{}})");
    EXPECT_TRUE(Engine::RecordsEqual(FromJson<Purse>(ToJson(wallet)), wallet));
    // Names of the enumeration are accepted as keys too, although numbers are written.
    EXPECT_TRUE(Engine::RecordsEqual(FromJson<Purse>(R"({"items":{"Coin":250,"Life":5}})"), wallet));
}

struct NamedSettings : OrderedMap<Reward, JsonValue>
{
    // Makes ToJson write "Coin" where a plain OrderedMap writes "4".
    static constexpr bool KeysByName = true;
};

TEST(Json, AMapCanWriteTheNamesOfItsKeys)
{
    NamedSettings settings;
    settings[Reward::Coin] = JsonValue::From(Cell());
    // Adds an entry with a null value. 77 has no name, so its number becomes the key, and reading
    // keeps the null here because a JsonValue can hold it.
    settings[Reward(77)];
    EXPECT_EQ(ToJson(settings), R"({"Coin":{"color":1,"X":3},"77":null})");
    EXPECT_EQ(FromJson<NamedSettings>(R"({"Coin":{"color":1,"X":3},"77":null})"), settings);
}

TEST(Json, ForgivesWhatChangedBetweenVersions)
{
    // The unknown "gone" is skipped with everything inside it, "COLOR" finds color in spite of its
    // case, and the missing X keeps its default.
    const auto cell = FromJson<Cell>(R"({"gone":[{"x":1}],"COLOR":0})");
    EXPECT_EQ(cell.color, Tint::Red);
    EXPECT_EQ(cell.X, 3);

    Engine::JsonOptions exact;
    exact.ExactNames = true;
    // With exact names neither field is found, so both keep their defaults.
    EXPECT_EQ(FromJson<Cell>(R"({"COLOR":0,"x":1})", exact).color, Tint::Blue);
}

struct Twins
{
    int id = 0;
    int ID = 0;
};
BOOST_DESCRIBE_STRUCT(Twins, (), (id, ID))

TEST(Json, PrefersTheExactName)
{
    // ID comes first in the text: a search that ignored case from the start would put its 1 into
    // id.
    const auto twins = FromJson<Twins>(R"({"ID":1,"id":2})");
    EXPECT_EQ(twins.ID, 1);
    EXPECT_EQ(twins.id, 2);
}

TEST(Json, NullEmptiesWhatCanBeEmpty)
{
    EXPECT_EQ(FromJson<std::optional<Cell>>("").has_value(), false);
    EXPECT_TRUE(FromJson<Purse>(R"({"items":null})").items.empty());
    EXPECT_EQ(FromJson<Everything>(R"({"name":null,"cell":null})").name, "");
}

TEST(Json, MapsLeaveOutWhatIsNull)
{
    EXPECT_EQ((FromJson<OrderedMap<std::string, Cell>>(R"({"a":null,"b":{}})").size()), 1u);
    // The null entry is dropped rather than read as 0, while a real 0 stays.
    EXPECT_EQ((FromJson<OrderedMap<std::string, int>>(R"({"a":null,"b":0})").size()), 1u);
}

TEST(Json, ErrorsNameTheField)
{
    // Pairs of a text and the error it must give. The path counts list elements from 0, so the
    // fourth cell is cells[3]. X has a sign and ends at 127, so 128 is too large. An error at the
    // top has no path, and "byte 9" is the x, also counted from 0.
    struct
    {
        const char* Json;
        const char* Error;
    } const cases[] = {
        {R"({"a":{"cells":[{},{},{},{"color":300}]}})", "a.cells[3].color: 300 does not fit 8 bits"},
        {R"({"a":{"cells":[{"color":-1}]}})", "a.cells[0].color: -1 does not fit 8 bits"},
        {R"({"a":{"cells":[{"X":128}]}})", "a.cells[0].X: 128 does not fit 8 bits"},
        {R"({"a":{"cells":[{"X":1.5}]}})", "a.cells[0].X: 1.5 is no whole number"},
        {R"({"a":{"cells":[{"color":"Pink"}]}})", "a.cells[0].color: Pink is no whole number"},
        {R"({"a":{"cells":[{"X":"1"}]}})", "a.cells[0].X: a text in place of a number"},
        {R"({"a":{"cells":[null]}})", "a.cells[0]: null in place of an object"},
        {R"({"a":{"cells":{}}})", "a.cells: an object in place of a list"},
        {R"({"a":{"size":[1]}})", "a.size: 1 elements in place of 2"},
        {R"({"a":{"size":[1,2,3]}})", "a.size: more than 2 elements"},
        {R"([])", "a list in place of an object"},
        {R"({"a":{}} x)", "Not a JSON text at byte 9: extra data"},
    };
    for (const auto& [json, error] : cases)
        EXPECT_EQ(ReadingError([&] { FromJson<OrderedMap<std::string, BoardConfig>>(json); }), error);

    EXPECT_EQ(ReadingError([] { FromJson<Purse>(R"({"items":{"Gem":1}})"); }),
              "items.Gem: Gem is no whole number");
    EXPECT_EQ(ReadingError([] { FromJson<Everything>(R"({"time":"yesterday"})"); }),
              "time: no date and time");
    EXPECT_EQ(ReadingError([] { FromJson<std::int64_t>("9223372036854775808"); }),
              "9223372036854775808 does not fit 64 bits");
    // The largest float is about 3.4e38. Too large is an error, whereas the too small 1e-60
    // further down simply becomes 0.
    EXPECT_EQ(ReadingError([] { FromJson<float>("1e39"); }), "1e39 does not fit 32 bits");
}

TEST(Json, NumbersAreExact)
{
    // This is 2^53 + 1, which a detour through double would turn into 9007199254740992.
    EXPECT_EQ(FromJson<std::int64_t>("9007199254740993"), 9007199254740993);
    EXPECT_EQ(FromJson<int>("5.0"), 5);
    EXPECT_EQ(FromJson<int>("1e3"), 1000);
    EXPECT_EQ(FromJson<float>("1e-60"), 0.0f);

    // Every bit pattern, so also the smallest, the largest, infinities and what is no number at all.
    std::mt19937_64 random(25);
    for (int round = 0; round < 100'000; ++round)
    {
        const std::uint64_t bits = random();
        const auto exact = std::bit_cast<double>(bits);
        const auto single = std::bit_cast<float>(static_cast<std::uint32_t>(bits));
        // RecordsEqual has to treat NaN as equal to NaN, which == does not.
        ASSERT_TRUE(Engine::RecordsEqual(FromJson<double>(ToJson(exact)), exact)) << exact;
        ASSERT_TRUE(Engine::RecordsEqual(FromJson<float>(ToJson(single)), single)) << single;
    }
    for (const float special : {INFINITY, -INFINITY, NAN, -0.0f})
        EXPECT_TRUE(Engine::RecordsEqual(FromJson<float>(ToJson(special)), special));
}

TEST(Json, TextWithBrokenBytesStaysReadable)
{
    // Each broken byte becomes one U+FFFD: two around the intact "(" on its left, then three for
    // the encoded surrogate and two for the character cut off at the end.
    EXPECT_EQ(FromJson<std::string>(ToJson(std::string("a\xFF\xC3(\xED\xA0\x80\xE2\x82"))),
              "a\uFFFD\uFFFD(\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD");
    std::string everyByte;
    // Stops at 127, since a higher byte on its own is no valid UTF-8. The zero byte and the
    // control characters are included.
    for (int byte = 0; byte < 128; ++byte)
        everyByte += static_cast<char>(byte);
    EXPECT_EQ(FromJson<std::string>(ToJson(everyByte)), everyByte);
}

TEST(Json, AValueIsKeptUntilItIsAskedFor)
{
    const auto settings = FromJson<OrderedMap<std::string, JsonValue>>(
        R"({"cell" : {"color": 0, "note": ["\u0041", 1.50, 12345678901234567890, true, null]}, "bad": 5})");
    EXPECT_EQ(ToJson(settings),
              R"({"cell":{"color":0,"note":["A",1.50,12345678901234567890,true,null]},"bad":5})");
    EXPECT_EQ(settings.at("cell").As<Cell>().color, Tint::Red);
    // The 5 was accepted while reading the map; the error comes when a Cell is asked for.
    EXPECT_EQ(ReadingError([&] { settings.at("bad").As<Cell>(); }), "a number in place of an object");
}

TEST(Json, RefusesTextsBeyondItsLimits)
{
    using Nested = std::vector<JsonValue>;
    // A reader that called itself for each bracket without a limit could run out of stack here.
    // The limit is 64 levels, as the next two lines show.
    EXPECT_THROW(FromJson<Nested>(std::string(1'000'000, '[')), JsonError);
    EXPECT_EQ(FromJson<Nested>(std::string(64, '[') + std::string(64, ']')).size(), 1u);
    EXPECT_THROW(FromJson<Nested>(std::string(65, '[') + std::string(65, ']')), JsonError);

    Engine::JsonOptions small;
    small.MaxSize = 4;
    EXPECT_EQ(FromJson<int>("1234", small), 1234);
    EXPECT_EQ(ReadingError([&] { FromJson<int>("12345", small); }), "The text is too long: 5 bytes");
}

TEST(Json, SurvivesDamagedTexts)
{
    const std::string json = ToJson(Sample());
    // The outermost brace closes with the last character, so no shorter beginning of the text is
    // complete.
    for (std::size_t length = 1; length < json.size(); ++length)
        EXPECT_THROW(FromJson<Everything>(json.substr(0, length)), JsonError) << length;

    std::mt19937 random(25);
    int read = 0;
    for (int round = 0; round < 20'000; ++round)
    {
        std::string damaged = json;
        // Makes one to four changes. About half take a byte from the text itself, which keeps more
        // of the results close to JSON; the others are random bytes.
        for (unsigned change = random() % 4 + 1; change > 0; --change)
            damaged[random() % damaged.size()] =
                random() % 2 ? json[random() % json.size()] : static_cast<char>(random());
        try
        {
            // What can be read can be written and read again.
            const auto record = FromJson<Everything>(damaged);
            ASSERT_TRUE(Engine::RecordsEqual(FromJson<Everything>(ToJson(record)), record)) << damaged;
            ++read;
        }
        catch (const JsonError&)
        {
        }
    }
    // Makes sure the loop proved something: if nearly all texts were refused, the round trip above
    // would hardly have been tried.
    EXPECT_GT(read, 100);
}

} // namespace

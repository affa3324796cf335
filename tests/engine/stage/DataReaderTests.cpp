/*
 * Feeds short JSON texts to a DataReader and checks the structs, the mistakes and the log lines
 * that come of them. The tests go through ReadCupboard, which parses the text, fills a fresh
 * Cupboard and then looks for unread fields. The expected messages carry line numbers counted from
 * 1, so the line breaks inside the literals are part of the tests.
 */
#include "engine/base/Log.h"
#include "engine/base/OrderedMap.h"
#include "engine/stage/DataReader.h"

#include <gmock/gmock.h>

#include <array>
#include <string>
#include <vector>

namespace Engine
{

namespace
{

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

enum class Shelf
{
    Upper,
    Lower
};
BOOST_DESCRIBE_ENUM(Shelf, Upper, Lower)

struct Spot
{
    Shelf Side = Shelf::Upper;
    int Number = 0;

    bool operator==(const Spot&) const = default;
};
BOOST_DESCRIBE_STRUCT(Spot, (), (Side, Number))

struct Cupboard
{
    OrderedMap<Shelf, std::string> ByShelf;
    OrderedMap<Spot, std::string> BySpot;
    std::array<int, 2> Doors{1, 1}; // their widths
};
BOOST_DESCRIBE_STRUCT(Cupboard, (), (ByShelf, BySpot, Doors))

Cupboard ReadCupboard(const std::string& text, std::string* mistakes = nullptr)
{
    Assets assets;
    const DataReader reader("cupboard.json", assets);
    Cupboard cupboard;
    const DataValue file = ParseData(text, "cupboard.json");
    reader.ReadFields(file, cupboard);
    reader.ComplainAboutUnread(file);
    // A caller that passes no string claims that the text has no mistakes, and the check is made
    // here.
    if (mistakes)
        *mistakes = reader.Mistakes();
    else
        EXPECT_EQ(reader.Mistakes(), "");
    return cupboard;
}

} // namespace

TEST(DataReader, KeepsTheFirstEntryOfAKeyAndTellsWhereTheOthersStand)
{
    std::vector<std::string> log;
    const LogSink sink([&](LogLevel, std::string_view text) { log.emplace_back(text); });

    const Cupboard cupboard = ReadCupboard(R"({
        "ByShelf": { "Lower": "jam", "Upper": "tea",
                     "Lower": "old jam" },
        "BySpot": [{ "Key": { "Side": "Lower", "Number": 2 }, "Value": "salt" },
                   { "Key": { "Side": "Lower" }, "Value": "rice" }] })");

    EXPECT_THAT(cupboard.ByShelf, ElementsAre(Pair(Shelf::Lower, "jam"), Pair(Shelf::Upper, "tea")));
    // The second key leaves out Number, which stays 0, so the two keys differ and both entries are
    // kept.
    EXPECT_THAT(cupboard.BySpot,
                ElementsAre(Pair(Spot{Shelf::Lower, 2}, "salt"), Pair(Spot{Shelf::Lower, 0}, "rice")));
    EXPECT_THAT(log, ElementsAre("cupboard.json:3: Warning keys has duplicates Lower"));
}

TEST(DataReader, NamesTheLineOfAnEntryWithoutAValue)
{
    std::string mistakes;
    ReadCupboard("{ \"BySpot\": [\n{ \"Key\": {} }] }", &mistakes);
    EXPECT_THAT(mistakes, HasSubstr("cupboard.json:2: needs a Key and a Value"));
}

TEST(DataReader, FillsAListOfFixedLengthOnlyAsAWhole)
{
    std::string mistakes;
    EXPECT_THAT(ReadCupboard(R"({ "Doors": [3, 4] })").Doors, ElementsAre(3, 4));
    // One entry for two places leaves the defaults 1 and 1 rather than a mixture of 3 and 1.
    EXPECT_THAT(ReadCupboard(R"({ "Doors": [3] })", &mistakes).Doors, ElementsAre(1, 1));
    EXPECT_THAT(mistakes, HasSubstr("cupboard.json:1: needs 2 entries"));
}

} // namespace Engine

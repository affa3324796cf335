#include "core/SerializedDictionary.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <string_view>
#include <vector>

namespace
{

using testing::ElementsAre;
using testing::Pair;

enum class Piece
{
    Bomb,
    Rocket
};
BOOST_DESCRIBE_ENUM(Piece, Bomb, Rocket)

struct PieceLooks
{
    Vorsk::Core::SerializedDictionary<Piece, std::string> sprites;
};
BOOST_DESCRIBE_STRUCT(PieceLooks, (), (sprites))

TEST(SerializedDictionary, KeepsTheFirstEntryOfAKeyAndReportsTheOthers)
{
    std::vector<std::string> log;
    const Engine::LogSink sink([&](Engine::LogLevel, std::string_view text) { log.emplace_back(text); });

    const auto looks = Engine::FromJson<PieceLooks>(R"({"sprites": [
        {"key": "Rocket", "value": "rocket.svg"},
        {"key": "Bomb", "value": "bomb.svg"},
        {"key": "Rocket", "value": "old rocket.svg"}]})");

    EXPECT_THAT(looks.sprites, ElementsAre(Pair(Piece::Rocket, "rocket.svg"), Pair(Piece::Bomb, "bomb.svg")));
    EXPECT_THAT(log, ElementsAre("Warning keys has duplicates Rocket"));
    EXPECT_THAT(looks.sprites.keyData(), ElementsAre(Piece::Rocket, Piece::Bomb, Piece::Rocket));

    // The list is written as it was read.
    const std::string json = Engine::ToJson(looks);
    EXPECT_EQ(Engine::ToJson(Engine::FromJson<PieceLooks>(json)), json);
    EXPECT_THAT(json, testing::HasSubstr("old rocket.svg"));
}

} // namespace

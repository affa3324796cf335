/*
 * Plays stored games again and checks that they end as before, down to the next random number.
 * CheckGame reads a game from its JSON file, Replay feeds its inputs to a fresh level one at a
 * time, and Settle takes a checksum after each; then the two records are compared. When recording
 * is asked for, Record first lets Play choose moves under one seed after another and writes the
 * first fitting game, which then goes through the same check.
 */
#include "core/Crc32.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "switcher/TestLevel.h"
#include "switcher/board/PossibleMoves.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <string>
#include <vector>

using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::TestLevel;

namespace
{

// A whole game: what was played, and how it must end whenever it is played again. After a change to a level
// or to the rules, SWITCHER_RECORD_GAMES=1 writes the games anew; look at what changed before you keep them.
struct RecordedGame
{
    int Level = 1;
    int Seed = 1;
    // At 0 the level keeps its own moves and goals.
    int Moves = 0; // more than the level has, and no goal that could be reached
    bool IsWon = false;
    std::vector<UserInputData> Inputs = {}; // each once the board has settled
    std::string Board = {};
    // Checksums of everything that the simulation has told: when the level has opened, and after each input.
    std::vector<std::uint32_t> Events = {};
    // Drawn when the game is over. It differs if the replay has taken more or fewer random
    // numbers, even where the board looks the same.
    std::uint32_t NextRandom = 0;
};
BOOST_DESCRIBE_STRUCT(RecordedGame, (), (Level, Seed, Moves, IsWon, Inputs, Board, Events, NextRandom))

const std::string folder = "tests/switcher/simulation/games/";

TestLevel Start(const RecordedGame& game)
{
    LevelData data = ReadLevel(
        Engine::ReadFile("tests/switcher/simulation/levels/" + std::to_string(game.Level) + ".json").value());
    data.Config->Seed = game.Seed;
    if (game.Moves > 0)
    {
        data.Config->Moves = game.Moves;
        data.Config->Goals = {{GridItemType::Piece, GridColor::Red, 100'000}};
    }
    return TestLevel(std::move(data), {}, {.IsFullyHeadless = true});
}

// The checksum covers the notes from the start of the game, not just the new ones. Once a replay
// strays, later checksums differ too, so the first wrong one tells where it went astray.
void Settle(TestLevel& game, RecordedGame& record)
{
    game.Settle();
    std::string events;
    for (const auto& [tick, what] : game.Notes)
        events += std::to_string(tick) + ' ' + what + '\n';
    record.Events.push_back(Vorsk::Core::Crc32::ComputeChecksum(events));
}

void Finish(TestLevel& game, RecordedGame& record)
{
    record.IsWon = game.CountOf("won") > 0;
    record.Board = game.Picture();
    record.NextRandom = game.Level.Random.NextUInt32();
}

// Only the level, seed, moves and inputs of the old record are used; the rest is written anew.
// Three inputs give four checksums, the first for the opening.
RecordedGame Replay(RecordedGame record)
{
    record.Events.clear();
    TestLevel game = Start(record);
    Settle(game, record);
    for (const UserInputData& input : record.Inputs)
    {
        game.Level.Input.UserInputs = {input};
        Settle(game, record);
    }
    Finish(game, record);
    return record;
}

// Takes power-ups where it can, or keeps away from whatever would help.
int Rate(const MatchFound& move, const IGoalsHandler& goals, bool playsWell)
{
    // A booster move that involves two cells gets 1 + 9 * 2 = 19.
    if (playsWell)
        return move.mType == MatchingType::Booster ? 1 + 9 * static_cast<int>(move.coordinatesInvolved.size())
                                                   : 2 * GetIndexOfPowerUp(move.itemTypeCreated) + 1;
    const std::vector<Goal> wanted = goals.GetCurrentGoalItems();
    const bool helps = move.itemTypeCreated != GridItemType::Piece ||
                       std::ranges::find(wanted, move.colorOfMatch, &Goal::Color) != wanted.end();
    // Helpful moves fall behind the others: one at Y 7 gets 7 - 100 = -93, less than a useless one
    // at Y 0.
    return move.second.Y - (helps ? 100 : 0);
}

RecordedGame Play(RecordedGame record, bool playsWell)
{
    TestLevel game = Start(record);
    Settle(game, record);
    const auto rate = [&](const MatchFound& move) { return Rate(move, game.Level.Goals, playsWell); };
    while (game.CountOf("won") + game.CountOf("lost") == 0 && record.Inputs.size() < 100)
    {
        const std::vector<MatchFound> moves = FindPossibleSwaps(game.Level.Grid);
        if (moves.empty())
            break;
        // Of equal moves the first one found wins, so the choice does not hang on chance.
        const MatchFound& move = *std::ranges::max_element(moves, {}, rate);
        record.Inputs.push_back({UserInputType::Swipe, move.first, move.second});
        game.Level.Input.UserInputs = {record.Inputs.back()};
        Settle(game, record);
    }
    Finish(game, record);
    return record;
}

// The first game that ends as it should.
void Record(const std::string& file, RecordedGame game, bool isWon)
{
    // A loss is sought by playing badly on purpose. A game that stops at 100 inputs or has no
    // moves left is not won and passes for a loss.
    for (game.Seed = 1; game.Seed < 2000; ++game.Seed)
    {
        const RecordedGame played = Play(game, isWon);
        if (played.IsWon == isWon)
            return Engine::WriteFileSafely(file, Engine::ToJson(played) + "\n");
    }
    ADD_FAILURE() << "No such game of level " << game.Level;
}

void CheckGame(const std::string& file, const RecordedGame& game, bool isWon)
{
    if (std::getenv("SWITCHER_RECORD_GAMES"))
        Record(file, game, isWon);
    const auto expected = Engine::FromJson<RecordedGame>(Engine::ReadFile(file).value());
    const RecordedGame actual = Replay(expected);
    EXPECT_EQ(expected.IsWon, isWon) << file;
    EXPECT_EQ(actual.IsWon, expected.IsWon) << file;
    EXPECT_EQ(actual.Board, expected.Board) << file;
    // Entry 0 is the opening, so the position of the first difference is also the number of the
    // move after which it showed.
    const auto firstWrong = std::ranges::mismatch(expected.Events, actual.Events).in1;
    EXPECT_TRUE(firstWrong == expected.Events.end())
        << file << " goes another way from move " << firstWrong - expected.Events.begin() << " on";
    EXPECT_EQ(actual.NextRandom, expected.NextRandom) << file;
}

} // namespace

TEST(RecordedGames, EndAsTheyDid)
{
    for (int level = 1; level <= 10; ++level)
        for (const bool isWon : {true, false})
            CheckGame(folder + std::to_string(level) + (isWon ? "-won.json" : "-lost.json"), {.Level = level},
                      isWon);
}

TEST(RecordedGames, StayTheSameOverFiftyMoves)
{
    CheckGame(folder + "fifty-moves.json", {.Level = 5, .Moves = 50}, false);
}

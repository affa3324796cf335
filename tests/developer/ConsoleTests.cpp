/*
 * Checks the console without its view: how a typed line becomes a call with typed arguments, how
 * names and values are completed and how the history is walked. The fixture registers one command
 * without arguments and one that takes an int, a double, a bool, a string and an enum. Wrong
 * arguments throw, whereas an unknown command is just logged.
 */
#include "developer/console/GameConsole.h"
#include "engine/base/Log.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <sstream>
#include <string>
#include <vector>

namespace Vorsk::Console
{

enum class Fruit
{
    Apple,
    Apricot,
    Pear
};
// Gives the console the names it needs to read and complete a value.
BOOST_DESCRIBE_ENUM(Fruit, Apple, Apricot, Pear)

// A console with a command that takes everything that one can take.
class ConsoleTest : public testing::Test
{
protected:
    // Puts all arguments into one string, so a single comparison covers them: true shows as 1, and
    // Pear as its number 2.
    std::string Eat(int count, double weight, bool isRipe, const std::string& where, Fruit fruit)
    {
        std::ostringstream told;
        told << count << ' ' << weight << ' ' << isRipe << ' ' << where << ' ' << static_cast<int>(fruit);
        return told.str();
    }

    GameConsole Console;
    std::vector<std::string> Log;
    Engine::LogSink Sink{[this](Engine::LogLevel, std::string_view text) { Log.emplace_back(text); }};
    // A command lasts as long as its registration, so these are kept for the whole test. They come
    // after Console and are thus released before it.
    const std::vector<GameConsole::Registration> Commands{
        Console.RegisterCommand("Clear", {"Clear console"}, [] {}),
        Console.RegisterCommand("Eat", {"Eat fruit"},
                                [this](int count, double weight, bool isRipe, const std::string& where,
                                       Fruit fruit) { return Eat(count, weight, isRipe, where, fruit); })};
};

TEST_F(ConsoleTest, MakesWordsWhatTheCommandTakes)
{
    // Case matters neither in the command nor in the values, and quotes hold several words
    // together as one argument.
    EXPECT_EQ(Console.ExecuteCommand("eat -3 0.5 True \"under the tree\" pear"), "-3 0.5 1 under the tree 2");
    // A command that returns nothing and one that doesn't exist give the same result; the log
    // tells them apart.
    EXPECT_EQ(Console.ExecuteCommand("Clear"), std::nullopt);
    EXPECT_EQ(Console.ExecuteCommand("Sleep now"), std::nullopt);
    EXPECT_THAT(Log, testing::ElementsAre("Command not found: Sleep"));
    Console.ExecuteButton("Sleep");
    EXPECT_EQ(Log.back(), "Button not found: Sleep");
}

TEST_F(ConsoleTest, RefusesWordsThatDontFit)
{
    // One thing is wrong in each line: a word too many, one too few, no number, a number with two
    // points, no bool, no such fruit and a number too big for an int.
    for (const char* line :
         {"Clear all", "Eat 1 1 true here", "Eat x 1 true here Pear", "Eat 1 1.2.3 true here Pear",
          "Eat 1 1 yes here Pear", "Eat 1 1 true here Plum", "Eat 99999999999 1 true here Pear"})
        EXPECT_THROW(Console.ExecuteCommand(line), Engine::ArgumentError) << line;
}

TEST_F(ConsoleTest, HasEachNameOnceAndForgetsWhatIsGone)
{
    // Differs from "Eat" by case alone, so the name counts as taken.
    EXPECT_THROW((void)Console.RegisterCommand("EAT", {}, [] {}), Engine::ArgumentError);
    GameConsole::Registration sleep = Console.RegisterCommand("Sleep", {}, [] { return std::string("zzz"); });
    EXPECT_EQ(Console.ExecuteCommand("sleep"), "zzz");
    // Letting go of the registration removes the command, leaving the two of the fixture.
    sleep = nullptr;
    EXPECT_EQ(Console.GetCommand("Sleep"), nullptr);
    EXPECT_EQ(Console.GetCommands().size(), 2u);
}

TEST_F(ConsoleTest, CompletesNamesAndValues)
{
    const auto more = Console.RegisterCommand("Close", {}, [] {});
    // Asking again with the same beginning goes on to the next match, and after the last one back
    // to the first.
    EXPECT_EQ(Console.GetNextAutoComplete("cl"), "Clear");
    EXPECT_EQ(Console.GetNextAutoComplete("cl"), "Close");
    EXPECT_EQ(Console.GetNextAutoComplete("cl"), "Clear");
    EXPECT_EQ(Console.GetNextAutoComplete("x"), "x");
    EXPECT_EQ(Console.GetNextAutoComplete("Eat 1"), "Eat 1"); // no value has a name
    // The two spaces hold an empty word between them, which makes "pe" the sixth argument of five.
    EXPECT_EQ(Console.GetNextAutoComplete("Eat 1 1 true  here pe"),
              "Eat 1 1 true  here pe"); // one word too many
    EXPECT_EQ(Console.GetNextAutoComplete("Eat 1 1 true here pe"), "Eat 1 1 true here Pear");
    // A value can't be completed without knowing the command, so this throws, unlike the unknown
    // name "x" above, which comes back as it was.
    EXPECT_THROW(Console.GetNextAutoComplete("Sleep a"), Engine::KeyNotFoundError);
}

TEST_F(ConsoleTest, RemembersWhatWasTyped)
{
    EXPECT_EQ(Console.GetPreviousCommand(), "");
    // None of these is a command, yet they are remembered like any other line.
    for (const char* line : {"a", "b", "c"})
        Console.ExecuteCommand(line);
    EXPECT_EQ(Console.GetNextCommand(), "");
    // The walk back stops at the oldest line and repeats it, just as the walk forward below stays
    // at the newest.
    for (const char* line : {"c", "b", "a", "a"})
        EXPECT_EQ(Console.GetPreviousCommand(), line);
    for (const char* line : {"b", "c", "c"})
        EXPECT_EQ(Console.GetNextCommand(), line);
}

} // namespace Vorsk::Console

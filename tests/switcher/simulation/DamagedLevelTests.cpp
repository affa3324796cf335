/*
 * Damages real level files at random, then reads and plays each for 200 ticks. An exception counts
 * as a refusal, and anything worse ends the test run.
 */
#include "LongRun.h"
#include "engine/base/Files.h"
#include "switcher/TestLevel.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <string>

using namespace Vorsk::Switcher;

namespace
{

// One to four damages: a changed byte, a number too many, a piece that is missing or comes twice.
std::string Damage(std::string text, std::mt19937& random)
{
    // Gives 0 to count - 1, so count must not be zero.
    const auto pick = [&](std::size_t count) { return random() % count; };
    for (std::size_t damages = 1 + pick(4); damages > 0; --damages)
    {
        const std::size_t at = pick(text.size());
        // Between 1 and 200 characters, and never past the end of the text.
        const std::size_t length = 1 + pick(std::min<std::size_t>(200, text.size() - at));
        switch (pick(5))
        {
        case 0:
            text[at] = static_cast<char>(pick(256));
            break;
        case 1:
            text.erase(at, length);
            break;
        case 2:
            text.insert(at, text.substr(at, length));
            break;
        case 3:
            text.replace(at, 1, std::to_string(static_cast<int>(random())));
            break;
        default:
            // Looks for a digit from the chosen place onwards, and changes nothing if none
            // follows.
            if (const std::size_t digit = text.find_first_of("0123456789", at); digit != std::string::npos)
                text[digit] = static_cast<char>('0' + pick(10));
        }
    }
    return text;
}

} // namespace

TEST(DamagedLevels, AreRefusedOrPlayedButNeverCrash)
{
    const int runs = IsLongRun ? 10'000 : 300;
    // The fixed seed makes a failing run repeat.
    std::mt19937 random(7);
    int refused = 0;
    for (int run = 0; run < runs; ++run)
    {
        const std::string file = "tests/switcher/simulation/levels/" + std::to_string(1 + run % 10) + ".json";
        // Read outside the try block, so a missing file isn't counted as a refusal.
        const std::string text = Damage(Engine::ReadFile(file).value(), random);
        try
        {
            Testing::TestLevel level(ReadLevel(text));
            level.Tick(200);
        }
        catch (const std::exception&)
        {
            ++refused;
        }
    }
    // Both bounds matter: the damage must bite, and some levels must still be played.
    EXPECT_GT(refused, runs / 4);
    EXPECT_LT(refused, runs);
}

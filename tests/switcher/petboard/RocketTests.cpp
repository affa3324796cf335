/*
 * Activates a rocket booster, taps a cell and checks both where the rocket is reported to start
 * and which pieces it clears.
 */
#include "switcher/petboard/TestZandorLevel.h"

#include <gtest/gtest.h>

#include <string>

using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::Picture;
using Vorsk::Switcher::Testing::TestZandorLevel;

// The board is turned by half, so what enters on the player's left enters at its last column.
TEST(Rockets, EnterFromTheOtherSideBesideAPetBoard)
{
    // Each start lies one step outside the board of 9 columns and 2 rows: column 9 follows the
    // last column, 8, and row 2 follows the top row, 1. The tap at (4, 1) picks row 1 or column 4.
    const struct
    {
        InGameBoosterTypes Type;
        const char* Start;
        const char* After;
    } cases[] = {
        {InGameBoosterTypes::Horizontal, "(9, 1)", ". . . . . . . . .\ns s s s s s s s s"},
        {InGameBoosterTypes::Vertical, "(4, 2)", "s s s s . s s s s\ns s s s . s s s s"},
    };
    for (const auto& [type, start, after] : cases)
    {
        TestZandorLevel level("s s s s s s s s s\ns s s s s s s s s", ". . . . . . . . .\n. . . . . . . . .");
        std::string started;
        const auto connection = level.Level.Simulation.InGameBoosterStarted.Connect(
            [&](InGameBoosterTypes, GridCoordinate from) { started += from.ToString(); });
        level.Level.Simulation.Boosters().InGameBoosterActivated(type);
        level.Tap({4, 1});
        EXPECT_EQ(started, start);
        EXPECT_EQ(level.Picture(), Picture(after));
    }
}

/*
 * Plays pet levels with and without their obstacles to see which of them matter. WeighObstacles
 * counts the games that change when an obstacle is gone, and TakeOutEachObstacle lists the single
 * obstacles that can be removed. All tests read levels from the content folder by a relative path.
 */
#include "engine/base/Files.h"
#include "tools/bot/PetObstacles.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

using namespace Vorsk::Bot;
using namespace Vorsk::Switcher;

namespace
{

constexpr BotBatch fewGames{.GamesPerLevel = 60, .Threads = 2, .Pet = PetPlay::Aim};

LevelData ReadPetLevel(int number)
{
    // The file must exist, as the result is used unchecked. The tutorial steps are dropped, so the
    // games are played without them.
    LevelData level = ReadLevel(*Engine::ReadFile("content/levels/" + std::to_string(number) + ".json"));
    level.TutorialConfig->TutorialSteps.clear();
    return level;
}

} // namespace

// Those of which a lone one would hold nobody up: check-obstacles tries them all.
TEST(PetObstacles, StandInThePetsWay)
{
    for (const int number : {168, 176, 300, 328, 332, 400, 476})
        for (const ObstacleWeight& obstacle : WeighObstacles(ReadPetLevel(number), {}, fewGames))
            EXPECT_GT(obstacle.ChangedGames, 0) << "level " << number << ": " << obstacle.Name;
}

TEST(PetObstacles, AreIdleWhenTheyGuardNothing)
{
    LevelData level = ReadPetLevel(168);
    // Empties just the cells under something, so the obstacles stay but cover nothing.
    for (PetCellData& cell : level.PetGrid->Cells)
        if (cell.Above)
            cell.PathItems.reset();
    // The comparison works both ways: a shield must change no game, and everything else must
    // change at least one.
    for (const ObstacleWeight& obstacle : WeighObstacles(level, {}, fewGames))
        EXPECT_EQ(obstacle.ChangedGames == 0, obstacle.Name.starts_with("BasicShield")) << obstacle.Name;
}

// A crate of four cells, a wall and each kind of claw go as a whole.
TEST(PetObstacles, AreTakenOutOneByOne)
{
    const auto names = [](int number)
    {
        std::vector<std::string> names;
        for (const TakenObstacle& obstacle : TakeOutEachObstacle(ReadPetLevel(number)))
            names.push_back(obstacle.Name);
        return names;
    };
    // The two single boxes of column 6 are entries of their own, although their names are the
    // same.
    EXPECT_THAT(names(32), testing::ElementsAre("WoodenBox in column 3", "BigWoodenBox in column 4",
                                                "WoodenBox in column 6", "WoodenBox in column 6"));
    EXPECT_THAT(names(476), testing::ElementsAre("RetractableObstacle in column 3", "WoodenBox in column 5",
                                                 "WoodenBox in column 7", "ClawPet that comes later"));
}

#include "switcher/items/MissileGridItem.h"
#include "switcher/petboard/TestZandorLevel.h"

#include <gtest/gtest.h>

#include <string>

// The power-ups of the match-3 board on the pet board, at the game's own settings.
using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::Picture;
using Vorsk::Switcher::Testing::TestZandorLevel;
using Vorsk::Switcher::Testing::ZandorLevelFromPictures;

namespace
{

// A board of full rows without a match, with one item in column 4.
std::string BoardWith(char item, int height, int row)
{
    std::string picture;
    for (int y = height - 1; y >= 0; --y)
    {
        for (int x = 0; x < 9; ++x)
            picture += std::string(1, x == 4 && y == row ? item : "RBGY"[(x + 2 * (y % 2)) % 4]) + ' ';
        picture += '\n';
    }
    return picture;
}

} // namespace

TEST(PowerUpsOnThePetBoard, PassNoCellOver)
{
    const struct
    {
        const char* Name;
        char Item;
        InGameBoosterTypes Booster;
    } cases[] = {{"ray", '|', InGameBoosterTypes::None}, {"rocket", 'R', InGameBoosterTypes::Vertical}};
    for (const auto& [name, item, booster] : cases)
        for (int petRow = 0; petRow < 4; ++petRow)
            for (int row = 0; row < 6; ++row)
            {
                std::string pet;
                for (int y = 3; y >= 0; --y)
                    pet += y == petRow ? ". . . . x . . . .\n" : ". . . . . . . . .\n";
                TestZandorLevel level(BoardWith(item, 6, row), pet);
                level.Level.PetBoard.GetProjectileManager().DisableProjectileSpawn();
                if (booster != InGameBoosterTypes::None)
                    level.Level.Simulation.InGameBoosters().InGameBoosterActivated(booster);
                level.Tap({4, row}, 100);
                const ZandorItem& box = *level.Level.PetGrid.Get(4, petRow)->PathItems[0];
                EXPECT_EQ(Testing::HealthOf<BoxPetItem>(box), 15)
                    << "a " << name << " from row " << row << " to row " << petRow;
            }
}

/*
 * Covers the parts of the bot that know the pet board: the extra weight of a match whose pieces
 * fly over to it, and whether a held pet can still get to its goal. Both build a level from two
 * pictures, one for each board, and then change the pet board by hand.
 */
#include "switcher/petboard/TestZandorLevel.h"
#include "tools/bot/PetRescue.h"
#include "tools/bot/SwitcherMatchWeighter.h"

#include <gtest/gtest.h>

#include <vector>

using namespace Vorsk::Switcher;
using Vorsk::Bot::CanPetReachGoal;
using Vorsk::Bot::SwitcherMatchWeighter;
using Vorsk::Switcher::Testing::TestZandorLevel;

TEST(SwitcherMatchWeighter, WeighsWhatFliesToThePetBoard)
{
    // Columns 0 to 2 face the pet board's columns 8 to 6.
    TestZandorLevel level("| G Y B R G Y B R\nR R G R B G Y R B", "@ . . . . . x x .\n. . . . . . . . .");
    const SwitcherMatchWeighter weighter(level.Level.Simulation, &level.Level.PetGrid);
    const MatchFound match{
        {3, 1}, {3, 0}, GridItemType::None, {{0, 0}, {1, 0}, {2, 0}}, MatchingType::Pieces, GridColor::Red};
    // Of columns 8, 7 and 6 the last two hold a box, so two of the three pieces hit something, at
    // 5 each.
    EXPECT_EQ(weighter.GetWeightOfMatch(match), 2 * 5);
    const MatchFound swap{{0, 1}, {1, 1}, GridItemType::None, {}, MatchingType::Booster, GridColor::None};
    EXPECT_EQ(weighter.GetWeightOfMatch(swap), 0) << "nothing stands over the line blast";
    level.Level.PetBoard.CreateItemInGrid(
        {8, 0}, level.Level.PetBoard.GetItemFactory().Create(PetItemType::WoodenBox));
    EXPECT_EQ(weighter.GetWeightOfMatch(swap), 2 * 5 + 400);
}

TEST(PetRescue, TellsWhetherThePetIsHeldForEver)
{
    // The two rounds differ in whether the trap stands on the board, where it can still be dealt
    // with, or holds the pet from nowhere.
    for (const bool isTrapOnBoard : {true, false})
    {
        TestZandorLevel level("R G Y B R G Y B R\nG Y B R G Y B R G",
                              "@ xxx . . T . . k .\n. . . . . . . . .");
        ZandorSimulation& board = level.Level.PetBoard;
        ZandorItem& trap = board.GetItemFactory().Create(PetItemType::SnakeBasket);
        if (isTrapOnBoard)
            board.CreateItemInGrid({1, 1}, trap);
        PlayerPetItem& pet = board.GetPlayerPetManager().PlayerPet();
        // A trap on the board catches the pet itself when the two meet. The other one has no cell
        // to meet it in, so the pet is told directly that it is stuck.
        if (isTrapOnBoard)
            board.Send(trap, {PetItemOp::PetInteract, {0, 1}, &pet, {0, 1}, {}});
        else
            board.Send(pet,
                       {.Op = PetItemOp::Stuck, .Data = StuckTrigger{StuckTriggerType::Hypnotized, &trap}});
        EXPECT_EQ(CanPetReachGoal(level.Level), isTrapOnBoard);
    }
}

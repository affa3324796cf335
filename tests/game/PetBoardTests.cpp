/*
 * Plays levels with a pet board and checks after each turn that items and views still match. One
 * test follows an early rescue, one takes each kind of item through its turns and its destruction,
 * and one makes up whole boards from a seed. The latter two cover rescues as well as lures. When
 * the views disagree, the trace names the part or the board, so the case can be run again.
 */
#include "LongRun.h"
#include "core/Random.h"
#include "game/DefaultLevel.h"
#include "game/PetBoardTest.h"
#include "game/views/SwitcherGameSettings.h"

#include <array>
#include <string>
#include <string_view>

namespace Vorsk::Game::Testing
{

namespace
{

using Switcher::GridItemType;
using Switcher::PetItemType;
using Switcher::ZandorItem;

// A board made up by chance. The pet walks along its third line.
std::string MakeUpBoard(Core::RandomSource& random)
{
    // Each entry is the text for one cell, or for two neighbouring cells when it holds a space.
    constexpr std::array onTheWay{"x",     "xR=5",   "xB xG", "xxY", "k",  "sR^x", "sB^", "T",
                                  "TR",    "SG",     "S",     "m",   "mx", "_t",   "x_t", "o_h",
                                  "_h",    "x_h",    "b",     "w",   "p^", "l=5^", "L L", "MM MM",
                                  "XX XX", "XXx XX", "C^",    "c^",  "W",  "L Lx", "ox_h"};
    // What may stand in the other three lines, where all entries are one cell wide.
    constexpr std::array beside{"x", "xB", "T", "xY=5", "b", "w"};
    std::string board;
    for (int line = 0; line < 4; ++line)
    {
        const bool isWay = line == 2;
        for (int column = 0; column < Switcher::PetGrid::MaxWidth; ++column)
        {
            // The first column stays free, and so do the last two, which leaves room for an entry
            // of two cells that begins just before them. In between, half of the cells on the way
            // are filled, but one in six elsewhere.
            const bool isFree = column == 0 || column >= Switcher::PetGrid::MaxWidth - 2 ||
                                Core::PickIndex(random, isWay ? 2 : 6) > 0;
            const std::string_view item = isFree  ? "."
                                          : isWay ? onTheWay[Core::PickIndex(random, int(onTheWay.size()))]
                                                  : beside[Core::PickIndex(random, int(beside.size()))];
            // An entry of two cells uses up a second column. With "L L" in column 3 the count goes
            // to 4 here and the loop moves on to 5.
            column += static_cast<int>(std::ranges::count(item, ' '));
            board.append(item).append(" ");
        }
        board += '\n';
    }
    return board;
}

// As seen by a pet that comes from the other side.
void Mirror(Switcher::PetGridData& grid)
{
    // Reverses each row in place, so column 0 trades with the last one. The number of cells must
    // be a multiple of the width, or the iterator would step over the end.
    for (auto row = grid.Cells.begin(); row != grid.Cells.end(); row += grid.Width)
        std::reverse(row, row + grid.Width);
}

} // namespace

TEST_F(PetBoards, TheFirstRescueLeadsHome)
{
    Open(4);
    Rest();
    Show("rescue-0");
    EXPECT_EQ(FindFaultOfPetViews(), "") << Switcher::Testing::Draw(Grid());
    // Stops early once the pet is home, as no further swipe is needed then.
    for (int move = 1; move <= 5 && !IsHome(); ++move)
    {
        const auto swaps = Switcher::FindPossibleSwaps(Simulation().Grid());
        // Taking the front requires that the board offers a swap on each of these turns.
        Swipe(swaps.front().first, swaps.front().second);
        Step(30);
        Show("rescue-" + std::to_string(move));
        Rest();
    }
}

// Every kind acts, is hit and destroyed. With SWITCHER_LONG_TESTS=1 there are pictures of it.
TEST_F(PetBoards, EveryItemPlaysItsPart)
{
    // A named board of the item in question, and the number of turns it needs to show what it
    // does.
    struct Part
    {
        const char* Name;
        const char* Pets;
        // Entries without a number of their own get three turns; slow ones such as the wall ask
        // for seven.
        int Turns = 3;
    };
    constexpr Switcher::ZandorModeType modes[] = {Switcher::ZandorModeType::Save,
                                                  Switcher::ZandorModeType::Lure};
    for (const Part& part :
         {Part{"crates", "@ . xRxG x=5 xBxY . x=6 . .\n. . . . . . . . ."},
          {"big-crate", "@ . XXx=5 XX . . . . .\n. . . . . . . . ."},
          {"lock", "@ . . k . . . . .\n. . . . . . . . ."},
          {"shield", "@ . sR^x . . sB^ . . .\n. . . . . . . . ."},
          {"sticky-trap", "@ . _t . . . . . .\n. . . . . . . . ."},
          {"snake-basket", "@ . SG . . . SR . .\n. . . . . . . . ."},
          {"totem", "@ . T . TR . TB . .\n. . . . . . . . ."},
          {"mushroom", "@ . m . . . x . .\n. . . . . . . . .", 6},
          {"big-mushroom", "@ . MM MM . . . . .\n. . . . . . . . ."},
          {"barrel", ". . . . . . . . .\n. b . . . . . . .\n@ . x . b . . . .\n. . . . . . . . .", 4},
          {"snowball", ". . . . . . . . .\n. w . . . . . . .\n@ . x . w . . . .\n. . . . . . . . .", 4},
          {"wall", ". . . W . . . . .\n. . . . . . . . .\n@ . . . . x . . .\n. . . . . . . . .", 7},
          {"mole", "@ x . o_h . _h . . .\n. . . . . . . . .", 5},
          {"larva", "@ . . L L . x . .\n. . . . . . . . .", 4},
          {"lamp", "@ . . l=5^ . . . . .\n. . . . . . . . ."},
          {"park-actor", "@ x . p^ . . x . .\n. . . . . . . . .", 7},
          {"crate-claw", "@ x . . . . . . c^\n. . . . . . . . .", 6},
          {"pet-claw", "@ . . x . C^ . . .\n. . . . . . . . .", 5}})
        for (const Switcher::ZandorModeType mode : modes)
        {
            const std::string name =
                (mode == Switcher::ZandorModeType::Save ? "rescue-" : "lure-") + std::string(part.Name);
            SCOPED_TRACE(name);
            Switcher::LevelData level = PetLevel(part.Pets, mode);
            // The boards are written with the pet at the left. A lure gets them mirrored, so the
            // pet in column 0 begins in the last column and meets the same things in the same
            // order.
            if (mode == Switcher::ZandorModeType::Lure)
                Mirror(*level.PetGrid);
            OpenInScene(level);
            Step(20);
            int picture = 0;
            // Counts pictures only when it takes them, so their numbers have no gaps.
            const auto show = [&]
            {
                if (IsLongRun)
                    Show(name + "-" + std::to_string(picture++));
            };
            show();
            // Each turn is shown 12 and 42 frames after the match. The views are compared once all
            // is at rest, since they may be out of place on the way.
            for (int turn = 0; turn < part.Turns; ++turn)
            {
                PlayTurn();
                Step(12);
                show();
                Step(30);
                show();
                Rest();
                EXPECT_EQ(FindFaultOfPetViews(), "") << "turn " << turn;
            }
            // Destroys what is left, one strike at a time. The limit of 30 keeps a board that goes
            // on making new items from running without end.
            for (int hit = 0; hit < 30; ++hit)
            {
                ZandorItem* target = nullptr;
                // The search does not stop at the first match, so the last item that can be hit
                // becomes the target. It is repeated for each strike because the one before may
                // have removed or added items.
                for (ZandorItem* item : PetSimulation().GetPetItemManager().ItemCache().GetItems())
                    if (item->Type != PetItemType::Pet && item->CanBeHit() &&
                        item->Type != PetItemType::ClawSpawner)
                        target = item;
                if (!target || IsHome())
                    break;
                Strike(*target, 8);
                Step(5);
                // Later strikes are checked like the others but add no pictures.
                if (hit < 6)
                    show();
                Rest();
                EXPECT_EQ(FindFaultOfPetViews(), "") << "hit " << hit;
            }
            show();
        }
}

// SWITCHER_LONG_TESTS=1 game_tests --gtest_filter='PetBoards.AnyLevel*' runs all of it, GAME=12 only one.
TEST_F(PetBoards, AnyLevelShowsEachItemOnceAtItsPlace)
{
    // Null when the variable is not set. Text that is no number gives game 0.
    const char* const only = std::getenv("GAME");
    const int first = only ? std::atoi(only) : 0;
    // With GAME=12 the loop runs from 12 to below 13. Otherwise it begins at 0 and plays 12 games,
    // or 1000 in a long run.
    for (int game = first; game < (only ? first + 1 : IsLongRun ? 1000 : 12); ++game)
    {
        // The number of the game is the seed for the board as well as for the moves, so a failing
        // game can be repeated by itself.
        Core::MersenneTwisterRandom random(game);
        const std::string board = MakeUpBoard(random);
        SCOPED_TRACE("game " + std::to_string(game) + "\n" + board);
        // Even games are rescues and odd ones lures.
        Switcher::LevelData level =
            PetLevel(board, game % 2 ? Switcher::ZandorModeType::Lure : Switcher::ZandorModeType::Save);
        level.Grid = DefaultLevelData({}).Grid; // filled by chance
        // One more than the number of the game, so that game 0 does not pass a seed of zero.
        level.Config->Seed = game + 1;
        // Games 0, 3, 6 and so on also get claws, which come down in three columns from a queue
        // that starts over.
        if (game % 3 == 0)
            level.Config->MetaSettings.Set(Switcher::FixedClawSpawnerSettings{
                .loopingQueue = true,
                .clawQueue = {{Switcher::ClawTypes::ClawObstacle, Switcher::ClawSpawnOptions::Random},
                              {Switcher::ClawTypes::ClawPet, Switcher::ClawSpawnOptions::None}},
                .columns = {{2, true}, {4, true}, {6, true}}});
        Open(std::move(level));
        Rest();
        std::string fault = FindFaultOfPetViews();
        // A fault found before the first turn skips the turns and is reported below.
        for (int turn = 0; turn < 8 && fault.empty(); ++turn)
        {
            const auto moves = Switcher::FindPossibleSwaps(Simulation().Grid());
            if (moves.empty())
                break;
            const auto& move = moves[static_cast<std::size_t>(Core::PickIndex(random, int(moves.size())))];
            // About one turn in three puts a power-up into both cells of the swap, so that their
            // combinations meet the pet board too.
            if (Core::PickIndex(random, 3) == 0)
                for (const Switcher::GridCoordinate cell : {move.first, move.second})
                {
                    constexpr std::array powerUps{GridItemType::Bomb, GridItemType::Missile,
                                                  GridItemType::LineblastHorizontal,
                                                  GridItemType::LineblastVertical, GridItemType::Colorbomb};
                    // The kind is drawn from five, which must stay the length of the array above.
                    const auto placed = Simulation().SpawnItemOnGrid.Ask(
                        powerUps[static_cast<std::size_t>(Core::PickIndex(random, 5))], cell,
                        Switcher::GridColor::None);
                    // The item has to be on the grid before the swipe, or the old piece would be
                    // swapped instead.
                    while (!placed->IsDone())
                        Step();
                }
            Swipe(move.first, move.second);
            Rest();
            // Rest ends early when the pet is home, so the views may still be moving and are not
            // compared.
            if (IsHome())
                break;
            fault = FindFaultOfPetViews();
            // The drawing shows the board after the turn, while the trace holds the one it began
            // with.
            if (!fault.empty())
                fault += " After turn " + std::to_string(turn) + "\n" + Switcher::Testing::Draw(Grid());
        }
        // Ends the whole test at the first faulty game, as the later ones would bury its message.
        ASSERT_EQ(fault, "");
    }
}

} // namespace Vorsk::Game::Testing

/*
 * Boards drawn as text are driven by moves, by messages to single items and by ticks, and the
 * outcome is read from the notes, the cells, the pet or a new picture. Act and Hit reach one item
 * at once without letting time pass, while Tick plays out what a turn has begun. Catching an item
 * in the middle of something is therefore a matter of order: begin the turn, tick part of the way,
 * hit, then tick to the end. Coordinates start at 0 with the bottom row as row 0, so (2, 1) on a
 * board of two rows is the third cell of the upper one. The boards are local to their tests, so no
 * test depends on another.
 */
#include "engine/base/Errors.h"
#include "switcher/petboard/TestPetBoard.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

// What the courses do not show: rhythms, chance, and items that are destroyed in the middle of something.
using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::TestPetBoard;

namespace
{

// Long enough for the turns here to play out. It also bounds some of the waiting loops, so that
// they end when the awaited event fails to come.
constexpr int turnTicks = 80;

// The outer braces build the BarrelSettings, the inner ones its list with this single column.
MetaSettings WithBarrels(BarrelColumSettings column)
{
    MetaSettings settings;
    settings.Set(BarrelSettings{{column}});
    return settings;
}

// Activates this item alone. The rest of the board takes no turn, so a test can bring one item to
// a chosen phase while its neighbours stay as they were drawn.
void Act(TestPetBoard& test, ZandorItem& item)
{
    test.Board.Send(item, {.Op = PetItemOp::Activation});
}

// The effect on the board can be checked right after this call. Ticks are needed only for what
// follows over time.
void Hit(TestPetBoard& test, ZandorItem& item, int damage)
{
    test.Board.Send(item, {.Op = PetItemOp::Damage, .Data = damage});
}

// Matches any part of a note, so "Claw" finds both kinds of claws, and a longer text such as "Mole
// comes to (4, 1)" pins down the place as well. It counts notes, not different items.
int CountNotes(const TestPetBoard& test, std::string_view what)
{
    return static_cast<int>(std::ranges::count_if(test.Notes, [what](const auto& note)
                                                  { return note.What.find(what) != std::string::npos; }));
}

// The moves of the player with which something of this name comes onto the board.
std::vector<int> FindArrivals(TestPetBoard& test, std::string_view name, int moves)
{
    std::vector<int> arrivals;
    for (int move = 1; move <= moves; ++move)
    {
        // Without this, an arrival on an earlier move would be counted again on each later one.
        test.Notes.clear();
        test.Move();
        test.Tick(turnTicks);
        // A move is listed once, however many items arrive with it.
        if (CountNotes(test, name) > 0)
            arrivals.push_back(move);
    }
    return arrivals;
}

} // namespace

// --- Barrels and snowballs

TEST(RollingItemSpawner, KeepsItsRhythm)
{
    // The first number is the column of the V. With {2, 3, 0, 2} the drops are three moves apart,
    // the first after a full interval, and end after two: 3 and 6, but not 9. With {2, 3, 2, 9}
    // the third number sets the first drop to move 2, and 5 and 8 follow; the nine moves end
    // before the nine drops do.
    const struct
    {
        BarrelColumSettings Column;
        std::vector<int> Drops;
    } cases[] = {{{2, 3, 0, 2}, {3, 6}},
                 {{2, 3, 2, 9}, {2, 5, 8}},
                 {{2, 1, 0, 3}, {1, 2, 3}},
                 {{2, 1, 4, 0}, {4}}}; // a first drop comes in any case
    for (const auto& [column, drops] : cases)
    {
        TestPetBoard test(". . V^ . . . . . .\n@ x . . . . . . .\n. . . . . . . . .", ZandorModeType::Save,
                          WithBarrels(column));
        EXPECT_EQ(FindArrivals(test, "SmokeBarrel comes", 9), drops);
    }
}

// The drop is due on move 2, but four crates fill the cell below the spawner. The drop is not
// lost: one crate goes, and the next move, the fourth in all, brings the barrel.
TEST(RollingItemSpawner, WaitsForAFreePlace)
{
    TestPetBoard test(". . V^xxxx . . . . . .\n@ x . . . . . . .\n. . . . . . . . .", ZandorModeType::Save,
                      WithBarrels({2, 2, 0, 1}));
    EXPECT_TRUE(FindArrivals(test, "SmokeBarrel comes", 3).empty());
    Hit(test, test.Get<BoxPetItem>(2, 2), 20);
    EXPECT_EQ(FindArrivals(test, "SmokeBarrel comes", 3), std::vector{1});
}

// The spawner stands in column 2, so having no settings and having settings for column 3 only are
// both refused while the board is built. The snowball spawner is refused earlier still, when the
// factory creates it with Value0, before there is any board.
TEST(RollingItemSpawner, NeedsSettingsForItsColumn)
{
    EXPECT_THROW(TestPetBoard("@ . V^ . . . . . .\n. . . . . . . . ."), std::exception);
    EXPECT_THROW(TestPetBoard("@ . V^ . . . . . .\n. . . . . . . . .", ZandorModeType::Save,
                              WithBarrels({3, 1, 0, 1})),
                 Engine::InvalidOperationError);
    PetItemFactory items;
    EXPECT_THROW(items.Create(PetItemType::SnowballSpawner, GridColor::None, PetItemConfig::Value0),
                 Engine::ArgumentOutOfRangeError);
}

TEST(Snowball, BouncesUpItsColumnAndLeavesIce)
{
    TestPetBoard test("@ x . . . . . . .\n. . w . . . . . .");
    // Stands in for the switcher, which has to name the cells that can take ice. It offers the
    // whole column from row 7 down to row 0, so the order of the throws that is checked below
    // cannot come from this list.
    const auto column = test.Board.GetSafeAreaForIceInSwitcher.Connect(
        [](GridCoordinate start)
        {
            std::vector<GridCoordinate> cells;
            for (int y = 7; y >= 0; --y)
                cells.emplace_back(start.X, y);
            return cells;
        });
    Act(test, test.Get<SnowballPetItem>(2, 0));
    test.Tick(100);
    ASSERT_EQ(CountNotes(test, "Ice thrown from (6, "), 5);
    // Only the ice notes are left, and they differ first in the row. Sorted text therefore means
    // that the rows rise from throw to throw.
    std::erase_if(test.Notes, [](const auto& note) { return !note.What.starts_with("Ice"); });
    EXPECT_TRUE(std::ranges::is_sorted(test.Notes, {}, &TestPetBoard::Noted::What));
    // The text "Ice thrown from (6, " is 20 characters long, so index 20 is the row. One digit is
    // enough, as the rows end at 7.
    const int highest = test.Notes.back().What.at(20) - '0';
    // No tick has passed before the activation, so the tick of the note is the travel time. A
    // highest row of 7 would give 3 * 8 = 24.
    EXPECT_EQ(test.Notes.back().Tick, 3 * (highest + 1)) << "three ticks a row, from below the board";
}

// --- Claws

TEST(ClawSpawner, LetsClawsInByTheLevelsSettings)
{
    // The last number fits the moves that pass before the claw comes: the crate waits for two and
    // arrives on move 3, the pet claw with 0 follows on move 4, and when the queue begins again
    // the crate skips 5 and 6 and arrives on 7.
    const ClawSpawnData crate{ClawTypes::ClawObstacle, ClawSpawnOptions::Box, 2};
    const ClawSpawnData pet{ClawTypes::ClawPet, ClawSpawnOptions::None, 0};
    const ClawSpawnData empty{ClawTypes::ClawObstacle, ClawSpawnOptions::None, 0};
    const std::vector<RandomClawConfiguration> choices{
        {ClawTypes::ClawPet, ClawSpawnOptions::None, 2},
        {ClawTypes::ClawObstacle, ClawSpawnOptions::Random, 5}};
    const auto fixed = [](const FixedClawSpawnerSettings& settings)
    {
        MetaSettings level;
        level.Set(settings);
        return level;
    };
    const auto random = [](const RandomClawSpawnerSettings& settings)
    {
        MetaSettings level;
        level.Set(settings);
        return level;
    };
    // In the first case the empty claw costs no move, since crate and pet arrive on 3 and 4 just
    // as in the second case, which lacks it. In the third case the rhythm of two would go on to 6
    // and 8, but two claws are the limit. In the last one the only choice has 0 as its share, so
    // nothing comes.
    const struct
    {
        const char* What;
        MetaSettings Settings;
        std::vector<int> Arrivals;
    } cases[] = {
        {"a queue, with a claw that has nothing to bring",
         fixed({false, 0, {empty, crate, pet}, {}, -1}),
         {3, 4}},
        {"a queue that begins again, up to the third claw", fixed({true, 0, {crate, pet}, {}, 3}), {3, 4, 7}},
        {"by chance, every other turn", random({1, 1, 2, choices, {}}), {2, 4}},
        {"nothing to choose from", random({0, 0, 9, {{ClawTypes::ClawPet, {}, 0}}, {}}), {}},
    };
    for (const auto& [what, settings, arrivals] : cases)
    {
        TestPetBoard test("@ x . . . . . . .\n. . . . . . . . .", ZandorModeType::Save, settings);
        EXPECT_EQ(FindArrivals(test, "Claw", 9), arrivals) << what;
    }
}

// The claw hangs over column 3 and means to drop its crate in column 2. Column 1 is filled with
// four crates, which leaves column 0 as the only other place on that side. The test framework
// builds a new fixture for each test, so every one begins with an untouched claw.
struct CrateClaw : testing::Test
{
    PetCell& Landing() { return *Test.Grid.Get(2, 1); }

    // Its only way leads over the last but one column.
    TestPetBoard Test{"@ xxxx . c^ . . . . .\n. . . . . . . . ."};
};

// The hit comes when the landing cell is already reserved. Afterwards the claw must be gone from
// above the cell, the crate must still have landed, and the reservation must be lifted, or the
// cell would stay barred for good.
TEST_F(CrateClaw, LosesItsCrateWhenItIsDestroyedInTheDrop)
{
    auto& claw = Test.Get<ClawObstaclePetItem>(3, 1);
    Test.Move(GridColor::Red, 8);
    Test.Tick(45);
    EXPECT_TRUE(Landing().IsStateSet(PetCellState::ToBeOccupied));
    Hit(Test, claw, 20);
    Test.Tick(turnTicks);
    EXPECT_FALSE(Landing().Above);
    EXPECT_TRUE(Landing().PathItems[0]);
    EXPECT_FALSE(Landing().IsStateSet(PetCellState::ToBeOccupied));
}

// A pet below the crate must not look for shelter where it stands.
TEST_F(CrateClaw, KeepsTheCellReservedUntilTheCrateHasLanded)
{
    auto& claw = Test.Get<ClawObstaclePetItem>(3, 1);
    bool hasDropped = false;
    const auto drop = claw.OnDrop.Connect([&](ZandorItem*) { hasDropped = true; });
    Test.Move(GridColor::Red, 8);
    // Waits for the event itself rather than for a fixed tick, so that the hit falls exactly
    // between letting go and landing.
    while (!hasDropped && Test.TickCount < turnTicks)
        Test.Tick();
    Hit(Test, claw, 20);
    // The reservation has to outlive the claw, so it is checked on each tick until the crate lies
    // in the cell. The check after the loop tells a landing from a wait that ran out.
    while (!Landing().PathItems[0] && Test.TickCount < turnTicks)
    {
        EXPECT_TRUE(Landing().IsStateSet(PetCellState::ToBeOccupied));
        Test.Tick();
    }
    EXPECT_TRUE(Landing().PathItems[0]);
}

TEST_F(CrateClaw, LooksForAnotherColumnWhenItsOwnFillsUp)
{
    auto& claw = Test.Get<ClawObstaclePetItem>(3, 1);
    EXPECT_EQ(claw.TargetColumn, 2);
    // The crates are put in directly, without a move, so the claw learns that its column is full
    // only on its next turn.
    for (int i = 0; i < PetCell::MaxItems; ++i)
        Test.Board.CreateItemInGrid({2, 1}, Test.Items.Create(PetItemType::WoodenBox));
    Test.Move(GridColor::Red, 8);
    Test.Tick(turnTicks);
    EXPECT_EQ(claw.TargetColumn, 0) << "the only place that is left";
    for (int i = 0; i < PetCell::MaxItems; ++i)
        Test.Board.CreateItemInGrid({0, 1}, Test.Items.Create(PetItemType::WoodenBox));
    Test.Move(GridColor::Red, 8);
    Test.Tick(turnTicks);
    // The claw is still read after it has left the board, which relies on removal marking an item
    // without freeing it at once.
    EXPECT_TRUE(claw.IsStateSet(PetItemState::Removed)) << "it leaves";
    // The crates counted are those the test has put into columns 2 and 0. One more would mean that
    // the leaving claw had dropped its own.
    EXPECT_EQ(CountNotes(Test, "WoodenBox comes"), 2 * PetCell::MaxItems);
}

TEST(PetClaw, GripsNobodyOnceDestroyed)
{
    // The crate in column 3 stops the pet at (2, 1), where the claw from column 4 can reach it.
    TestPetBoard test("@ . . x C^ . . . .\n. . . . . . . . .");
    test.Tick(20);
    auto& claw = test.Get<ClawPetPetItem>(4, 1);
    for (int move = 0; move < 2; ++move)
    {
        test.Move(GridColor::Red, 8);
        // Half a turn only, so that the claw is above the pet but the turn in which it would grip
        // has not played out. The hit then has to cancel the grip, or the pet would end Stuck
        // instead of Idle.
        test.Tick(40);
    }
    EXPECT_EQ(claw.GetCoordinate(), test.Pet().GetCoordinate());
    Hit(test, claw, 20);
    test.Tick(turnTicks);
    EXPECT_EQ(test.Pet().GetCurrentState(), PetStateType::Idle);
    EXPECT_EQ(test.Pet().GetCoordinate(), GridCoordinate(2, 1));
}

TEST(PetClaw, GripsAPetThatSlippedAwayWhenItReturns)
{
    TestPetBoard test("@ . . . C^x . . . .\n. . . . . . . . .");
    test.Tick(20);
    auto& claw = test.Get<ClawPetPetItem>(4, 1);
    Act(test, claw);
    ASSERT_EQ(claw.GetCoordinate(), test.Pet().GetCoordinate());
    // The lamp is never placed on the board. It only serves as the source of the fright that makes
    // the pet slip away.
    ZandorItem& lamp = test.Items.Create(PetItemType::Lamp);
    test.Board.Send(test.Pet(), {.Op = PetItemOp::Interact, .InteractingItem = &lamp});
    const GridCoordinate cell = claw.GetCoordinate();
    // The claw is told of the pet while the pet is still fleeing, so the state must stay Flee at
    // first. The grip follows within two ticks, when the pet is back, and two turns later it has
    // let go again.
    test.Board.Send(claw, {PetItemOp::PetInteract, cell, &test.Pet(), cell, {}});
    EXPECT_EQ(test.Pet().GetCurrentState(), PetStateType::Flee);
    test.Tick(2);
    EXPECT_EQ(test.Pet().GetCurrentState(), PetStateType::Stuck);
    test.Tick(2 * turnTicks);
    EXPECT_EQ(test.Pet().GetCurrentState(), PetStateType::Idle);
}

// --- What holds the pet

TEST(SnakeBasket, LetsGoOnceHoweverOftenItCaughtThePet)
{
    TestPetBoard test("@ . Sx=5 . . . . . .\n. . . . . . . . .");
    test.Tick(20);
    auto& basket = test.Get<SnakeBasketPetItem>(2, 1);
    // Items are numbered upwards from the ground in the order they are drawn, so here 0 is the
    // basket and 1 the crate. Removing the crate gives the basket a new occasion to catch the pet,
    // and still its destruction must set the pet free at the first release.
    Hit(test, *test.Grid.Get(2, 1)->PathItems[1], 3); // what stands on the basket goes, and it looks round
    EXPECT_EQ(test.Pet().GetCurrentState(), PetStateType::Stuck);
    Hit(test, basket, 30);
    test.Tick(2);
    EXPECT_EQ(test.Pet().GetCurrentState(), PetStateType::Move);
}

TEST(SnakeBasket, CatchesNobodyOnceDestroyed)
{
    TestPetBoard test("@ m=1Sx . . . . . . .\n. . . . . . . . .");
    auto& mushroom = test.Get<MushroomPetItem>(1, 1);
    for (int turn = 0; turn < 3; ++turn)
        Act(test, mushroom); // pops up under the basket
    // In this cell 0 is the mushroom, 1 the basket and 2 the crate. The basket has to go before
    // the mushroom is hit, because the mushroom going down is the event that must no longer wake
    // it.
    Hit(test, *test.Grid.Get(1, 1)->PathItems[1], 30);
    Hit(test, mushroom, 15);
    test.Tick(turnTicks);
    EXPECT_EQ(test.Pet().GetCurrentState(), PetStateType::Idle) << "a crate is in its way, no snake";
}

// Turns in a hurry bring it up again before it has gone down.
TEST(Mushroom, HoldsWhatItCatchesWhileGoingDown)
{
    TestPetBoard test(". m . . x . . . .\n. . . . . . . . .");
    auto& mushroom = test.Get<MushroomPetItem>(1, 1);
    // The mushroom has to be down first, or the pet could not walk onto it. The three turns below
    // are then played without a tick between them.
    Hit(test, mushroom, 15);
    while (test.Pet().GetCoordinate().X < 1)
        test.Tick();
    for (int turn = 0; turn < 3; ++turn)
        Act(test, mushroom);
    test.Tick(turnTicks);
    EXPECT_EQ(test.Pet().GetCurrentState(), PetStateType::Stuck);
    EXPECT_FALSE(mushroom.Hidden);
    // Pressed down once more, the mushroom has to release the pet, which walks on to column 3,
    // right before the crate in column 4.
    Hit(test, mushroom, 15);
    test.Tick(2 * turnTicks);
    EXPECT_EQ(test.Pet().GetCoordinate().X, 3);
}

// It breaks only where it falls right onto the pet.
TEST(Snowball, StaysWhereItRollsOntoThePetWhileLanding)
{
    TestPetBoard test(". . . . . . . . .\nw . . . . . . . .\n. x . . . . . . .\n. . . . . . . . .");
    auto& ball = test.Get<SnowballPetItem>(0, 2);
    // Spawn has to come before the activation, so that the ball is still landing when it rolls
    // down from (0, 2) to the pet's cell (0, 1).
    test.Board.Send(ball, {.Op = PetItemOp::Spawn});
    Act(test, ball);
    test.Tick(turnTicks);
    ASSERT_EQ(test.Grid.Get(0, 1)->PathItems[0], &ball);
    Hit(test, ball, 10);
    // The ball lay in the pet's cell until the hit, so this makes sure that it leaves no hold on
    // the pet behind.
    EXPECT_FALSE(test.Board.GetPlayerPetManager().GetStuckTrigger());
}

// At this speed the pet passes the border of two cells with the end of a step.
TEST(Mushroom, PullsNoWalkingPetUnderACrate)
{
    ZandorSimulationValues values = Testing::slowPetValues;
    values.playerPetSettings.CellMoveData[7].moveDuration = 1.14f;
    const struct
    {
        ZandorModeType Mode;
        const char* Board;
        int Column; // where the mushroom ends
        int Stop;
    } cases[] = {{ZandorModeType::Save, ". . . . m=1x . . . .\n. . . . . . . . .", 4, 3},
                 {ZandorModeType::Lure, ". . . M=1M=1x M=1M=1 . . . .\n. . . . . . . . .", 4, 4}};
    for (const auto& [mode, board, column, stop] : cases)
    {
        TestPetBoard test(board, mode, {}, Testing::slowValues, values);
        ZandorItem& mushroom = *test.Grid.Get(mode == ZandorModeType::Save ? 4 : 3, 1)->PathItems[0];
        // Two turns leave the mushroom one short of coming up. The third is held back until the
        // grid has the pet in the cell, so that both meet at the border.
        for (int turn = 0; turn < 2; ++turn)
            Act(test, mushroom);
        while (!test.Grid.Get(column, 1)->Pet && test.TickCount < 30)
            test.Tick();
        Act(test, mushroom);
        test.Tick(turnTicks);
        // The pet must not end in the cell with the crate: in the first case the crate is in
        // column 4 and the pet stops in 3, in the second it is in 3 and the pet stops in 4.
        EXPECT_EQ(test.Pet().GetCoordinate(), GridCoordinate(stop, 1)) << test.Picture();
    }
}

TEST(Lamp, FrightensACorneredPetOnce)
{
    TestPetBoard test("@ xxx l^ x . . . . .\n. . . . . . . . .");
    // The pet keeps its own position and the grid keeps its occupant, so both have to be moved.
    // The pet now stands below the lamp with crates on either side.
    test.Pet().PlaceAt({2, 1});
    test.Board.RemoveAndMoveToPositionInGrid({2, 1}, test.Pet());
    // Reserved, the cell beyond the crates is no refuge either, so the pet has nowhere to run.
    test.Grid.Get(0, 1)->SetState(PetCellState::ToBeOccupied);
    for (int turn = 0; turn < 2; ++turn)
    {
        test.Move(GridColor::Red, 8);
        test.Tick(turnTicks);
    }
    EXPECT_EQ(CountNotes(test, "the pet looks Flee"), 1);
    EXPECT_EQ(test.Pet().GetCurrentState(), PetStateType::Idle);
}

TEST(Pet, TellsWhenItCannotWalkOnAfterAll)
{
    TestPetBoard test("@ xxx . . . . . . .\n. . . . . . . . .");
    // The trap is not put on the board. It only names who holds the pet, and the release below has
    // to carry the same trigger as the hold.
    ZandorItem& trap = test.Items.Create(PetItemType::MoleHole);
    const StuckTrigger hold{StuckTriggerType::MoleStuck, &trap};
    test.Board.Send(test.Pet(), {.Op = PetItemOp::Stuck, .InteractingItem = &trap, .Data = hold});
    int told = 0;
    const auto idle = test.Board.GetPlayerPetManager().OnPetIdle.Connect([&told] { ++told; });
    test.Board.Send(test.Pet(), {.Op = PetItemOp::Interact, .InteractingItem = &trap, .Data = hold});
    EXPECT_EQ(told, 1) << "it is free, but the way is blocked";

    // Each hit removes one crate, so the next call finds the one that is left. Three hits clear
    // the cell.
    for (int crate = 0; crate < 3; ++crate)
        Hit(test, test.Get<BoxPetItem>(1, 1), 20);
    EXPECT_TRUE(test.Board.GetPlayerPetManager().CanPetMove()) << "it is about to";
    test.Tick();
    EXPECT_EQ(told, 2);
    test.Board.CreateItemInGrid({1, 1}, test.Items.Create(PetItemType::WoodenBox));
    test.Tick();
    // The count is never reset: one call for the release, one for the tick after the way was
    // cleared, one for the new crate.
    EXPECT_EQ(told, 3) << "something came into its way before it set out";
}

// --- Walls

TEST(RetractableWall, LosesOneSegmentAHit)
{
    // The wall has 15 health in three segments, so 5 for each. A hit of 4 leaves 11 and all
    // segments, and 5 leaves 10 and one lower segment fewer. A hit of 12 leaves 3, enough for one
    // segment only, but a single hit takes no more than one. The lowest segment is hit and the top
    // one asked, as they share their health.
    const struct
    {
        int Damage;
        std::size_t LowerSegments;
    } cases[] = {{1, 2}, {4, 2}, {5, 1}, {12, 1}};
    for (const auto& [damage, lowerSegments] : cases)
    {
        TestPetBoard test(". . . W . . . . .\n. . . W . . . . .\n@ x . W . . . . .\n. . . . . . . . .");
        auto& wall = test.Get<RetractableObstaclePetItem>(3, 3);
        Hit(test, *test.Grid.Get(3, 1)->PathItems[0], damage);
        EXPECT_EQ(wall.Children.size(), lowerSegments) << damage;
        EXPECT_EQ(wall.Health(), 15 - damage);
    }
}

TEST(RetractableWall, GivesBackTheCellThatItWanted)
{
    TestPetBoard test(". . . W . . . . .\n@ x . . . . . . .\n. . . . . . . . .");
    test.Move(GridColor::Red, 8);
    test.Tick(turnTicks);
    EXPECT_TRUE(test.Grid.Get(3, 1)->IsStateSet(PetCellState::ToBeOccupied));
    // The reservation belongs to the wall's next step down. It has to be given back with the hit
    // itself, as no tick follows before the check.
    Hit(test, test.Get<RetractableObstaclePetItem>(3, 2), 5);
    EXPECT_FALSE(test.Grid.Get(3, 1)->IsStateSet(PetCellState::ToBeOccupied));
}

// --- Actors

// On a mushroom that is down they roll and walk, but not when four items stand there already.
TEST(Actors, WaitBesideAFullCell)
{
    for (const char* board : {". . . b . . . . .\n@ x . m=1xxx . . . . .\n. . . . . . . . .",
                              ". . . w . . . . .\n@ x . m=1xxx . . . . .\n. . . . . . . . .",
                              ". . . . . . . . .\n@ x . m=1xxx L L x . .\n. . . . . . . . ."})
    {
        TestPetBoard test(board);
        const std::string before = test.Picture();
        // Barrel and snowball would fall into the cell from above, the larva would enter it from
        // the side. The picture also shows health, so damage done while waiting would be noticed
        // too.
        for (int turn = 0; turn < 2; ++turn)
            for (ZandorItem* item : test.Board.GetPetItemManager().ItemCache().GetItems())
                if (item->HasItemAttribute(PetItemType::Actor))
                    Act(test, *item);
        EXPECT_EQ(test.Picture(), before);
    }
}

TEST(Mole, ThrowsNothingOnceDestroyed)
{
    TestPetBoard test("@ x . o_h . . _h . .\n. . . . . . . . .");
    auto& mole = test.Get<MolePetItem>(3, 1);
    for (int turn = 0; turn < 3; ++turn)
        Act(test, mole);
    // Far enough for the third turn to be under way, but before the stone is thrown. After the
    // hit, neither the stone nor the jump to the free hole in column 6 may still happen.
    test.Tick(44);
    Hit(test, mole, 40);
    test.Tick(turnTicks);
    EXPECT_EQ(CountNotes(test, "Stone"), 0);
    EXPECT_FALSE(test.Grid.Get(6, 1)->PathItems[0]);
}

// Turns that wait for the same shots are all played in one tick.
TEST(Mole, StandsWhereItsLastJumpLedInAHurry)
{
    TestPetBoard test("@ x . o_h . . _h . .\n. . . . . . . . .");
    auto& mole = test.Get<MolePetItem>(3, 1);
    for (int turn = 0; turn < 6; ++turn)
        Act(test, mole);
    test.Tick(turnTicks);
    // Compares the two records of where the mole is, its own coordinate and the content of the
    // cell. Which hole it ended in does not matter.
    EXPECT_EQ(test.Grid.Get(mole.GetCoordinate())->PathItems[0], &mole);
}

TEST(Mole, LeavesTheHoleThatThePetIsEntering)
{
    TestPetBoard test("@ . _h . . . . . .\n. . . . . o_h . . .");
    while (!test.Grid.Get(2, 1)->Pet && test.TickCount < 30)
        test.Tick();
    // The pet is in the cell but not yet trapped, so the hole still looks free by this field. The
    // search has to notice the pet as well and, as the other hole holds the mole, find nothing.
    ASSERT_FALSE(test.Get<MoleHolePetItem>(2, 1).TrappedItem);
    EXPECT_FALSE(MolePetItem::FetchBestMoleHole(test.Grid, test.Random));
}

TEST(Mole, ComesOutWhenALargeItemHasLeftItsHole)
{
    TestPetBoard crate("@ x . XX_h=2 XX_h=2 . . . .\n. . . . . . . . .");
    // One large crate covers both holes, so its destruction opens both and a mole comes out of
    // each.
    Hit(crate, crate.Get<BigBoxPetItem>(3, 1), BigBoxPetItem::MaxHealth);
    EXPECT_EQ(crate.Picture(), "  @  x20  .  o40_h15  o40_h15  .  .  .  .\n"
                               "  .  .    .  .        .        .  .  .  .\n");

    // The crate in column 6 makes the larva turn round. One step puts it on columns 3 and 4, with
    // its tail still on the hole, and the next on 2 and 3. Only then may the mole come out.
    TestPetBoard larva("@ x . . L_h=2 L x . .\n. . . . . . . . .");
    auto& walker = larva.Get<LarvaActorPetItem>(4, 1);
    Act(larva, walker); // turns round
    Act(larva, walker);
    EXPECT_EQ(larva.Grid.Get(4, 1)->GetTopPathItem(), walker.Children[0]) << "its second half is on the hole";
    EXPECT_EQ(CountNotes(larva, "Mole"), 0);
    Act(larva, walker);
    EXPECT_EQ(CountNotes(larva, "Mole comes to (4, 1)"), 1);
}

TEST(ParkActor, ThrowsAWalnutWhereThereIsAPlaceForIt)
{
    for (const bool hasPlace : {false, true})
    {
        TestPetBoard test("@ x . p^ . . . . .\n. . . . . . . . .");
        // Stands in for the switcher, which either offers a cell in row 5 of the same column or
        // answers that there is none.
        const auto place = test.Board.GetSafeAreaForSpawnInSwitcher.Connect(
            [hasPlace](GridCoordinate start, GridItemType, Engine::Vec2f, Engine::Vec2f)
            { return hasPlace ? GridCoordinate(start.X, 5) : GridCoordinate::Null; });
        for (int turn = 0; turn < 3; ++turn)
            Act(test, test.Get<ParkActorPetItem>(3, 1));
        test.Tick(turnTicks);
        EXPECT_EQ(CountNotes(test, "Walnut thrown from (4, 1)"), hasPlace);
        // A second generator with the same seed shows the first number of the sequence. If the
        // board's generator gives the same one, nothing has been drawn so far: a throw that finds
        // no place must not use up a random number, or later results would shift.
        Vorsk::Core::MersenneTwisterRandom untouched(test.Random.GetSeed());
        EXPECT_EQ(test.Random.NextUInt32() == untouched.NextUInt32(), !hasPlace);
    }
}

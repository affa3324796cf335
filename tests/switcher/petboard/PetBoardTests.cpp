/*
 * Checks the pet board that lies above the match-3 board: projectiles, stacks, big items, waits,
 * turns, traps, missiles and shields. A test draws a board as text with the top row first, acts on
 * it, ticks it by hand and reads the items or the notes. Dummies write into one string, which
 * shows both the calls and their order. The PetBoard fixture shuts the pet in with a box at (1,
 * 1), and tests that need it to walk remove that box. Many tick counts are exact, so a change of
 * speed changes them.
 */
#include "engine/base/Errors.h"
#include "switcher/petboard/Dummy.h"
#include "switcher/petboard/MultiZandorItem.h"
#include "switcher/petboard/PetItemCache.h"
#include "switcher/petboard/PetShape.h"
#include "switcher/petboard/TestPetBoard.h"

#include <gtest/gtest.h>

#include <string>

using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::Dummy;
using Vorsk::Switcher::Testing::slowPetValues;
using Vorsk::Switcher::Testing::slowValues;
using Vorsk::Switcher::Testing::TestPetBoard;

namespace
{

constexpr std::string_view emptyBoard = R"(
    . . . . . . . . .
    . . . . . . . . .
    . . . . . . . . .
    . . . . . . . . .)";

// The pet cannot leave its first cell.
constexpr std::string_view closedBoard = R"(
    . . . . . . . . .
    . . . . . . . . .
    . x . . . . . . .
    . . . . . . . . .)";

struct PetBoard : testing::Test
{
    Dummy& Add(PetItemType type, GridCoordinate cell, std::string name)
    {
        auto& item = Test.Items.Make<Dummy>(type, Heard, std::move(name));
        Test.Board.CreateItemInGrid(cell, item);
        return item;
    }
    std::string TakeHeard() { return std::exchange(Heard, {}); }

    // The dummies refer to this string, so it stands before Test and is destroyed after it.
    std::string Heard;
    TestPetBoard Test{closedBoard};
};

StuckTrigger Hold(StuckTriggerType type, ZandorItem& item)
{
    return {type, &item};
}

void Send(TestPetBoard& test, PetItemOp op, ZandorItem* from = nullptr, PetOperationData data = {})
{
    test.Board.Send(test.Pet(), {.Op = op, .InteractingItem = from, .Data = data});
}

} // namespace

// --- Projectiles

TEST(Projectiles, HitFromEveryRowOfTheMatch3Board)
{
    const std::pair<SwitcherSimulationValues, ZandorSimulationValues> settings[] = {
        {{}, {}}, {slowValues, slowPetValues}};
    for (const auto& [values, petValues] : settings)
    {
        TestPetBoard test("@ . . . . x . . .\n. . . . . . . . .", ZandorModeType::Save, {}, values,
                          petValues);
        for (int y = 0; y < 10; ++y)
        {
            const int health = test.Get<BoxPetItem>(5, 1).Health;
            // A piece from column 3 of the match-3 board arrives in column 5 of the pet board.
            // Health is read anew for each row, so each projectile has to take exactly one.
            test.Board.PieceRemoved({3, y}, GridColor::Red, false);
            test.Tick(40);
            EXPECT_EQ(test.Get<BoxPetItem>(5, 1).Health, health - 1) << "row " << y;
        }
    }
}

TEST(Projectiles, MayNotSkipRows)
{
    // Together with slowPetValues the same slow values are accepted above; with the pet board's
    // defaults they are refused. The two sets have to be changed together.
    EXPECT_THROW(ZandorSimulationSettings(SwitcherSimulationSettings(slowValues), {}), Engine::ArgumentError);
}

TEST_F(PetBoard, ProjectilesStrikeTheFirstThingTheyMeet)
{
    constexpr GridCoordinate cell(5, 0);
    Dummy& below = Add(PetItemType::StickyTrap, cell, "trap");
    Dummy& above = Add(PetItemType::ParkActor, cell, "actor");
    Dummy& lowest = Add(PetItemType::Totem, cell, "totem");
    Add(PetItemType::SnakeBasket, cell, "basket");
    const auto fire = [&]
    {
        Test.Fire(GridColor::Red, 5);
        Test.Tick(30);
        return TakeHeard();
    };
    EXPECT_EQ(fire(), "totem1 ");
    lowest.IsHittable = false;
    EXPECT_EQ(fire(), "basket1 ") << "the next one on the path";
    // A copy, because each removal changes the cell's own list during the loop. Empty slots are
    // null.
    const auto items = Test.Grid.Get(cell)->PathItems;
    for (ZandorItem* item : items)
        if (item)
            Test.Board.RemoveItemFromGrid(*item);
    // Drops what the removals made the other items say, so that the next text holds hits alone.
    TakeHeard();
    EXPECT_EQ(fire(), "trap1 ");
    // The trap notes the hit and then refuses it, and the projectile passes the actor above in the
    // same cell without striking it.
    below.TakesHits = false;
    EXPECT_EQ(fire(), "trap1 ") << "flies on";
    Test.Board.RemoveItemFromGrid(below);

    Test.Fire(GridColor::Red, 5);
    Test.Tick(8);
    EXPECT_EQ(TakeHeard(), "") << "what hangs above is struck six ticks after its cell was reached";
    Test.Tick(1);
    EXPECT_EQ(TakeHeard(), "actor1 ");
    above.IsHittable = false;
    EXPECT_EQ(fire(), "");
}

TEST_F(PetBoard, TellsOnceThatTheLastProjectileHasEnded)
{
    int idle = 0;
    const auto connection = Test.Board.GetProjectileManager().OnIdle.Connect([&] { ++idle; });
    Test.Fire(GridColor::Red, 1, 2);
    Test.Tick(30);
    EXPECT_EQ(idle, 1);
    Test.Board.GetProjectileManager().DisableProjectileSpawn();
    Test.Fire(GridColor::Red, 1);
    EXPECT_TRUE(Test.Board.GetProjectileManager().IsIdle());
}

// --- Cells

TEST(PetGrid, HasRoomForNineColumnsAndFourRows)
{
    const struct
    {
        int Width, Height;
        const char* Wrong;
    } cases[] = {
        {9, 4, ""}, {10, 4, "petWidth"}, {9, 5, "petHeight"}, {0, 1, "petWidth"}, {1, 0, "petHeight"}};
    for (const auto& [width, height, wrong] : cases)
        try
        {
            PetGrid grid(width, height);
            EXPECT_STREQ(wrong, "") << width << " x " << height;
            EXPECT_FALSE(grid.Get(-1, 0) || grid.Get(width, 0) || grid.Get(0, height));
        }
        catch (const Engine::ArgumentError& error)
        {
            EXPECT_EQ(error.Parameter, wrong);
        }
}

TEST(PetGrid, IsWrittenAsItWasRead)
{
    PetItemFactory items;
    const PetGridData data = Testing::PetGridFromPicture(". sR^xB=5k . XX XX\n. . . . .");
    const PetGrid grid = BuildPetGrid(data, items);
    PetItemFactory others;
    const PetGrid again = BuildPetGrid(FromPetGrid(grid), others);
    EXPECT_EQ(Testing::Draw(again), Testing::Draw(grid));
    EXPECT_EQ(again.Get(1, 1)->PathItems[0]->Config, PetItemConfig::Value0);
}

TEST(PetGrid, HasThePetsWholeWay)
{
    // A grid alone may be smaller, but the pet walks along row 1 to the last of nine columns. So
    // one row of nine is refused, and so are two rows of five.
    EXPECT_THROW(TestPetBoard(". . . . . . . . ."), Engine::ArgumentError);
    EXPECT_THROW(TestPetBoard(". . . . .\n. . . . ."), Engine::ArgumentError);
}

TEST_F(PetBoard, AStackComesDown)
{
    constexpr GridCoordinate cell(5, 2);
    Dummy& hole = Add(PetItemType::MoleHole, cell, "hole");
    Dummy& a = Add(PetItemType::Totem, cell, "a");
    Dummy& b = Add(PetItemType::Totem, cell, "b");
    Dummy& c = Add(PetItemType::Totem, cell, "c");
    // After each removal the item now lowest on the path is told, even if it did not move: c came
    // off the top, yet a hears of it. Once the path is empty, the item below is told instead.
    Test.Board.RemoveItemFromGrid(c);
    EXPECT_EQ(TakeHeard(), "a down ");
    Test.Board.RemoveItemFromGrid(a);
    EXPECT_EQ(TakeHeard(), "b down ");
    Test.Board.RemoveItemFromGrid(b);
    EXPECT_EQ(TakeHeard(), "hole open ");
    EXPECT_EQ(Test.Grid.Get(cell)->Below, &hole);
}

TEST(PetGrid, LaysATrapOpenWhenItComesDownToTheGround)
{
    TestPetBoard test("@ x . . x=5tx . . . .\n. . . . . . . . .");
    EXPECT_EQ(Testing::DrawPetCell(*test.Grid.Get(4, 1)), "x3t10x20");
    // The drawing lists the path from the ground up, so damage of 3 uses up the first box. The
    // trap then leaves the path for the place below, written after the underscore, and the box
    // with 20 takes slot 0.
    test.Board.Send(test.Get<BoxPetItem>(4, 1), {.Op = PetItemOp::Damage, .Data = 3});
    EXPECT_EQ(Testing::DrawPetCell(*test.Grid.Get(4, 1)), "x20_t10");
    EXPECT_EQ(test.Grid.Get(4, 1)->GetIndexFromItem(test.Get<BoxPetItem>(4, 1)), 0);
}

// Only one can lie open; the other would stay on the path for ever.
TEST(PetGrid, HasOneTrapInAStack)
{
    // In the first board trap and hole share the path, in the second the hole already lies below.
    // The variable needs its name: TestPetBoard(board) as a statement would declare a new variable
    // called board.
    for (const char* board :
         {"@ . xth . . . . . .\n. . . . . . . . .", "@ . xt_h . . . . . .\n. . . . . . . . ."})
        EXPECT_THROW(TestPetBoard test(board), Engine::ArgumentError) << board;
}

TEST_F(PetBoard, PowerUpsReachWhatTheirKindReaches)
{
    constexpr GridCoordinate cell(5, 2);
    // It keeps the lowest slot but is marked Removed, so hits have to pass over it. With
    // BottomOnly, a is therefore the one that is struck.
    Dummy& gone = Add(PetItemType::Totem, cell, "gone");
    gone.SetState(PetItemState::Removed);
    Add(PetItemType::Totem, cell, "a");
    Add(PetItemType::Totem, cell, "b");
    Add(PetItemType::ParkActor, cell, "above");
    Add(PetItemType::StickyTrap, cell, "below");
    GridItem source(GridItemType::Bomb, GridItemConfig::Default, GridColor::None);
    const auto deal = [&](PetHit hit, GridCoordinate at)
    {
        int harmed = 0;
        Test.Board.GetInteractionContext().DealDamageToCell(at, hit, source, [&] { ++harmed; });
        return TakeHeard() + std::to_string(harmed);
    };
    EXPECT_EQ(deal({.Damage = 5}, cell), "a5 b5 2");
    EXPECT_EQ(deal({.Damage = 5, .BottomOnly = true}, cell), "a5 1");
    EXPECT_EQ(deal({.Damage = 5, .AffectAll = true}, cell), "a5 b5 above5 below5 4");
    EXPECT_EQ(deal({.Damage = 5}, {9, 2}), "0") << "outside the board";
}

TEST_F(PetBoard, ItemsAreWalkedInTheOrderOfTheirPlaces)
{
    PetItemCache cache;
    std::vector<Dummy*> items;
    for (const char* name : {"a", "b", "c", "d", "e"})
        items.push_back(&Test.Items.Make<Dummy>(PetItemType::Totem, Heard, name));
    for (int i = 0; i < 3; ++i)
        cache.Add(*items[i], {i, 0});
    // This frees places 0 and 2. The one freed last is filled first, so d goes to 2 and e to 0,
    // and the walk gives e, b, d.
    cache.Remove(*items[0]);
    cache.Remove(*items[2]);
    cache.Add(*items[3], {3, 0});
    cache.Add(*items[4], {4, 0});
    EXPECT_EQ(cache.GetItems(), (std::vector<ZandorItem*>{items[4], items[1], items[3]}));
    EXPECT_THROW(cache.Add(*items[1], {0, 0}), Engine::ArgumentError);
}

// --- Items of several cells

TEST(BigItems, AreHitOnceWhateverPartIsHit)
{
    TestPetBoard test("@ . XX XX . . . . .\n. . . . . . . . .");
    auto& parent = test.Get<BigBoxPetItem>(2, 0 + 1);
    // A big box fills two slots in each of two columns. Children holds the three other parts
    // without the parent, unlike the blocks of the match-3 board.
    ASSERT_EQ(parent.Children.size(), 3u);
    int health = BigBoxPetItem::MaxHealth;
    for (const GridCoordinate cell : {GridCoordinate(2, 1), GridCoordinate(3, 1)})
        for (int slot = 0; slot < 2; ++slot)
        {
            test.Board.Send(*test.Grid.Get(cell)->PathItems[slot], {.Op = PetItemOp::Damage, .Data = 1});
            EXPECT_EQ(parent.Health, --health);
        }
}

TEST(BigItems, AreHeadedByTheirLeftPartAfterTheMirror)
{
    PetItemFactory items;
    PetGrid grid = BuildPetGrid(Testing::PetGridFromPicture(". . XX XX . . . . ."), items);
    // Column x becomes 8 - x, so 2 and 3 become 6 and 5. The part that was on the left now stands
    // on the right, and the one at column 5 has to take over as parent and list the others.
    grid.InverseForEoC();
    const auto* parent = dynamic_cast<MultiZandorItem*>(grid.Get(5, 0)->PathItems[0]);
    ASSERT_TRUE(parent && !parent->IsChild());
    EXPECT_EQ(parent->GetCoordinate(), GridCoordinate(5, 0));
    EXPECT_EQ(parent->Children,
              (std::vector<MultiZandorItem*>{dynamic_cast<MultiZandorItem*>(grid.Get(6, 0)->PathItems[1]),
                                             dynamic_cast<MultiZandorItem*>(grid.Get(5, 0)->PathItems[1]),
                                             dynamic_cast<MultiZandorItem*>(grid.Get(6, 0)->PathItems[0])}));
}

// --- Waits

TEST_F(PetBoard, WaitsEndWithTheTickUntilThePetIsInItsGoal)
{
    // A coroutine keeps its parameters but not the captures of its lambda. So wait is taken by
    // value, and noteAfter has to outlive the tasks that it starts.
    const auto noteAfter = [this](auto wait, const char* note) -> Engine::Task<>
    {
        co_await wait();
        Heard += note;
    };
    const auto now = noteAfter([&] { return Test.Board.WaitUntil([] { return true; }); }, "now ");
    EXPECT_EQ(TakeHeard(), "now ");
    // A wait for 0 ticks does not end at once but with the next tick, and even after the wait for
    // 1.
    const auto none = noteAfter([&] { return Test.Board.WaitForTicks(0); }, "0 ");
    const auto one = noteAfter([&] { return Test.Board.WaitForTicks(1); }, "1 ");
    const auto two = noteAfter([&] { return Test.Board.WaitFor(0.1f); }, "2 ");
    EXPECT_FALSE(Test.Board.IsIdle());
    EXPECT_TRUE(Test.Board.IsIdleIgnorePending());
    Test.Tick();
    EXPECT_EQ(TakeHeard(), "1 0 ");
    // Cuts off the wait that is still open: ticks go on, but its note is not heard any more.
    Test.Board.GetPlayerPetManager().GoalReached();
    Test.Tick(5);
    EXPECT_EQ(TakeHeard(), "");
}

// --- Turns

TEST_F(PetBoard, ActsWhenAllThatTheMoveSentHasArrived)
{
    Add(PetItemType::Totem, {3, 2}, "high");
    Add(PetItemType::Totem, {7, 0}, "right");
    Add(PetItemType::Totem, {6, 0}, "left");
    Test.Move(GridColor::Red, 1);
    // Items get ready in the order in which they were added but act by place, the lowest row first
    // and from left to right within it: (6, 0), (7, 0), (3, 2).
    EXPECT_EQ(TakeHeard(), "high ready right ready left ready ");
    Test.Tick(3);
    EXPECT_EQ(TakeHeard(), "");
    Test.Tick(3);
    EXPECT_EQ(TakeHeard(), "left acts right acts high acts ");
}

TEST_F(PetBoard, ATurnThatGotNothingIsMadeUpForWithTheNext)
{
    Add(PetItemType::Totem, {3, 2}, "a");
    // Items act when projectiles arrive, and this input sends none, so the turn stays owed. The
    // arrival of the next move settles both, and the item acts twice.
    Test.Board.OnPlayerInput();
    Test.Tick(50);
    EXPECT_EQ(TakeHeard(), "a ready ");
    Test.Move(GridColor::Red, 1);
    Test.Tick(3);
    EXPECT_EQ(TakeHeard(), "a ready ");
    Test.Tick(3);
    EXPECT_EQ(TakeHeard(), "a acts a acts ");
    EXPECT_FALSE(Test.Board.GetPetInputHandler().HasIntent());
}

// --- The pet

TEST(Pet, WalksByItsRecords)
{
    // Ticks for walks of one to eight cells, not counting the one that sets out. It is not four
    // for each cell: five cells take 20, but six take 25.
    const int arrivals[] = {4, 8, 12, 16, 20, 25, 29, 33};
    for (int cells = 1; cells <= 8; ++cells)
    {
        TestPetBoard test(emptyBoard);
        // A box in the next cell ends the walk where it should; for eight cells the edge of the
        // board does.
        if (cells < 8)
            test.Board.CreateItemInGrid({cells + 1, 1}, test.Items.Create(PetItemType::WoodenBox));
        test.Tick(); // sets out
        int ticks = 0;
        while (test.Pet().Position != Engine::Vec2f{static_cast<float>(cells), 1} && ticks < 100)
        {
            test.Tick();
            ++ticks;
        }
        EXPECT_EQ(ticks, arrivals[cells - 1]) << cells << " cells";
    }
}

TEST(Pet, FleesToTheNextFreeCell)
{
    const struct
    {
        const char* Board;
        int Marked; // a column where something is about to come down
        int Target;
    } cases[] = {{". . . . x . . . .\n. . . . . . . . .", 3, 2},
                 {". . . . x . . . .\n. . . . . . . . .", -1, 3}};
    for (const auto& [board, marked, target] : cases)
    {
        TestPetBoard test(board);
        test.Tick(30);
        ASSERT_EQ(test.Pet().GetCoordinate(), GridCoordinate(3, 1));
        // Column -1 has no cell, so nothing is marked, and the pet stays in column 3 and flees for
        // just 1 tick. With its own cell marked it has to go to column 2, which takes 37.
        if (PetCell* cell = test.Grid.Get(marked, 1))
            cell->SetState(PetCellState::ToBeOccupied);
        std::string heard;
        Dummy claw(PetItemType::ClawObstacle, heard, "claw");
        Send(test, PetItemOp::Interact, &claw);
        int ticks = 0;
        while (test.Pet().GetCurrentState() == PetStateType::Flee && ticks < 100)
        {
            test.Tick();
            ++ticks;
        }
        EXPECT_EQ(test.Notes.back().What, "the pet looks Idle");
        EXPECT_EQ(test.Pet().GetCoordinate(), GridCoordinate(target, 1));
        EXPECT_EQ(ticks, target == 3 ? 1 : 37);
    }
}

TEST_F(PetBoard, ThePetGoesFreeWhenTheLastTrapLetsGo)
{
    Dummy& old = Add(PetItemType::SnakeBasket, {5, 2}, "a");
    Dummy& young = Add(PetItemType::MoleHole, {6, 2}, "b");
    Send(Test, PetItemOp::Stuck, &old, Hold(StuckTriggerType::Hypnotized, old));
    Send(Test, PetItemOp::Stuck, &young, Hold(StuckTriggerType::MoleStuck, young));
    // Opens the way, so that from here on just the two traps hold the pet.
    Test.Board.RemoveItemFromGrid(*Test.Grid.Get(1, 1)->PathItems[0]);
    Test.Tick(5);
    // Interact with the trigger that came with Stuck lets go of that one hold. The older hold
    // remains, and the pet takes on its look again.
    Send(Test, PetItemOp::Interact, &young, Hold(StuckTriggerType::MoleStuck, young));
    EXPECT_EQ(Test.Notes.back().What, "the pet looks Hypnotized");
    Test.Tick(5);
    EXPECT_EQ(Test.Pet().GetCurrentState(), PetStateType::Stuck);
    Send(Test, PetItemOp::Interact, &old, Hold(StuckTriggerType::Hypnotized, old));
    Test.Tick(5);
    EXPECT_EQ(Test.Pet().GetCurrentState(), PetStateType::Move);
}

TEST_F(PetBoard, SomeTrapsHoldThePetForTwoMoves)
{
    Dummy& standing = Add(PetItemType::SmokeBarrel, {5, 2}, "standing");
    // Made but not put on the board, like a barrel that is gone: its smoke ends with the second
    // move, while smoke from the barrel that still stands goes on.
    auto& broken = Test.Items.Make<Dummy>(PetItemType::SmokeBarrel, Heard, "broken");
    const struct
    {
        StuckTriggerType Type;
        ZandorItem* Item;
        bool EndsByItself;
    } cases[] = {{StuckTriggerType::Stunned, &standing, true},
                 {StuckTriggerType::Smoked, &broken, true},
                 {StuckTriggerType::Frozen, &broken, true},
                 {StuckTriggerType::Smoked, &standing, false}};
    for (const auto& [type, item, endsByItself] : cases)
    {
        const StuckTrigger hold = Hold(type, *item);
        Send(Test, PetItemOp::Stuck, item, hold);
        PlayerPetManager& pet = Test.Board.GetPlayerPetManager();
        pet.OnPlayerInput();
        EXPECT_TRUE(pet.GetStuckTrigger());
        pet.OnPlayerInput();
        EXPECT_EQ(pet.GetStuckTrigger() == nullptr, endsByItself) << static_cast<int>(type);
        // Lets go in any case, so that the next case starts with a free pet.
        Send(Test, PetItemOp::Interact, item, hold);
    }
}

TEST_F(PetBoard, ATrapWithoutATriggerHoldsThePetWhileItLiesBelow)
{
    Dummy& trap = Add(PetItemType::StickyTrap, {0, 1}, "trap");
    Test.Board.RemoveItemFromGrid(*Test.Grid.Get(1, 1)->PathItems[0]);
    // No trigger is sent, so none can be taken back later; the removal of the trap is what frees
    // the pet.
    Send(Test, PetItemOp::Stuck, &trap);
    Test.Tick(20);
    EXPECT_EQ(Test.Pet().GetCurrentState(), PetStateType::Stuck);
    EXPECT_FALSE(Test.Board.GetPlayerPetManager().CanPetMove());
    Test.Board.RemoveItemFromGrid(trap);
    Test.Tick(60);
    EXPECT_TRUE(Test.Board.GetPlayerPetManager().PetInGoal);
}

TEST(Pet, IsCarriedBackByAClaw)
{
    TestPetBoard test("@ . . . . x . . .\n. . . . . . . . .");
    std::string heard;
    Dummy claw(PetItemType::ClawPet, heard, "claw");
    claw.PlaceAt({3, 1});
    // A walk of four cells takes 1 tick to set out and 16 to arrive, so after 13 the pet is still
    // on its way.
    test.Tick(13);
    ASSERT_EQ(test.Pet().GetCurrentState(), PetStateType::Move);
    Send(test, PetItemOp::RelocatePet, &claw, Hold(StuckTriggerType::ClawGrip, claw));
    EXPECT_EQ(test.Pet().GetCoordinate(), GridCoordinate(3, 1));
    test.Tick();
    EXPECT_EQ(test.Pet().GetCoordinate(), test.Pet().StartPosition);
    EXPECT_EQ(test.Grid.Get(0, 1)->Pet, &test.Pet());
    EXPECT_TRUE(test.Board.GetPlayerPetManager().CanPetMove()) << "the level is not lost during the carry";
}

// --- Missiles

TEST(PetMissiles, ClearTheWayAndNeverFlyInVain)
{
    TestPetBoard test(". . x=5 . x . x=5 . .\n. . . . . . . . .");
    test.Tick(10);
    IPetInteractionContext& pet = test.Board.GetInteractionContext();
    std::string columns;
    std::vector<ZandorItem*> targets;
    for (int i = 0; i < 6; ++i)
    {
        // Each call books a missile against its target's health, though nothing is struck yet. A
        // box drawn x=5 has health 3 and needs one missile, a plain one has 20 and needs four, so
        // the boxes are used up after 1 + 4 + 1 calls.
        targets.push_back(pet.GetMissileTarget());
        columns += targets.back() ? std::to_string(targets.back()->GetCoordinate().X) : "-";
    }
    EXPECT_EQ(columns, "244446");
    EXPECT_FALSE(pet.GetMissileTarget());
    pet.ClearBookkeeping(*targets[1]);
    EXPECT_EQ(pet.GetMissileTarget(), targets[1]) << "one has turned away";
}

TEST(PetMissiles, CarryPowerUpsToWhereTheyDoMost)
{
    const struct
    {
        const char* Board;
        // The bomb goes to column 3, two columns from the boxes on either side, and the vertical
        // line to the stack of two in column 5. With three lone boxes far apart, both take the
        // leftmost.
        int Bomb, Vertical;
    } cases[] = {{". x . x . xx . . .\n. . . . . . . . .", 3, 5},
                 {". x . . x . . . x\n. . . . . . . . .", 1, 1}};
    for (const auto& [board, bomb, vertical] : cases)
    {
        TestPetBoard test(board);
        IPetInteractionContext& pet = test.Board.GetInteractionContext();
        EXPECT_EQ(pet.GetMissileTarget(GridItemType::Bomb)->GetCoordinate().X, bomb) << board;
        EXPECT_EQ(pet.GetMissileTarget(GridItemType::LineblastVertical)->GetCoordinate().X, vertical)
            << board;
    }
}

// --- Shields

TEST(Shields, CollectBeforeThePetFirst)
{
    MetaSettings settings;
    settings.Set(ShieldSettings{});
    const struct
    {
        // The nearest shield in the pet's column or ahead of it collects: column 2 from 0 and 2,
        // column 6 from 4. From 7 none is ahead, so the nearest one behind does, again 6.
        int PetColumn, Collector;
    } cases[] = {{4, 6}, {7, 6}, {2, 2}, {0, 2}};
    for (const auto& [petColumn, collector] : cases)
    {
        TestPetBoard test(". . sR^ . . . sR^ . .\n. x . . . . . . .\n. . . . . . . . .", ZandorModeType::Save,
                          settings);
        test.Pet().PlaceAt({petColumn, 1});
        // Both shields are red, so the blue piece changes nothing. The red one takes a single
        // health, 20 to 19, from one shield, and does so without a tick.
        test.Board.PieceRemoved({0, 5}, GridColor::Blue, false);
        test.Board.PieceRemoved({0, 5}, GridColor::Red, false);
        for (const int column : {2, 6})
            EXPECT_EQ(test.Get<BasicShieldPetItem>(column, 2).LogicHealth, column == collector ? 19 : 20)
                << "pet at " << petColumn;
    }
}

/*
 * Hits obstacles on small boards and checks what they lose, what they set off and what they leave
 * behind. Pictures give most boards, and items that a picture doesn't supply are put into the
 * level data before the level is built. Hits are sent to the simulation as process requests and
 * followed by ticks, or the board is left to settle. Results are read from the grid, from the
 * items' health, from their signals and from the notes.
 */
#include "engine/base/Log.h"
#include "switcher/TestLevel.h"
#include "switcher/items/AppleGridItem.h"
#include "switcher/items/BottleSpawnerGridItem.h"
#include "switcher/items/CurtainGridItem.h"
#include "switcher/items/FireworkGridItem.h"
#include "switcher/items/GrassSpawnerGridItem.h"
#include "switcher/items/MusicBoxGridItem.h"
#include "switcher/items/PetBoxGridItem.h"
#include "switcher/items/SnakeGridItem.h"
#include "switcher/items/SodaGridItem.h"
#include "switcher/items/ThrownItems.h"

#include <gtest/gtest.h>

#include <chrono>
#include <string>
#include <vector>

using namespace Vorsk::Switcher;
using Vorsk::Switcher::Testing::LevelFromPicture;
using Vorsk::Switcher::Testing::Picture;
using Vorsk::Switcher::Testing::TestLevel;

namespace
{

// Returns the cell's own slot by reference, so a caller that keeps it sees null as soon as the
// item has left. Overlay is asked first, then base, and everything else lies in the middle layer.
GridItem*& GetLayer(GridCell& cell, GridItemType type)
{
    if (HasItemAttribute(type, GridItemType::Overlay))
        return cell.Overlay;
    return HasItemAttribute(type, GridItemType::Base) ? cell.Base : cell.Item;
}

// Chooses the layer as GetLayer does, but in the level data, so it must be called before the level
// is built. Whatever the layer held is replaced.
void Put(LevelData& level, GridCoordinate at, GridItemData item)
{
    GridCellData& cell = level.Grid->Cells[at.GetIndex(level.Grid->Width)];
    if (HasItemAttribute(item.Type, GridItemType::Overlay))
        cell.Overlay = item;
    else if (HasItemAttribute(item.Type, GridItemType::Base))
        cell.Base = item;
    else
        cell.Item = item;
}

// A hit of its own, as an item of this type and colour causes it.
void Hit(TestLevel& level, GridCoordinate cell, GridItemOp op, GridItemType source = GridItemType::Piece,
         GridColor color = GridColor::Red)
{
    SwitcherSimulation& simulation = level.Level.Simulation;
    // The source is made by the factory and never placed on the grid. It only lends its type and
    // colour to the hit.
    GridItem& sourceItem = simulation.GetItemFactory().Create(source, color, GridItemConfig::Default);
    simulation.AddProcessRequest(cell, &sourceItem, cell, op, {});
    // The request is handled in this tick, so the direct effects of a hit can be checked as soon
    // as Hit returns.
    level.Tick();
}

} // namespace

// The hits come from a red source, so colour decides some cases: a red box of health 2 leaves
// after two matches beside it, a blue one stays. A direct hit wears down a blue box all the same.
TEST(Obstacles, LeaveAfterTheHitsThatTheyFeel)
{
    constexpr auto none = GridColor::None;
    constexpr auto hit = GridItemOp::Damage;
    constexpr auto match = GridItemOp::AdjacentDamage;
    constexpr auto piece = GridItemType::Piece;
    constexpr auto bomb = GridItemType::Bomb;
    // An obstacle that still stands is reported as 0 hits, a count that one that leaves can't
    // reach.
    constexpr int never = 0;
    const struct
    {
        GridItemData Item;
        GridItemOp Op;
        GridItemType Source;
        int Hits;
    } cases[] = {
        {{GridItemType::Box, none, GridItemConfig::Default}, match, piece, 1},
        {{GridItemType::Box, GridColor::Red, GridItemConfig::Health2}, match, piece, 2},
        {{GridItemType::Box, GridColor::Blue, GridItemConfig::Health2}, match, piece, never},
        {{GridItemType::Box, GridColor::Blue, GridItemConfig::Health3}, hit, piece, 3},
        {{GridItemType::Apple, none, GridItemConfig::Health2}, match, piece, 2},
        {{GridItemType::Stone, none, GridItemConfig::Health2}, hit, piece, 2},
        {{GridItemType::Stone, none, GridItemConfig::Default}, match, piece, never},
        {{GridItemType::Walnut, none, GridItemConfig::Default}, hit, bomb, 2},
        {{GridItemType::Walnut, none, GridItemConfig::Default}, match, piece, never},
        {{GridItemType::Mole, none, GridItemConfig::Default}, match, piece, 3},
        {{GridItemType::Cuckoo, none, GridItemConfig::Default}, hit, bomb, never},
        {{GridItemType::MusicBox, none, GridItemConfig::Default}, hit, bomb, never},
        {{GridItemType::Sand, none, GridItemConfig::Health2}, hit, piece, 2},
        {{GridItemType::Sand, none, GridItemConfig::Health2}, match, piece, never},
        {{GridItemType::Chain, none, GridItemConfig::Default}, hit, bomb, 2},
        {{GridItemType::Chain, none, GridItemConfig::Default}, hit, piece, never},
        {{GridItemType::Ice, none, GridItemConfig::Health2}, match, piece, 2},
        {{GridItemType::Cloud, none, GridItemConfig::Health1}, match, piece, 1},
        {{GridItemType::Butterfly, none, GridItemConfig::Default}, match, piece, 1},
        {{GridItemType::LadyBug, none, GridItemConfig::Default}, match, piece, 2},
        {{GridItemType::Curtain, GridColor::Red, GridItemConfig::Default}, hit, bomb, never},
        {{GridItemType::Soda, none, GridItemConfig::Default}, match, piece, 8},
        {{GridItemType::PetBox, none, GridItemConfig::Default}, hit, bomb, 5},
        {{GridItemType::PetBox, none, GridItemConfig::Default}, match, piece, never},
        {{GridItemType::GrassSpawner, none, GridItemConfig::Default}, match, piece, 5},
        {{GridItemType::Firework, none, GridItemConfig::Default}, hit, piece, 8},
    };
    for (const auto& [item, op, source, hits] : cases)
    {
        LevelData data = LevelFromPicture(". . .\n. . .\n. . .");
        const bool isBlock = HasItemAttribute(item.Type, GridItemType::MultiItem);
        // Large items need all cells of their block filled. The others stand in the corner alone.
        for (const GridCoordinate part : MultiGridItem::Block)
            if (isBlock || part == GridCoordinate(0, 0))
                Put(data, part, item);
        TestLevel level(std::move(data));
        GridItem*& place = GetLayer(*level.Level.Grid.Edit({0, 0}), item.Type);
        int count = 0;
        // The most that a case expects is 8, so ten hits without an end count as never.
        while (place && count < 10)
        {
            ++count;
            Hit(level, {0, 0}, op, source);
            // Settling between hits makes each one count for itself, also for items that need time
            // before they can be hit again.
            level.Settle();
        }
        EXPECT_EQ(place ? never : count, hits)
            << Engine::EnumName(item.Type) << (op == match ? " beside " : " hit by ")
            << Engine::EnumName(source);
    }
}

TEST(Obstacles, CountABlastOverTheirBlockOnceOrForEachCell)
{
    LevelData data = LevelFromPicture(R"(
        . . . . .
        q q . . .
        q q O . .
        . . . . .
        . . . . . )");
    for (const GridCoordinate part : MultiGridItem::Block)
        Put(data, GridCoordinate(3, 0) + part,
            {GridItemType::PetBox, GridColor::None, GridItemConfig::Default});
    TestLevel level(std::move(data));
    level.Level.Input.Tap({2, 2});
    level.Settle();
    // The blast reaches all four cells of both blocks. The soda loses one for each cell, 8 - 4 =
    // 4, while the pet box counts the whole blast once, 5 - 1 = 4.
    EXPECT_EQ(level.Get<SodaGridItem>({0, 2}).Health, 4);
    EXPECT_EQ(level.Get<PetBoxGridItem>({3, 0}).Health, 4);
}

TEST(Soda, TakesTheIceOnItAlong)
{
    TestLevel level("q! q\nq q");
    // All hits go to the lower left cell, while the ice lies on the upper left one. It still has
    // to leave with the soda.
    for (int i = 0; i < 8; ++i)
        Hit(level, {0, 0}, GridItemOp::Damage);
    level.Settle();
    EXPECT_EQ(level.Picture(), Picture(". .\n. ."));
}

TEST(Box, StandsForAWhileWhenItIsBroken)
{
    TestLevel level("R R . R\nY x B G");
    Hit(level, {1, 0}, GridItemOp::Damage);
    // Hit has already played one tick. The broken box keeps its place for 19 more, and goes with
    // the next.
    level.Tick(19);
    EXPECT_EQ(level.Picture(), Picture("R R . R\nY x B G"));
    level.Tick();
    // The red piece above hasn't begun to fall in the tick that removes the box.
    EXPECT_EQ(level.Picture(), Picture("R R . R\nY . B G"));
}

TEST(Cuckoo, FliesAwayFromTheFloor)
{
    const struct
    {
        const char* Rule;
        const char* Before;
        const char* After;
    } cases[] = {
        {"when it lands there", "Y\nc\nR", ".\n.\nY"},
        {"when the ice breaks that held it there", "Y\nR\nc!", ".\nY\nR"},
    };
    for (const auto& [rule, before, after] : cases)
    {
        TestLevel level(before);
        // Nothing may happen before the hit. In the second board the cuckoo is on the floor from
        // the start, and the ice alone holds it.
        level.Settle();
        EXPECT_EQ(level.Picture(), Picture(before)) << rule;
        // In the first board this removes the piece under the cuckoo, which then falls to the
        // floor. In the second it breaks the ice. Either way the pieces above close the gap.
        Hit(level, {0, 0}, GridItemOp::Damage);
        level.Settle();
        EXPECT_EQ(level.Picture(), Picture(after)) << rule;
    }
}

TEST(MusicBox, SwitchesAllOffWithTheLastNote)
{
    LevelData data = LevelFromPicture("R . . B");
    data.Config->Goals = {{GridItemType::MusicBox, GridColor::None, 3}};
    Put(data, {1, 0}, {GridItemType::MusicBox, GridColor::None, GridItemConfig::Default});
    Put(data, {2, 0}, {GridItemType::MusicBox, GridColor::None, GridItemConfig::Default});
    TestLevel level(std::move(data));
    std::string notes;
    std::vector<Engine::Connection> connections;
    for (const int x : {1, 2})
    {
        auto& box = level.Get<MusicBoxGridItem>({x, 0});
        connections.push_back(box.OnHit.Connect(
            [&]
            {
                notes += 'h';
                // The goal is counted down by the handler, as the simulation only reports the hit
                // here. The third hit brings it to zero.
                level.Level.Goals.TryDecrementGoal(GridItemType::MusicBox, GridColor::None);
            }));
        connections.push_back(box.OnStateFlip.Connect([&] { notes += 'f'; }));
    }
    // The hits alternate between the boxes: 1, 2, 1, 2, 1. The first three sound, then both boxes
    // flip, and the last two hits find them switched off.
    for (int i = 0; i < 5; ++i)
        Hit(level, {1 + i % 2, 0}, GridItemOp::AdjacentDamage);
    EXPECT_EQ(notes, "hhhff");
}

TEST(Firework, TakesMatchesOfAColourTwice)
{
    TestLevel level("p p\np p");
    auto& firework = level.Get<FireworkGridItem>({0, 0});
    for (int i = 0; i < 3; ++i)
        Hit(level, {1, 1}, GridItemOp::AdjacentDamage, GridItemType::Piece, GridColor::Green);
    // Each colour starts with 2. The third green match is lost, and nothing is taken from the
    // other colours.
    EXPECT_EQ(firework.ColorHealth, (std::array{2, 2, 0, 2}));
}

TEST(Firework, HitsTheWholeBoardWithItsLastRocket)
{
    TestLevel level(R"(
        R x . s~
        G! x! .~ a
        p p . c
        p p B Y )");
    // Four colours with two each make eight hits, so the last of them sends off the last rocket.
    for (int i = 0; i < 8; ++i)
        Hit(level, {0, 0}, GridItemOp::Damage);
    level.Tick(25);
    // The strike on the whole board takes its time: more than 25 ticks later the green piece
    // hasn't been removed.
    EXPECT_EQ(level.CountOf("removed Green"), 0);
    // One strike takes one layer from a cell. The green piece loses its ice and falls to the
    // floor, the box at (1, 2) loses its ice and stays, and the cell of the stone keeps its ~.
    level.Settle();
    // Ice and the stone took the hit for what they cover. The cuckoo was let down and flew away.
    EXPECT_EQ(level.Picture(), Picture(R"(
        . . . .~
        . x . .
        . . . .
        G . . . )"));
}

TEST(GrassSpawner, SpreadsOverItsSurroundings)
{
    LevelData data = LevelFromPicture(R"(
        R B R B R
        B . . R B
        R . . B R
        B R # R B
        R B R B R )");
    // The block covers (1, 2) to (2, 3), the four cells left empty in the picture.
    for (const GridCoordinate part : MultiGridItem::Block)
        Put(data, GridCoordinate(1, 2) + part,
            {GridItemType::GrassSpawner, GridColor::None, GridItemConfig::Default});
    Put(data, {0, 1}, {GridItemType::MusicBox, GridColor::None, GridItemConfig::Default});
    TestLevel level(std::move(data));
    // The spawner takes five hits, as in the table above, and spreads its grass with the last.
    for (int i = 0; i < 5; ++i)
        Hit(level, {2, 3}, GridItemOp::Damage);
    level.Settle();
    for (int y = 0; y < 5; ++y)
        for (int x = 0; x < 5; ++x)
        {
            // The block and one cell around it: columns 0 to 3 and rows 1 to 4. The board ends at
            // row 4, and column 4 and row 0 are out of reach.
            const bool isNear = x <= 3 && y >= 1;
            // The hole at (2, 1) and the music box at (0, 1) take no grass.
            const bool takesGrass = !(x == 2 && y == 1) && !(x == 0 && y == 1);
            EXPECT_EQ(level.Level.Grid.Get(x, y)->Base != nullptr, isNear && takesGrass) << x << ", " << y;
        }
}

TEST(Snake, LosesASegmentForEveryActionAndTheHeadWithTheLast)
{
    constexpr std::string_view shapes[] = {"head", "corner", "straight", "straight"};
    LevelData data = LevelFromPicture(". .\n. .\n. .");
    // The configs name the sides on which a segment joins its neighbours. The head opens to the
    // right, the corner leads from left to up, and two straight pieces go on upwards.
    Put(data, {0, 0}, {GridItemType::Snake, GridColor::None, GridItemConfig::EndRight});
    Put(data, {1, 0}, {GridItemType::Snake, GridColor::None, GridItemConfig::LeftUp});
    Put(data, {1, 1}, {GridItemType::Snake, GridColor::None, GridItemConfig::UpDown});
    Put(data, {1, 2}, {GridItemType::Snake, GridColor::None, GridItemConfig::UpDown});
    TestLevel level(std::move(data));
    SwitcherSimulation& simulation = level.Level.Simulation;
    auto& head = level.Get<SnakeGridItem>({0, 0});
    std::string turns;
    const auto turn =
        head.RotateHead.Connect([&](GridDirection direction) { turns += Engine::EnumName(direction); });

    // One action that reaches three cells.
    simulation.BumpCurrentProcessIndex();
    // Keeping the index that was just raised marks the three requests as one action, so they cost
    // the snake a single segment.
    for (const GridCoordinate cell : {GridCoordinate(0, 0), {1, 0}, {1, 1}})
        simulation.AddProcessRequest(cell, nullptr, cell, GridItemOp::Damage, {.KeepLastIndex = true});
    level.Tick();
    EXPECT_EQ(head.HealthLeft(), 3);
    EXPECT_EQ(level.CountOf("removed Snake"), 1);
    Hit(level, {0, 0}, GridItemOp::AdjacentDamage);
    EXPECT_EQ(head.HealthLeft(), 1) << "one has gone, one waits for its turn";
    Hit(level, {0, 0}, GridItemOp::AdjacentDamage);
    // Segments leave one after another. Seven ticks after the third action, the second segment
    // hasn't gone yet.
    level.Tick(7);
    EXPECT_EQ(level.CountOf("removed Snake"), 1);
    level.Settle();
    level.Tick(30);
    // Three actions clear four segments, because the head goes along with the last of the others.
    EXPECT_EQ(level.CountOf("removed Snake"), static_cast<int>(std::size(shapes)));
    // The head turned once in all that time.
    EXPECT_EQ(turns, "Left");
}

TEST(Snake, LosesASegmentForEveryOfSeveralRaysAndMayWinTheLevelWithTheLast)
{
    LevelData data = LevelFromPicture(". B\n. G\n. B\n. G\n. B\n. G\n. B\n. G");
    data.Config->Moves = 1;
    data.Config->Goals = {{GridItemType::Snake, GridColor::None, 8}};
    for (int y = 0; y < 8; ++y)
        Put(data, {0, y},
            {GridItemType::Snake, GridColor::None, y == 0 ? GridItemConfig::EndUp : GridItemConfig::UpDown});
    TestLevel level(std::move(data));
    // Spends the only move without touching the board. From here on the level can be won just by
    // the segments that are still to leave.
    level.Level.Moves.MakeMove();
    // The one at the head arrives first, the one at the far end when that segment already waits to go.
    for (int y = 7; y >= 0; --y)
        level.Level.Simulation.AddProcessRequest({1, y}, nullptr, GridCoordinate(0, y), GridItemOp::Damage,
                                                 {});
    level.Tick(200);
    EXPECT_EQ(level.CountOf("removed Snake"), 8);
    // The loss has to wait while segments are still leaving, though no moves are left.
    EXPECT_EQ(level.CountOf("lost"), 0);
    EXPECT_EQ(level.CountOf("won"), 1);
}

TEST(BottleSpawner, ThrowsWhatTheGoalStillWants)
{
    const struct
    {
        int Wanted;
        int Thrown;
        // The spawner throws three bottles at a time, but not more than the goal still asks for.
        // With 2 wanted it throws 2 and switches off, and with 0 it throws none.
        bool IsSwitchedOff;
    } cases[] = {{10, 3, false}, {2, 2, true}, {0, 0, true}};
    for (const auto& [wanted, thrown, isSwitchedOff] : cases)
    {
        LevelData data = LevelFromPicture("R B R B\nY G . G\nR B R B");
        data.Config->Goals = {{GridItemType::Apple, GridColor::None, wanted}};
        Put(data, {2, 1}, {GridItemType::BottleSpawner, GridColor::None, GridItemConfig::Default});
        TestLevel level(std::move(data));
        auto& spawner = level.Get<BottleSpawnerGridItem>({2, 1});
        for (int i = 0; i < 4; ++i)
            Hit(level, {2, 1}, GridItemOp::AdjacentDamage);
        level.Tick(60);
        // The bottles that land are not noted as created, so they are counted in the picture.
        EXPECT_EQ(level.CountOf("created Apple"), 0);
        const std::string picture = level.Picture();
        EXPECT_EQ(std::ranges::count(picture, 'a'), thrown);
        EXPECT_EQ(spawner.Disabled, isSwitchedOff);
        // A spawner that stays on is ready for four more hits. One that is switched off stays at
        // 0.
        EXPECT_EQ(spawner.Health, isSwitchedOff ? 0 : 4);
    }
}

TEST(BottleSpawner, MayTakeTheLastMove)
{
    // The board would have settled long before its bottles land.
    LevelData data = LevelFromPicture("x R x .\nR Y R x");
    data.Config->Goals = {{GridItemType::Apple, GridColor::None, 10}};
    Put(data, {3, 1}, {GridItemType::BottleSpawner, GridColor::None, GridItemConfig::Default});
    TestLevel level(std::move(data));
    SwitcherSimulation& simulation = level.Level.Simulation;
    // With shuffling on, the board looks for possible moves when it settles. It must wait for the
    // bottles before it does.
    simulation.Shuffle().ShuffleEnabled = true;
    level.Note(simulation.NoMorePossibleMoves, [] { return std::string("no moves"); });
    for (int i = 0; i < 4; ++i)
        Hit(level, {3, 1}, GridItemOp::AdjacentDamage);
    level.Tick(60);
    // Four loose pieces lie among the boxes. Three of them give way to bottles, and the one left
    // can't make a match.
    EXPECT_EQ(std::ranges::count(level.Picture(), 'a'), 3);
    EXPECT_EQ(level.CountOf("no moves"), 1);
}

TEST(BottleSpawner, GivesUpWhereNoBottleCanLand)
{
    std::string errors;
    // Collects the text of whatever is logged, so the test sees both that the message comes and
    // that it comes once.
    const Engine::LogSink log([&](Engine::LogLevel, std::string_view text) { errors += text; });
    LevelData data = LevelFromPicture("x x\n. x");
    data.Config->Goals = {{GridItemType::Apple, GridColor::None, 1}};
    Put(data, {0, 0}, {GridItemType::BottleSpawner, GridColor::None, GridItemConfig::Default});
    TestLevel level(std::move(data));
    for (int i = 0; i < 4; ++i)
        Hit(level, {0, 0}, GridItemOp::AdjacentDamage);
    // Boxes and an empty cell offer no place to land, so the spawner keeps looking. It gives up
    // somewhere within the 200 ticks that follow these 9,900.
    level.Tick(9'900);
    EXPECT_EQ(errors, "");
    level.Tick(200);
    EXPECT_EQ(errors, "Timeout for BottleSpawner");
}

TEST(BottleSpawner, ThrowsIntoTheColumnThatItIsTold)
{
    LevelData data = LevelFromPicture("R B R B\nB R B R\nR B R B");
    data.Config->Goals = {{GridItemType::Apple, GridColor::None, 3}};
    Put(data, {0, 0}, {GridItemType::BottleSpawner, GridColor::None, GridItemConfig::Default});
    TestLevel level(std::move(data));
    SwitcherSimulation& simulation = level.Level.Simulation;
    const auto inColumn = [&] { return FindTargetInParentColumn(simulation, 2, {}); };
    // All three throws start before the first tick, so none has landed when the next one chooses.
    // They must still spread over the three cells of column 2.
    for (int i = 0; i < 3; ++i)
        simulation.Start(
            level.Get<BottleSpawnerGridItem>({0, 0}).SpawnAndMoveToCellPosition(inColumn, simulation));
    level.Tick(80);
    // The spawner has no letter of its own and is drawn as a question mark.
    EXPECT_EQ(level.Picture(), Picture("R B a B\nB R a R\n? B a B"));
}

TEST(SpawnFlight, TurnsToAnotherCellWhenItsOwnIsLost)
{
    TestLevel level("R B G");
    SwitcherSimulation& simulation = level.Level.Simulation;
    // Read anew whenever the flight asks for a target, so changing it later steers the flight.
    GridCoordinate proposed(2, 0);
    GridCoordinate landed = GridCoordinate::Null;
    std::vector<std::pair<GridCoordinate, int>> flights;
    simulation.Start(SpawnAndMoveToCellPosition(
        simulation,
        {.Spawner = *level.Level.Grid.GetItem({0, 0}),
         .Ticks = 9,
         .ValidCoord = [&] { return proposed; },
         .OnSpawn = [&](GridCoordinate target, int ticks) { flights.emplace_back(target, ticks); },
         .Land = [&](GridCoordinate target) -> Engine::Task<bool>
         {
             landed = target;
             co_return true;
         },
         .Snap = true}));
    level.Tick(4);
    // Takes away the item that the flight is heading for, after 4 of its 9 ticks.
    simulation.RemoveItemInstant(GridCoordinate(2, 0), false);
    proposed = {1, 0};
    level.Tick(10);
    // The new target gets the 3 ticks that are left, not another nine.
    EXPECT_EQ(flights, (std::vector<std::pair<GridCoordinate, int>>{{{2, 0}, 9}, {{1, 0}, 3}}));
    EXPECT_EQ(landed, GridCoordinate(1, 0));
}

TEST(BottleSpawner, BringsABottleWhereItIsThrown)
{
    for (const int wanted : {0, 1})
    {
        LevelData data = LevelFromPicture("R B R");
        data.Config->Goals = {{GridItemType::Apple, GridColor::None, wanted}};
        TestLevel level(std::move(data));
        SwitcherSimulation& simulation = level.Level.Simulation;
        // This spawner never stands on the board. The throw needs it only as the item that the
        // bottle comes from.
        GridItem& spawner = simulation.GetItemFactory().Create(GridItemType::BottleSpawner, GridColor::None,
                                                               GridItemConfig::Default);
        NormalMoveToCellPosition(simulation, FreeSpaceFindingMode::StoneThrow, 5, spawner,
                                 [](GridCoordinate, int) {});
        level.Tick(40);
        // The goal decides again: a bottle lands when one is wanted, and the row stays as it was
        // when none is.
        EXPECT_EQ(std::ranges::count(level.Picture(), 'a'), wanted);
    }
}

TEST(GrassSpawner, CountsWhereGrassCouldGrow)
{
    LevelData data = LevelFromPicture("R R R R\nR . . R\nR . . #\nR R R R");
    for (const GridCoordinate cell : {GridCoordinate(1, 1), {2, 1}, {1, 2}, {2, 2}})
        Put(data, cell, {GridItemType::GrassSpawner, GridColor::None, GridItemConfig::Default});
    Put(data, {0, 0}, {GridItemType::MusicBox, GridColor::None, GridItemConfig::Default});
    TestLevel level(std::move(data));
    // Of the 16 cells, the spawner's own four, the hole at (3, 1) and the music box at (0, 0)
    // don't count, which leaves 10.
    EXPECT_EQ(level.Get<GrassSpawnerGridItem>({1, 1}).CalculateGrassArea(level.Level.Grid), 10);
}

TEST(Curtain, OpensWhenItsCoverHasItsPieces)
{
    LevelData data = LevelFromPicture("B B R B\nR R G R");
    // The cover asks for four red pieces, the number that the swipe below lines up in the bottom
    // row.
    data.Config->LevelCoverList = {{0, GridColor::Red, 4}};
    for (const int x : {0, 1})
        Put(data, {x, 1}, {GridItemType::Curtain, GridColor::Red, GridItemConfig::Default});
    TestLevel level(std::move(data));
    level.Level.Simulation.PostViewInit();
    std::string counter;
    const auto count = dynamic_cast<CurtainGridItem&>(*level.Level.Grid.Get(0, 1)->Overlay)
                           .OnCounterSet.Connect([&](int amount) { counter += std::to_string(amount); });
    level.Level.Input.Swipe({2, 1}, {2, 0});
    level.Settle();
    // The pieces have been matched, but the curtain waits for a clock that ticks don't move.
    // Stepping it by 600 milliseconds opens both cells.
    EXPECT_TRUE(level.Level.Grid.Get(0, 1)->Overlay);
    level.Clock.Step(std::chrono::milliseconds(600));
    EXPECT_FALSE(level.Level.Grid.Get(0, 1)->Overlay);
    EXPECT_FALSE(level.Level.Grid.Get(1, 1)->Overlay);
    // All four pieces were already counted when the first of them arrived, so each arrival shows 0
    // and not 3, 2, 1, 0.
    EXPECT_EQ(counter, "0000") << "every piece shows what is missing when it arrives";
}

TEST(Ladybug, StaysWhereItsItemFallsUnderACover)
{
    for (const GridItemType cover :
         {GridItemType::Cloud, GridItemType::Ice, GridItemType::Chain, GridItemType::Curtain})
    {
        LevelData data = LevelFromPicture("R\n.");
        // The cover lies over the empty cell below, and the ladybug sits on the red piece above
        // it. When the piece falls, the overlay place in its new cell is taken, so the ladybug
        // can't go along.
        Put(data, {0, 0},
            {cover, GridColor::None,
             cover == GridItemType::Cloud ? GridItemConfig::Health1 : GridItemConfig::Default});
        Put(data, {0, 1}, {GridItemType::LadyBug, GridColor::None, GridItemConfig::Default});
        TestLevel level(std::move(data));
        level.Settle();
        const GridCell& below = *level.Level.Grid.Get(0, 0);
        const GridItem* ladybug = level.Level.Grid.Get(0, 1)->Overlay;
        EXPECT_TRUE(below.Item);
        // Both pointers are read below, so the test stops here if either is missing.
        ASSERT_TRUE(below.Overlay && ladybug) << Engine::EnumName(cover);
        EXPECT_EQ(below.Overlay->Type, cover);
        EXPECT_EQ(ladybug->Type, GridItemType::LadyBug);
        // Its drawn position must stay with its cell too, and not follow the piece down.
        EXPECT_EQ(ladybug->Position, Engine::Vec2f(0, 1));
    }
}

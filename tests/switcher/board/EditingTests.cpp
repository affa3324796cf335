/*
 * Checks the operations that change a board or the data of a level outside play: filling, placing,
 * resizing, spawners by column, meta settings and the limits of a new level. Several tests change
 * one object step by step, so their lines build on one another and have to keep their order.
 * Boards are compared as drawn text, with the top row first and row 0 last.
 */
#include "core/Random.h"
#include "engine/base/Json.h"
#include "switcher/board/BoardEditing.h"
#include "switcher/board/CyclingList.h"
#include "switcher/board/LevelEditing.h"
#include "switcher/board/PlainBoard.h"
#include "switcher/board/RandomFill.h"
#include "switcher/board/SwitcherSimulationSettings.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <variant>
#include <vector>

using namespace Vorsk::Switcher;
using testing::ElementsAre;
using Vorsk::Switcher::Testing::Draw;
using Vorsk::Switcher::Testing::PlainBoard;
using Vorsk::Switcher::Testing::PlainFactory;

TEST(BoardEditing, FillsAndPlaces)
{
    PlainFactory items;
    CellGrid grid(3, 2, 1);
    const std::vector<GridColor> colors{GridColor::Red, GridColor::Blue, GridColor::Green, GridColor::Yellow};
    CyclingList<GridColor> next(colors);
    // Asks for one cell at a time, from the bottom left and row by row: R B G, then Y, after which
    // the list of four starts again with R B.
    Fill(grid,
         [&]
         {
             return GridCell(GridCellType::Normal,
                             &items.Create(GridItemType::Piece, next.GetValue(), GridItemConfig::Default));
         });
    EXPECT_EQ(Draw(grid), "\nY R B\nR B G\n");

    SetNewPieceItem(grid, {0, 0}, GridColor::Green, items);
    SetNewGridItem(grid, {1, 0}, GridItemType::Bomb, GridColor::None, GridItemConfig::Default, items);
    // Sand goes beneath the piece, which stays: G becomes G~.
    SetBaseGridItem(grid, {2, 0}, GridItemType::Sand, GridColor::None, GridItemConfig::Health1, items);
    SetVoid(grid, {2, 1});
    EXPECT_EQ(Draw(grid), "\nY R #\nG O G~\n");
    EXPECT_EQ(grid.GetItem({1, 0})->Position, (Engine::Vec2f{1, 0}));

    EXPECT_THROW(CyclingList<int>(std::vector<int>()), Engine::ArgumentError);
}

TEST(BoardEditing, Resizes)
{
    // Resize adds or cuts columns at the right and rows at the top. ResizeFromLeft works on the
    // left side instead, so going from 3 to 2 drops R and Y, and it refuses the width the board
    // already has.
    const struct
    {
        int Width, Height;
        bool FromLeft;
        const char* Board; // or the parameter that is wrong
    } cases[] = {{4, 3, false, "\n. . . .\nR B G .\nY . x .\n"},
                 {2, 1, false, "\nY .\n"},
                 {2, 2, true, "\nB G\n. x\n"},
                 {3, 2, true, "newWidth"},
                 {10, 2, false, "newWidth"},
                 {3, 0, false, "newHeight"}};
    for (const auto& [width, height, fromLeft, expected] : cases)
    {
        PlainBoard board("R B G\nY . x");
        std::string result;
        try
        {
            fromLeft ? board.Grid.ResizeFromLeft(width, height) : board.Grid.Resize(width, height);
            result = Draw(board.Grid);
            // The grid holds as many rows again above the visible ones: height 3 gives 6.
            EXPECT_EQ(board.Grid.FullHeight(), 2 * height);
        }
        catch (const Engine::ArgumentError& error)
        {
            result = error.Parameter;
        }
        EXPECT_EQ(result, expected);
    }
}

TEST(BoardEditing, FillsAroundMissingCells)
{
    PlainFactory items;
    CellGrid grid(4, 4, 1);
    Fill(grid, [] { return GridCell(GridCellType::Normal); });
    Vorsk::Core::MersenneTwisterRandom random(25);
    RandomizeGrid(grid, {{0, 0}, {3, 3}}, 4, random, items);
    EXPECT_TRUE(grid.Get(0, 0)->IsVoid() && grid.Get(3, 3)->IsVoid());
    // 16 cells less the 2 listed as missing leave 14.
    EXPECT_EQ(GetItemsWhere(grid, [](const GridItem& item) { return item.IsPiece(); }).size(), 14u);
}

TEST(SpawnerGrid, ChangesByColumn)
{
    SpawnerGrid spawners(3, 9, 2);
    SpawnerItem bombs;
    bombs.SetColor(GridColor::Red, false);
    bombs.SetColor(GridColor::None, true);
    bombs.SetPowerUp(GridItemType::Bomb, true);
    // None adds nothing: the active power-ups below are Bomb alone, which sits at index 1.
    bombs.SetPowerUp(GridItemType::None, true);
    EXPECT_TRUE(!bombs.GetColor(GridColor::Red) && bombs.GetPowerUp(1));
    spawners.SetAtIndex(0, bombs, 4);
    spawners.RemoveAtIndex(1);
    EXPECT_EQ(spawners.GetAtIndex(0)->GetActivePowerUps(), std::vector{GridItemType::Bomb});
    EXPECT_EQ(spawners.GetAtIndex(1), nullptr);
    // Column 0 was set to 4, column 1 lost its spawner, and column 2 still has the top row of a
    // board 9 high, 9 - 1 = 8.
    EXPECT_THAT(spawners._spawnerYPositions, ElementsAre(4, SpawnerGrid::NoSpawner, 8));

    spawners._preplacedSpawns[2][0].type = GridItemType::Apple;
    // Entry 0 of column 2 survives the cut to height 1. With one entry a column, it is index 2 of
    // the flat list.
    spawners.ResizeExtraSpawn(1);
    EXPECT_EQ(spawners.GetCurrentPrePlacedHeight(), 1);
    EXPECT_EQ(spawners.GetAllSpawnableItems()[2].type, GridItemType::Apple);

    // Also brings back the spawner removed from column 1 and replaces the one with bombs in column
    // 0.
    spawners.AutoFillAllPositionsForTest(6);
    EXPECT_TRUE(spawners.GetAtIndex(1) && spawners.GetAtIndex(0)->GetActivePowerUps().empty());
    EXPECT_THAT(spawners._spawnerYPositions, ElementsAre(6, 6, 6));
}

TEST(MetaSettings, AreTypedByTheirKey)
{
    FixedClawSpawnerSettings queue;
    queue.TryInitialiseDummyData();
    // A second call adds nothing to a filled queue: still 8 entries, not 16.
    queue.TryInitialiseDummyData();
    EXPECT_EQ(queue.clawQueue.size(), 8u);
    EXPECT_EQ(queue.columns.back().index, 8);
    RandomClawSpawnerSettings choices;
    choices.TryInitialiseDummyData();
    EXPECT_EQ(choices.randomClawWeights.size(), 5u);

    MetaSettings settings;
    settings.Set(queue);
    settings.Set(choices);
    settings.Set(BarrelSettings{});
    settings.Set(ShieldSettings{{{2, 7}}});
    std::string types;
    // index() is the place of the type in the variant; a None key gives 0.
    for (const auto& [key, data] : settings)
        types += std::to_string(GetTypedObject(key, data).index()) + ' ';
    EXPECT_EQ(types, "3 4 1 2 ");
    EXPECT_EQ(GetTypedObject(MetaDataSettings::None, {}).index(), 0u);
    const auto shield = GetTypedObject(MetaDataSettings::Shield, settings.at(MetaDataSettings::Shield));
    EXPECT_EQ(std::get<ShieldSettings>(shield).colums.at(0).amount, 7);
}

TEST(LevelEditing, KeepsANewLevelInBounds)
{
    LevelConfigScriptableObject level;
    int changes = 0;
    const auto changed = level.ValueChanged.Connect([&changes] { ++changes; });
    level.ColorCount = 5;
    level.Width = 1;
    level.Height = 40;
    level.OnValidate();
    // 5 colours come down to 4, width 1 goes up to 2 and height 40 down to 11, while Moves was not
    // touched. The three corrections raise a single event.
    EXPECT_THAT((std::vector{level.ColorCount, level.Width, level.Height, level.Moves}),
                ElementsAre(4, 2, 11, 20));
    EXPECT_EQ(changes, 1);
}

TEST(GridCoordinate, SaysWhetherItIsAPlace)
{
    const std::string json = Engine::ToJson(std::vector{GridCoordinate(3, -1), GridCoordinate::Null});
    // A negative Y does not make a coordinate null: (3, -1) still has a value.
    EXPECT_EQ(json, R"([{"X":3,"Y":-1,"HasValue":true},{"X":-128,"Y":-128,"HasValue":false}])");
    EXPECT_THAT(Engine::FromJson<std::vector<GridCoordinate>>(json),
                ElementsAre(GridCoordinate(3, -1), GridCoordinate::Null));
}

TEST(SwitcherSimulationSettings, HaveDefaultsOfTheirOwn)
{
    const auto settings = SwitcherSimulationSettings::CreateDefault();
    EXPECT_THAT(
        (std::vector{settings.SwapDuration.Ticks, settings.RemoveCellDuration.Ticks,
                     settings.CellLandingDuration.Ticks, settings.FallDelayDuration.Ticks,
                     settings.ColorbombActivationDuration.Ticks, settings.ColorbombArmThreshold.Ticks}),
        ElementsAre(4, 4, 3, 2, 10, 6));
}

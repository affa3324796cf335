/*
 * Checks how level data becomes a board of linked items, such as curtain groups, blocks of four
 * and snakes, and how a board becomes data again. A test draws or fills a CellGridData, Board
 * builds the grid with the factory and runs PreSimulationAction on it, and Get reads the typed
 * items back. Coordinates count from the lower left corner, and cell data lies row by row at x +
 * width * y. The factory's refusals and the bomb patterns are checked without a board.
 */
#include "switcher/BoardPicture.h"
#include "switcher/board/ItemStore.h"
#include "switcher/board/MultiGridItem.h"
#include "switcher/items/BoardSetup.h"
#include "switcher/items/BombExplosionPatterns.h"
#include "switcher/items/CurtainGridItem.h"
#include "switcher/items/GridItemFactory.h"
#include "switcher/items/LevelBoard.h"
#include "switcher/items/SnakeGridItem.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <set>
#include <string>
#include <vector>

using namespace Vorsk::Switcher;

namespace
{

struct Board
{
    explicit Board(CellGridData data)
        : Grid(BuildBoard(data, Factory))
    {
        PreSimulationAction(Grid);
    }

    template <class T>
    T& Get(int x, int y)
    {
        // The overlay comes before the item beneath it, so a curtain is found first. The cell must
        // hold something, and a type other than T raises std::bad_cast.
        const GridCell& cell = *Grid.Get(x, y);
        return dynamic_cast<T&>(cell.Overlay ? *cell.Overlay : *cell.Item);
    }

    // Members are built from top to bottom, so the store has to stand before the factory that is
    // given it, and both before the grid, which the constructor builds with the factory.
    ItemStore Store;
    GridItemFactory Factory{Store};
    CellGrid Grid;
};

CellGridData EmptyBoard(int width, int height)
{
    return {width, height, height, std::vector<GridCellData>(width * height)};
}

// Letters name the segments: the sides that they join, or the side on which a head goes on.
CellGridData SnakeBoard(std::string_view picture)
{
    static const std::map<std::string, GridItemConfig> segments{
        {"^", GridItemConfig::EndUp},    {"v", GridItemConfig::EndDown},    {"<", GridItemConfig::EndLeft},
        {">", GridItemConfig::EndRight}, {"LU", GridItemConfig::LeftUp},    {"LD", GridItemConfig::LeftDown},
        {"RU", GridItemConfig::RightUp}, {"RD", GridItemConfig::RightDown}, {"LR", GridItemConfig::LeftRight},
        {"UD", GridItemConfig::UpDown}};
    // The bottom row comes first, so y is also the row on the board. The width is taken from that
    // row, and the index below needs all rows to be equally long. A word that is not in the map
    // leaves its cell empty.
    const auto rows = Testing::ReadRows(picture);
    CellGridData data = EmptyBoard(static_cast<int>(rows[0].size()), static_cast<int>(rows.size()));
    for (std::size_t y = 0; y < rows.size(); ++y)
        for (std::size_t x = 0; x < rows[y].size(); ++x)
            if (const auto segment = segments.find(rows[y][x]); segment != segments.end())
                data.Cells[x + y * rows[y].size()].Item =
                    GridItemData{GridItemType::Snake, GridColor::None, segment->second};
    return data;
}

} // namespace

TEST(GridItemFactory, RefusesWhatALevelCannotHold)
{
    const struct
    {
        GridItemType Type;
        GridColor Color;
        GridItemConfig Config;
        std::string Error;
    } cases[] = {
        {GridItemType::Piece, GridColor::Pink, GridItemConfig::Default,
         "Cannot create item with type 'Piece' and color 'Pink'."},
        {GridItemType::Coin, GridColor::None, GridItemConfig::Default,
         "Cannot create item with type 'Coin' and color 'None'."},
        {GridItemType(77), GridColor(9), GridItemConfig::Default,
         "Cannot create item with type '77' and color '9'."},
        {GridItemType::Box, GridColor::Red, GridItemConfig::Health8, "Invalid box config."},
        {GridItemType::Cloud, GridColor::None, GridItemConfig::Default, "Invalid Cloud config."},
        {GridItemType::Stone, GridColor::None, GridItemConfig::Health3,
         "Bad item configuration for stone: Health3"},
        {GridItemType::Sand, GridColor::None, GridItemConfig::Health3, "Invalid grass config Health3."},
    };
    ItemStore store;
    GridItemFactory factory(store);
    for (const auto& [type, color, config, error] : cases)
        try
        {
            factory.Create(type, color, config);
            ADD_FAILURE() << error;
        }
        catch (const std::exception& raised)
        {
            EXPECT_EQ(raised.what(), error);
        }
}

TEST(Curtains, FormGroupsOfOneColourWithACounterInTheMiddle)
{
    CellGridData data = EmptyBoard(6, 3);
    const auto hang = [&](int x, int y, GridColor color) {
        data.Cells[x + 6 * y].Overlay = GridItemData{GridItemType::Curtain, color, GridItemConfig::Default};
    };
    hang(0, 0, GridColor::Blue);
    for (int x = 2; x <= 4; ++x)
        for (int y = 1; y <= 2; ++y)
            hang(x, y, GridColor::Red);
    // It touches the red group at (4, 1), but a group has one colour, and the other blue curtain
    // is not next to it, so this is a third group.
    hang(5, 1, GridColor::Blue);

    Board board(data);
    EXPECT_EQ(board.Get<CurtainGridItem>(0, 0).Index, 0);
    EXPECT_EQ(board.Get<CurtainGridItem>(5, 1).Index, 2);
    for (int x = 2; x <= 4; ++x)
        for (int y = 1; y <= 2; ++y)
        {
            const auto& curtain = board.Get<CurtainGridItem>(x, y);
            EXPECT_EQ(curtain.Index, 1);
            // The middle of columns 2 to 4 is 3; the middle of rows 1 and 2 is 1.5, which goes
            // down to 1.
            EXPECT_EQ(curtain.CounterItem, x == 3 && y == 1) << x << ", " << y;
        }
    const auto& counter = board.Get<CurtainGridItem>(3, 1);
    // The dimension is the distance between the outermost cells, not their number: 4 - 2 = 2 and 2
    // - 1 = 1 for three by two curtains.
    EXPECT_EQ(counter.CurtainDimension, (Engine::Vec2f{2, 1}));
    EXPECT_EQ(counter.CenterPosition, (Engine::Vec2f{3, 1.5f}));
}

TEST(Blocks, LinkToTheirLowerLeftItem)
{
    Board board(*Testing::LevelFromPicture("q q q q .\nq q q q q").Grid);
    for (const int left : {0, 2})
    {
        auto& parent = board.Get<MultiGridItem>(left, 0);
        // The parent is its own first child, and the loop below shows that it is its own Parent
        // too, so a walk over Children reaches all four cells.
        EXPECT_EQ(parent.Children,
                  (std::vector<GridCoordinate>{{left, 0}, {left + 1, 0}, {left, 1}, {left + 1, 1}}));
        for (const GridCoordinate part : parent.Children)
            EXPECT_EQ(board.Get<MultiGridItem>(part.X, part.Y).Parent, &parent);
    }
    EXPECT_FALSE(board.Get<MultiGridItem>(4, 0).IsChild()) << "a quarter without a block stays alone";
}

TEST(Snakes, LinkFromTheHeadAroundCorners)
{
    Board board(SnakeBoard(R"(
        .  RD LD .
        >  LU UD ^
        .  .  UD UD )"));
    const auto& head = board.Get<SnakeGridItem>(0, 1);
    std::vector<GridCoordinate> body;
    for (const SnakeGridItem* segment = &head; segment; segment = segment->NextItem)
        body.push_back(ToGridCoord(segment->Position));
    // The sides lead on from the head: > goes right to LU, up to RD, right to LD and then down
    // through both UD.
    EXPECT_EQ(body, (std::vector<GridCoordinate>{{0, 1}, {1, 1}, {1, 2}, {2, 2}, {2, 1}, {2, 0}}));
    EXPECT_EQ(board.Get<SnakeGridItem>(2, 0).HealthLeft(), 6);
    EXPECT_EQ(board.Get<SnakeGridItem>(3, 1).SnakeIndex, 1);
    EXPECT_EQ(board.Get<SnakeGridItem>(3, 1).HealthLeft(), 1) << "a head that leads nowhere";
}

TEST(Snakes, ShareNoBody)
{
    Board board(SnakeBoard("> LR LR <"));
    // The first head takes both body segments, 1 + 2 = 3. The other head is not counted with them
    // and has just itself.
    EXPECT_EQ(board.Get<SnakeGridItem>(0, 0).HealthLeft(), 3);
    EXPECT_EQ(board.Get<SnakeGridItem>(3, 0).HealthLeft(), 1);
}

TEST(LevelBoard, CanBeWrittenBack)
{
    const CellGridData data = *Testing::LevelFromPicture("R x! #\nO~ q .").Grid;
    const CellGridData written = FromCellGrid(Board(data).Grid);
    EXPECT_EQ(Testing::Draw(Board(written).Grid), Testing::Draw(Board(data).Grid));
    EXPECT_EQ(written.ExtraHeight, data.ExtraHeight);
}

TEST(BombExplosionPatterns, CoverSquaresRingByRing)
{
    for (int distance = 2; distance <= 5; ++distance)
    {
        const auto ring = BombExplosionPatterns::Rings[distance - 1];
        const std::set<std::pair<int, int>> cells = [&]
        {
            std::set<std::pair<int, int>> all;
            for (const GridCoordinate cell : ring)
                all.emplace(cell.X, cell.Y);
            return all;
        }();
        // A square ring at distance d has (2d + 1)² - (2d - 1)² = 8d cells, such as 25 - 9 = 16
        // for d = 2. That many different cells, all exactly d away on the longer axis, leave no
        // hole in the ring.
        EXPECT_EQ(cells.size(), 8u * distance);
        EXPECT_EQ(ring.size(), cells.size());
        for (const auto& [x, y] : cells)
            EXPECT_EQ(std::max(std::abs(x), std::abs(y)), distance);
    }
}

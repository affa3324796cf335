#include "game/views/BoardLayout.h"

#include <gtest/gtest.h>

#include <utility>

namespace Vorsk::Game
{

namespace
{

using Engine::Vec2f;
using Switcher::GridCoordinate;

BoardLayout LayoutFor(Vec2f screen, int width, int height, bool isZandor = false)
{
    return BoardLayout::Fit({.Screen = screen, .CameraAspect = screen.x / screen.y}, width, height, isZandor);
}

void ExpectNear(Engine::Vec3f actual, float x, float y)
{
    EXPECT_NEAR(actual.x, x, 0.0006f);
    EXPECT_NEAR(actual.y, y, 0.0006f);
}

} // namespace

TEST(BoardLayout, FillsANarrowScreenAndCentresANarrowBoard)
{
    const BoardLayout full = LayoutFor({500, 1000}, 9, 9);
    EXPECT_NEAR(full.CellSize, 0.523128f, 1e-5f);
    EXPECT_NEAR(full.Pitch(), 0.528359f, 1e-5f);
    EXPECT_NEAR(full.GridStartPosition.x, -2.113436f, 1e-5f);
    EXPECT_NEAR(full.GridStartPosition.y, -2.113436f, 1e-5f);
    EXPECT_NEAR(LayoutFor({500, 1000}, 7, 9).GridStartPosition.x, -1.585077f, 1e-5f);
    EXPECT_NEAR(LayoutFor({500, 1000}, 5, 9).GridStartPosition.x, -1.056718f, 1e-5f);
}

TEST(BoardLayout, IsNoWiderOnATabletThanOnAPhone)
{
    EXPECT_NEAR(LayoutFor({750, 1000}, 9, 9).CellSize, LayoutFor({562.5f, 1000}, 9, 9).CellSize, 1e-5f);
}

TEST(BoardLayout, MovesHighBoardsDown)
{
    const std::pair<int, float> cases[] = {{1, 1}, {2, 1}, {5, 0.3333f}, {9, -0.5556f}, {11, -1}, {12, -1}};
    for (const auto& [height, y] : cases)
        EXPECT_NEAR(LayoutFor({540, 960}, 9, height).BoardPosition.y, y, 1e-4f) << height << " rows";
}

TEST(BoardLayout, TurnsTheBoardBelowAPetBoard)
{
    const BoardLayout layout = LayoutFor({1080, 2340}, 9, 9, true);
    ExpectNear(layout.GetWorldPosition(GridCoordinate(0, 0)), 1.951f, 0.679f);
    ExpectNear(layout.GetWorldPosition(GridCoordinate(8, 8)), -1.951f, -3.223f);
    ExpectNear(layout.GetPetGridWorldPosition({0, 0}), -1.951f, 1.262f);
}

TEST(BoardLayout, FindsTheCellOfAPlaceAndRoundsHalvesToEven)
{
    const BoardLayout layout = LayoutFor({540, 960}, 9, 9);
    const std::pair<float, int> cases[] = {{2.5f, 2}, {3.5f, 4}, {-0.5f, 0}, {-1.5f, -2}, {7.9f, 8}};
    for (const auto& [x, column] : cases)
        EXPECT_EQ(Switcher::ToGridCoord({x, 4}), GridCoordinate(column, 4));
    for (int y = -2; y < 11; ++y)
        EXPECT_EQ(layout.WorldToGridCoordinate(layout.GetWorldPosition(GridCoordinate(3, y))),
                  GridCoordinate(3, y));
}

} // namespace Vorsk::Game

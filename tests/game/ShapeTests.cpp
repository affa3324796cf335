/*
 * Opens one tall level, then resizes the window several times and checks after each change that
 * the board fits the width, fills most of it and stays clear of the boosters below.
 */
#include "engine/stage/Canvas.h"
#include "game/GameTest.h"
#include "game/hud/GameBottomBarView.h"
#include "game/hud/GameSwipeView.h"

namespace Vorsk::Game::Testing
{

// Also when the window changes in the middle of a level.
TEST_F(GameTest, ShowsTheWholeBoardInEveryWindow)
{
    flow.Stage.Screen.Size = flow.Stage.Screen.SafeMax = {420, 980};
    Open(111); // as high as boards are
    Step(90);  // until the boosters have come in
    const Switcher::CellGrid& grid = Simulation().Grid();
    const auto& booster = flow.Stage.Root()
                              .FindInTree<GameBottomBarView>()
                              ->boosters.front()
                              ->button->Owner()
                              .GetInTree<Engine::Image>();
    for (const Engine::Vec2f size : {Engine::Vec2f{360, 960}, {540, 960}, {1280, 720}, {420, 980}})
    {
        flow.Stage.Screen.Size = flow.Stage.Screen.SafeMax = size;
        // No step follows, so the layout has to be right as soon as the event returns.
        flow.Stage.Screen.Resized.Raise();
        const Engine::Vec2f first = ScreenAt({0, 0});
        const Engine::Vec2f last = ScreenAt({grid.Width() - 1, grid.Height() - 1});
        // Both points are centres of corner cells: with 7 columns and 300 pixels between them,
        // half a cell is 25.
        const float halfCell = (last.x - first.x) / static_cast<float>(grid.Width() - 1) / 2;
        EXPECT_GT(first.x, halfCell) << size.x;
        EXPECT_LT(last.x, size.x - halfCell) << size.x;
        // In a wide window the height sets the limit: 720 * 0.5625 is 405, so the centres must
        // span more than 324 pixels.
        EXPECT_GT((last.x - first.x) / std::min(size.x, size.y * 0.5625f), 0.8f) << "as large as possible";
        const Engine::Vec2f top = booster.Bounds().Max;
        EXPECT_GT(first.y - halfCell, Engine::Canvas::ToScreen(flow.Stage.Screen, top).y) << size.x;
        const auto& banner = *flow.Stage.Root().FindInTree<GameSwipeView>()->swapImg.front();
        EXPECT_GT(banner.Bounds().Min.x, size.x * flow.Stage.Screen.UnitsPerPixel()) << "not yet to be seen";
    }
}

} // namespace Vorsk::Game::Testing

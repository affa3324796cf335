#include "engine/stage/Object.h"
#include "game/GameTest.h"
#include "game/views/RippleController.h"
#include "game/views/ScreenShake.h"
#include "game/views/SharedViewContainer.h"
#include "switcher/BoardPicture.h"

namespace Vorsk::Game::Testing
{

namespace
{

using Switcher::GridCoordinate;

constexpr char fullBoard[] = R"(
    R G B Y R G B Y R
    B Y R G B Y R G B
    R G B Y R G B Y R
    B Y R G B Y R G B
    R G B Y R G B Y R
    B Y R G B Y R G B
    R G B Y R G B Y R
    B Y R G B Y R G B
    R G B Y R G B Y R )";

} // namespace

// How the board moves under the hands of the player.
class BoardMotion : public GameTest
{
protected:
    Engine::Object& VisualAt(GridCoordinate cell)
    {
        return *Board().Views.GetGridItemView(*Simulation().Grid().GetItem(cell))->ViewTransform;
    }
};

TEST_F(BoardMotion, ARipplePushesItemsAwayByTheirDistance)
{
    Open(Switcher::Testing::LevelFromPicture(fullBoard));
    RippleController ripples(Board(), flow.Settings);
    ripples.AddBombRipplePoint({4, 4});
    ripples.Update(0);
    ripples.Update(0.25f);
    EXPECT_NEAR(VisualAt({4, 7}).LocalPosition.y, 0.1568f, 1e-4f);
    EXPECT_NEAR(VisualAt({7, 8}).LocalPosition.x, 0.2268f / 2, 1e-4f);
    EXPECT_NEAR(VisualAt({7, 8}).LocalPosition.y, 0.2268f / 2, 1e-4f);
    EXPECT_EQ(VisualAt({6, 6}).LocalPosition, Engine::Vec3f()) << "What the bomb strikes stands still";
    ripples.Update(0.25f);
    EXPECT_EQ(VisualAt({4, 7}).LocalPosition, Engine::Vec3f());
}

TEST_F(BoardMotion, AShakeEndsWhereItBegan)
{
    Open(Switcher::Testing::LevelFromPicture(fullBoard));
    Engine::Object& board = Board().Owner();
    board.Get<ScreenShake>().SmallShake();
    Step(10);
    board.Get<ScreenShake>().BigShake();
    Step(2);
    EXPECT_NE(board.LocalPosition, Engine::Vec3f());
    Step(30);
    EXPECT_EQ(board.LocalPosition, Engine::Vec3f());
}

} // namespace Vorsk::Game::Testing

#include "game/GameTest.h"

namespace Vorsk::Game::Testing
{

// To look at.
TEST_F(GameTest, DISABLED_ShowsALevelInFiveShapes)
{
    for (const Engine::Vec2f size :
         {Engine::Vec2f{420, 980}, {540, 1170}, {540, 960}, {720, 960}, {1280, 720}})
    {
        flow.Stage.Screen.Size = flow.Stage.Screen.SafeMax = size;
        Open(10);
        Step(60);
        Show("level-" + std::to_string(int(size.x)) + "x" + std::to_string(int(size.y)));
    }
}

} // namespace Vorsk::Game::Testing

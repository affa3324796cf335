#include "engine/stage/GoldenPicture.h"
#include "game/GameTest.h"

#include <filesystem>

namespace Vorsk::Game::Testing
{

// Set moments of a level beside the pictures in golden/.
class Look : public GameTest
{
protected:
    void ExpectPicture(const std::string& name)
    {
        Engine::ExpectGolden(*Picture(),
                             std::filesystem::path(__FILE__).parent_path() / "golden" / (name + ".png"));
    }
};

TEST_F(Look, OfASwap)
{
    Open(1);
    Step(20);
    ExpectPicture("level");
    flow.Stage.Input.Press(0, ScreenAt({2, 1}));
    Step();
    flow.Stage.Input.Move(0, ScreenAt({3, 1}));
    Step(6);
    ExpectPicture("swap");
}

// What a player sees: the window's own loop, in real time.
TEST_F(Look, IsTheSameInTheWindow)
{
    flow.Start(1);
    while (!flow.Scene() || !Controller().IsActive() || Simulation().GetTick() < 15)
        ASSERT_TRUE(window->RunFrame(flow.Stage, *renderer));
    ExpectPicture("level");
}

TEST_F(Look, OfAWin)
{
    Open(1);
    while (!Controller().GoalsHandler().IsLevelCompleted())
        Controller().GoalsHandler().Decrement(Switcher::GridItemType::Piece, Switcher::GridColor::Red);
    Step(60);
    ExpectPicture("praise");
}

} // namespace Vorsk::Game::Testing

/*
 * Drives the console through keys, touches and buttons in a running game and checks its effect on
 * the game around it. F1 or three fingers open it, and while it is open the board takes no input.
 * The tests read its lines from the interface, so most of them step the game first to let the view
 * catch up.
 */
#include "core/Debug.h"
#include "developer/DeveloperAtPlay.h"
#include "engine/stage/interface/Image.h"

#include <gmock/gmock.h>

#include <chrono>

namespace Vorsk::Developer
{

using namespace std::chrono_literals;

class ConsoleAtPlay : public DeveloperAtPlay
{
protected:
    // Inactive lines are left out, as they aren't on the screen.
    std::vector<std::string> Lines()
    {
        std::vector<std::string> lines;
        for (const auto& line : Console()._consoleLog->Content->Owner().Children())
            if (line->IsActiveSelf())
                lines.push_back(line->GetInTree<Engine::Text>().Content);
        return lines;
    }
    // The pause goes onto the clock before the key is pressed. 100 ms is short enough for the
    // presses to count as fast ones.
    void Toggle(std::chrono::milliseconds pause = 100ms)
    {
        Game.Clock.Advance(pause);
        PressKey(SDLK_F1);
    }
};

TEST_F(ConsoleAtPlay, RunsWhatIsTyped)
{
    Toggle();
    Game.Step(2); // until the line has the focus
    // Removes what the game has logged so far, so that the lines can be counted exactly.
    Console().Clear();
    Type("Li");
    PressKey(SDLK_TAB);
    // The space comes from the view, ready for an argument; the console itself completes to the
    // bare name.
    EXPECT_EQ(Console()._input->Content(), "List ");
    PressKey(SDLK_RETURN);
    // The typed line and its answer. The answer is one entry in spite of its line breaks.
    ASSERT_EQ(Lines().size(), 2u);
    EXPECT_EQ(Lines()[0], "List ");
    EXPECT_THAT(Lines()[1], testing::StartsWith("List - List console commands\r\nClear - Clear console\r\n"));
    EXPECT_EQ(Console()._input->Content(), "");

    Type("List all");
    PressKey(SDLK_RETURN);
    Game.Step();
    // The error that the console throws ends up as a line in the log.
    EXPECT_EQ(Lines().back(), "List takes 0 words, not 1.");
    PressKey(SDLK_UP);
    EXPECT_EQ(Console()._input->Content(), "List all");

    Type("!"); // a phone's keyboard closes
    // Shown in one frame and gone in a later one: that change sends the line off, as Return does.
    // The step between is needed for the console to see the keyboard at all.
    Console().IsKeyboardShown = [] { return true; };
    Game.Step();
    EXPECT_EQ(Console()._input->Content(), "List all!");
    Console().IsKeyboardShown = [] { return false; };
    Game.Step(2);
    EXPECT_EQ(Console()._input->Content(), "");
    EXPECT_EQ(Lines().back(), "List takes 0 words, not 1.");
}

TEST_F(ConsoleAtPlay, BeginsTheLogAnewWhenItIsFull)
{
    Console().Clear();
    // A hundred lines just fit. The next one clears them and stands alone.
    for (int line = 1; line <= 100; ++line)
        Debug::Log(std::to_string(line));
    Game.Step();
    EXPECT_EQ(Lines().size(), 100u);
    Debug::LogError("The last straw");
    Game.Step();
    EXPECT_THAT(Lines(), testing::ElementsAre("The last straw"));
}

TEST_F(ConsoleAtPlay, QuitsAfterElevenFastToggles)
{
    for (int press = 0; press < 10; ++press)
        Toggle();
    // Ten are one too few, and after this wait they no longer count towards the next series.
    Game.Step(120);
    EXPECT_FALSE(Game.HasQuit);

    for (int press = 0; press < 11; ++press)
        Toggle();
    // An odd number of toggles would leave it open, but the eleventh closes it for good. The game
    // itself quits between 55 and 65 steps later.
    EXPECT_FALSE(Console().IsShown());
    Game.Step(55);
    EXPECT_FALSE(Game.HasQuit);
    Game.Step(10);
    EXPECT_TRUE(Game.HasQuit);
}

TEST_F(ConsoleAtPlay, OpensForThreeFingersAtOnce)
{
    Engine::Input& input = Game.Root->Stage().Input;
    // The steps follow each finger, so with 15 the third comes 30 steps after the first, which is
    // too late, and with 1 just two steps.
    const auto tap = [&](int frames)
    {
        for (int finger = 0; finger < 3; ++finger)
        {
            input.Press(finger, {100.0f + 50 * float(finger), 500});
            Game.Step(frames);
        }
        for (int finger = 0; finger < 3; ++finger)
            input.Lift(finger, {100.0f + 50 * float(finger), 500});
        Game.Step(30);
    };
    tap(15);
    EXPECT_FALSE(Console().IsShown());
    tap(1);
    EXPECT_TRUE(Console().IsShown());
}

TEST_F(ConsoleAtPlay, TakesTheFingersThatOpenItOffWhatLiesBeneath)
{
    ComeHomeAt(25);
    Engine::Input& input = Game.Root->Stage().Input;
    // The fingers lie on the play button of the home screen while they open the console.
    const Engine::Vec2f play = Game.PixelOf(Game.Home().Play);
    for (int finger = 0; finger < 3; ++finger)
        input.Press(finger, play);
    Game.Step(2);
    EXPECT_TRUE(Console().IsShown());
    // Closed again before the fingers lift, so nothing covers the button any more. It still must
    // not take the lift for a tap.
    Toggle();
    for (int finger = 0; finger < 3; ++finger)
        input.Lift(finger, play);
    Game.Step(60);
    EXPECT_FALSE(Game.Get<Shared::PlayPopupView>().IsShown());
}

TEST_F(ConsoleAtPlay, KeepsTheBoardAsItIsMeanwhile)
{
    OpenLevel();
    // A reference to the live flag, which shows each change without asking again.
    bool& isLocked = Board().Simulation().Input().InputLocked;
    Toggle();
    EXPECT_TRUE(isLocked);
    Toggle();
    EXPECT_FALSE(isLocked);
    // Closing restores the lock as it was at opening, so one set by another part of the game
    // stays.
    isLocked = true; // by somebody else
    Toggle();
    Toggle();
    EXPECT_TRUE(isLocked);
}

TEST_F(ConsoleAtPlay, LeavesTheBoardToWhoBuysMovesAfterIt)
{
    OpenLevel();
    Own(Shared::Consumable::Coin, 5000);
    // With a single move left, the next one brings up the offer to buy more while the console is
    // open.
    Board().Simulation().Moves().SetAmount(1);
    Move();
    Toggle();
    ASSERT_TRUE(WaitForView<Game::OutOfMovesView>());
    Toggle();
    Tap(*InLevel<Game::OutOfMovesView>().buyButton);
    Game.Step(120);
    const int moves = Board().Simulation().Moves().Amount();
    EXPECT_GT(moves, 0);
    // A falling number proves that the board takes input again, so closing the console hasn't left
    // an outdated lock behind.
    Move();
    EXPECT_TRUE(Game.StepUntil([&] { return Board().Simulation().Moves().Amount() < moves; }, 120));
}

TEST_F(ConsoleAtPlay, LeadsToTheOtherToolsByButtons)
{
    ComeHomeAt(25);
    Toggle();
    Tap(*Console()._toggleButton);
    std::vector<std::string> buttons;
    // Skips inactive buttons, so the list holds what the developer can press, in the order of the
    // tree.
    for (const auto* button :
         Console()._consoleUiContainer->AllInTree<Shared::ButtonView>(Engine::Inactive::Skip))
        buttons.push_back(button->buttonLabel->Content);
    EXPECT_THAT(buttons, testing::ElementsAre("Levels", "Report a bug", "Sounds"));
}

TEST_F(ConsoleAtPlay, ComesBackWhenABugReportFails)
{
    Toggle();
    // Switches from the text to the buttons.
    Tap(*Console()._toggleButton);
    const auto buttons = Console()._consoleUiContainer->AllInTree<Shared::ButtonView>(Engine::Inactive::Skip);
    const auto report = std::ranges::find(buttons, "Report a bug",
                                          [](const auto* button) { return button->buttonLabel->Content; });
    ASSERT_NE(report, buttons.end());
    // Once for the iterator and once for the pointer it leads to.
    Tap(**report);
    EXPECT_TRUE(Console().IsShown());
    EXPECT_THAT(Lines(), testing::Contains(testing::StartsWith("No bug card: ")));
    // Back at the text and not at the buttons, so that the reason for the failure can be read.
    EXPECT_TRUE(Console()._textConsole->IsActive());
}

} // namespace Vorsk::Developer

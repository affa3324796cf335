/*
 * Plays through the developers' list of levels: opens it from home, starts levels with chosen
 * boosters, streaks or the end-of-content show, and looks at what the level was given and where it
 * leads afterwards. Choices made in the list show up in LevelTesting and in the context among the
 * level's services. Scenes change between these steps, so the helpers look up the list, its
 * buttons and the level anew at each call.
 */
#include "LongRun.h"
#include "developer/DeveloperAtPlay.h"
#include "developer/levels/BoosterLevelsListPanel.h"
#include "developer/levels/LevelTesting.h"
#include "developer/levels/TestingUILevelButton.h"
#include "developer/levels/TestingUILevelsList.h"
#include "game/views/LoadedLevelContainer.h"
#include "levels/LevelRuntimeManager.h"

namespace Vorsk::Developer
{

using Shared::Consumable;

class LevelsList : public DeveloperAtPlay
{
protected:
    std::size_t LevelCount()
    {
        return static_cast<std::size_t>(Game.Get<Shared::LevelRuntimeManager>().GetNumberOfLevels());
    }
    void OpenList()
    {
        ComeHomeAt(25);
        PressKey(SDLK_F1);
        // The command is run by its full name rather than typed, between the two presses of F1.
        Tools.Services().Get<Console::GameConsole>().ExecuteButton("Vorsk.Developer.LevelsListOpener.Open");
        PressKey(SDLK_F1);
        WaitForList();
    }
    void WaitForList()
    {
        ASSERT_TRUE(Game.StepUntil(
            [this]
            {
                // The list must be found before its buttons are counted, since Levels() relies on
                // it. It is ready once it has a button for each level.
                const auto* list = Game.Root->Stage().Root().FindInTree<TestingUILevelsList>();
                return list && list->Owner().IsActive() && Levels().size() == LevelCount();
            }));
        Game.Step(2);
    }
    TestingUILevelsList& List() { return InLevel<TestingUILevelsList>(); }
    std::vector<TestingUILevelButton*> Levels()
    {
        return List().contentPanelPublished->Owner().AllInTree<TestingUILevelButton>();
    }
    const Shared::WorldToGameContext& Context()
    {
        // Works only while a level is open, as does Played(): both ask the services of that
        // level's game.
        return Scene()->Game().Services().Get<Shared::WorldToGameContext>();
    }
    const Switcher::LevelData& Played()
    {
        return Scene()->Game().Services().Get<Game::LoadedLevelContainer>().LevelData();
    }
    LevelTesting& Testing() { return Tools.Services().Get<LevelTesting>(); }
};

TEST_F(LevelsList, StartsALevelWithStreakAndBoostersAndComesBackAfterALoss)
{
    OpenList();
    // Index 2 is a streak of 2. It brings two win streak boosters into the level and is still set
    // after the loss.
    Tap(*List().streakButtons[2]);
    Tap(*List().boosterPanel->FetchBooster(Consumable::PreGameBooster2)->buttonView);
    // The second tap takes this booster back, so only the Bomb of PreGameBooster2 reaches the
    // level.
    Tap(*List().boosterPanel->FetchBooster(Consumable::PreGameBooster3)->buttonView);
    Tap(*List().boosterPanel->FetchBooster(Consumable::PreGameBooster3)->buttonView);
    // Scrolls halfway down to the level from the middle of the list. The position is noted before
    // the tap and must be the same when the list comes back.
    List().scrollRect->SetPosition({0, 0.5f});
    // A copy, because it is compared again long after the list's scene has gone.
    const std::optional<std::string> guid = Levels()[LevelCount() / 2]->levelData->LevelGuid;
    const auto& button = *Levels()[LevelCount() / 2]->button;
    const Engine::Vec2f before = List().scrollRect->Position();
    Tap(button);
    WaitForBoard();
    EXPECT_EQ(Played().LevelGuid, guid);
    EXPECT_EQ(Context().PreGameBoosters, std::set{Switcher::GridItemType::Bomb});
    EXPECT_EQ(Context().WinStreakBoosters.size(), 2u);
    EXPECT_FALSE(Context().EndOfContent);

    // With one move left, the next one uses up the last and brings the view that ends the level.
    Board().Simulation().Moves().SetAmount(1);
    Move();
    ASSERT_TRUE(WaitForView<Game::OutOfMovesView>());
    for (int page = 0; page < 3 && !Game.IsHome(); ++page) // it tells first what a loss takes
    {
        Tap(*InLevel<Game::OutOfMovesView>().EndButton);
        Game.Step(60);
    }
    ASSERT_TRUE(Game.IsHome());
    WaitForList();
    EXPECT_NEAR(List().scrollRect->Position().y, before.y, 0.001f);
    EXPECT_EQ(Testing().CurrentTestingStreak, 2);

    Tap(*List().closeButton);
    EXPECT_FALSE(List().Owner().IsActive());
    ASSERT_TRUE(Game.StepUntilHome());
    OpenPlayPopup();
    Tap(*View<Shared::PlayPopupView>().playButtonView);
    WaitForBoard();
    EXPECT_NE(Played().LevelGuid, guid); // the player's own level
}

TEST_F(LevelsList, GivesTheShowOnlyLevelsThatSuitIt)
{
    OpenList();
    Tap(*List().toggleEoC);
    EXPECT_TRUE(Testing().EndOfContentOn);
    const std::vector<TestingUILevelButton*> levels = Levels();
    EXPECT_FALSE(levels[0]->button->IsInteractable); // a lesson
    EXPECT_TRUE(levels[13]->button->IsInteractable);
    // Makes sure that the level has lesson steps; without them, finding no active tutorial below
    // would prove nothing.
    EXPECT_FALSE(levels[13]->levelData->TutorialConfig->TutorialSteps.empty());
    Tap(*levels[13]->button);
    WaitForBoard();
    EXPECT_TRUE(Context().EndOfContent);
    EXPECT_FALSE(Board().Simulation().Tutorial().IsTutorialActive()); // which teaches nothing
}

TEST_F(LevelsList, LeadsHomeFromAWonPetLevel)
{
    OpenList();
    // Leaves room below the former number of lives, so that a life wrongly given for the win would
    // show as well as one taken.
    View<Shared::LifeManager>().TakeLife();
    const int lives = View<Shared::LifeManager>().Life();
    // Calls the button's handler directly, so the level needn't be scrolled into view for a tap.
    Levels()[27]->OnLevelButtonPressed();
    WaitForBoard();
    ReachGoals();
    Game.TouchBoard({});
    ASSERT_TRUE(WaitForView<Game::WinScreenView>());
    Tap(*InLevel<Game::WinScreenView>().playButton);
    ASSERT_TRUE(Game.StepUntilHome());
    EXPECT_EQ(View<Shared::LifeManager>().Life(), lives);
    // After this win the list is gone from the tree, while after the loss in the first test it
    // opens again by itself.
    EXPECT_EQ(Game.Root->Stage().Root().FindInTree<TestingUILevelsList>(), nullptr);
}

TEST_F(LevelsList, KeepsAStreakOfThreeAtMost)
{
    OpenList();
    List().SetTestStreak(5);
    // Of the 5 asked for, 3 are kept, and the game's own level streak becomes one more: 3 + 1 = 4.
    EXPECT_EQ(Testing().CurrentTestingStreak, 3);
    EXPECT_EQ(View<Shared::ILevelProgressionManager>().LevelStreak(), 4);
}

// Every 35th, or each with SWITCHER_LONG_TESTS=1.
TEST_F(LevelsList, StartsEveryLevel)
{
    OpenList();
    // The short run takes indexes 0, 35, 70 and so on, which failures report as levels 1, 36 and
    // 71.
    for (std::size_t level = 0; level < LevelCount(); level += IsLongRun ? 1 : 35)
    {
        // Looked up in each round, since the buttons of the last round went with their scene.
        TestingUILevelButton& button = *Levels()[level];
        const std::optional<std::string> guid = button.levelData->LevelGuid;
        button.OnLevelButtonPressed();
        // Until the level has loaded there is no level scene, so that is asked before its board.
        ASSERT_TRUE(Game.StepUntil([this] { return Scene() && Board().IsActive(); })) << level + 1;
        EXPECT_EQ(Played().LevelGuid, guid) << level + 1;
        // Goes home without a win or a loss. The list then opens without another OpenList(), and
        // the next round waits for it to fill.
        Testing().ReturnsHome();
        const auto home = Game.Root->Scenes().LoadWorldAsync(nullptr);
        ASSERT_TRUE(Game.StepUntilIn("World"));
        WaitForList();
    }
}

} // namespace Vorsk::Developer

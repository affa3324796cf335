/*
 * These tests check what lies over and around the board: the bars with goals and boosters, the
 * notice of a shuffle, and the camera that closes in on a pet. They open levels of the game, call
 * the views directly or raise the events they listen to, and then compare positions, texts and
 * which objects are active. Whatever moves gets frames to finish in before it is measured.
 */
#include "engine/stage/Canvas.h"
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/Text.h"
#include "game/GameTest.h"
#include "game/hud/GameScreenView.h"
#include "game/hud/IrisCircleManager.h"
#include "people/pets/PetAnimator.h"
#include "people/pets/PetFactory.h"
#include "people/pets/PetView.h"

#include <vector>

namespace Vorsk::Game::Testing
{

using Shared::Consumable;
using Switcher::Goal;
using Switcher::GridColor;
using Switcher::GridItemType;

class OverTheBoard : public GameTest
{
protected:
    // A level that shows its bars.
    void OpenOn(Engine::Vec2f screen, int level)
    {
        // The size is set before the level opens, and the safe area is made to reach the upper
        // right corner of the screen.
        flow.Stage.Screen.Size = flow.Stage.Screen.SafeMax = screen;
        Open(level);
        Step(90);
    }

    // Looked up anew at each call, since a test may open several levels one after the other.
    GameScreenView& Hud() { return *flow.Stage.Root().FindInTree<GameScreenView>(); }
    TargetContainerView& Targets() { return *Hud().targetContainerView; }
};

TEST_F(OverTheBoard, FitsEveryShapeOfScreen)
{
    OpenOn({360, 840}, 15);
    ExpectPicture("phone-long");
    OpenOn({540, 960}, 15);
    ExpectPicture("phone-short");
    OpenOn({768, 1024}, 15);
    ExpectPicture("tablet");
}

// On a notch and above the bar of the system; a model that needs no correction.
TEST_F(OverTheBoard, LeavesNotchesFree)
{
    OpenOn({540, 960}, 10);
    const float top = Hud().topTransform->Owner().LocalPosition.y;
    const float bottom = Hud().bottomTransform->Owner().LocalPosition.y;
    EXPECT_EQ(top, 0);
    EXPECT_EQ(bottom, 0);

    flow.Stage.Screen.SafeMax.y = 960 - 70;
    flow.Stage.Screen.SafeMin.y = 20;
    // The fields were changed directly, so the event has to be raised for the bars to hear of it.
    flow.Stage.Screen.Resized.Raise();
    Step(30);
    // The layout has two units to a pixel here: the 70 pixels of the notch move the top bar down
    // by 140, and the 20 at the bottom move the lower bar up by 40.
    EXPECT_FLOAT_EQ(Hud().topTransform->Owner().LocalPosition.y, -140);
    EXPECT_FLOAT_EQ(Hud().bottomTransform->Owner().LocalPosition.y, 40);

    Hud().HideTopBar();
    Step(30);
    const float hidden = Hud().topTransform->Owner().LocalPosition.y;
    // A resize places the bars again, and must not bring back one that is hidden.
    flow.Stage.Screen.Resized.Raise();
    Step(30);
    EXPECT_EQ(Hud().topTransform->Owner().LocalPosition.y, hidden);
}

// Who finishes each ladder and saves his hammers has so many after some months.
TEST_F(OverTheBoard, CountsThousandsOfBoosters)
{
    Open(10);
    BoosterInGameItemView& hammer = *Hud().bottomBarView->boosters[0];
    hammer.SetAmount(2048);
    const Engine::Vec2f room = hammer.amount->Owner().Get<Engine::Rect>().Size();
    // Four letters are the four digits of 2048, laid out in the room that the label itself has.
    EXPECT_EQ(hammer.amount->Lay(room).Letters.size(), 4u) << "or it ends in dots";
}

TEST_F(OverTheBoard, ShowsEachNumberOfGoalsInItsOwnPlaces)
{
    Open(10);
    const std::vector<Goal> all{{GridItemType::Piece, GridColor::Red, 20},
                                {GridItemType::Piece, GridColor::Blue, 7},
                                {GridItemType::Box, GridColor::None, 0},
                                {GridItemType::Ice, GridColor::None, 3}};
    // There is a separate row of places for each number of goals. One goal stands in place 0, two
    // in 1 and 2, three in 3 to 5 and four in 6 to 9, so a row begins where the shorter ones end.
    constexpr std::size_t first[] = {0, 1, 3, 6};
    for (std::size_t count = 1; count <= all.size(); ++count)
    {
        Hud().SetupSwitcherGoalUI({all.begin(), all.begin() + std::ptrdiff_t(count)});
        for (std::size_t i = 0; i < Targets().targets.size(); ++i)
        {
            const GameTargetView& target = *Targets().targets[i];
            const bool isShown = i >= first[count - 1] && i < first[count - 1] + count;
            ASSERT_EQ(target.Owner().IsActive(), isShown) << count << " goals, place " << i;
            // A goal with nothing left is ticked from the start. With three goals that is the box
            // in place 3 + 2 = 5, with four goals the one in place 8.
            if (isShown)
                EXPECT_EQ(target.checkmark->IsActive(), all[i - first[count - 1]].Amount == 0);
        }
    }

    // The loop has ended with four goals, whose row begins at 6, so blue as the second goal stands
    // in place 7.
    const GameTargetView& blue = *Targets().targets[7];
    Hud().UpdateGoal(GridItemType::Piece, GridColor::Blue, -1);
    // A number below zero is shown as 0.
    EXPECT_EQ(blue.targetLabel->Content, "0");
    Hud().FinnishGoal(GridItemType::Piece, GridColor::Blue);
    EXPECT_TRUE(blue.checkmark->IsActive());
    // Setting up the goals again has to undo the finished state, in which the tick had taken over.
    Hud().SetupSwitcherGoalUI(all);
    EXPECT_TRUE(blue.targetLabel->IsEnabled());
    // No colour is given and two goals are pieces. The red one stands first, so its place is the
    // answer.
    EXPECT_EQ(Hud().GetTargetPos(GridItemType::Piece),
              Targets().targets[6]->targetIcon->Owner().WorldPosition());
}

TEST_F(OverTheBoard, TellsWhichBoostersThereAre)
{
    Open(10);
    struct Case
    {
        int Amount;
        bool IsLocked, IsFree, HasCount, CanAdd;
    };
    // The first entry has to name its type, as the type of the list cannot be deduced from bare
    // braces. Two of the amounts are special values and not numbers, and in each row exactly one
    // of the four signs is shown.
    for (const Case& shown : {Case{GameBottomBarView::Locked, true, false, false, false},
                              {GameBottomBarView::FirstIsFree, false, true, false, false},
                              {0, false, false, false, true},
                              {7, false, false, true, false}})
    {
        GameBottomBarView& bar = *Hud().bottomBarView;
        bar.SetBoosterAmount(Consumable::InGameBooster3, shown.Amount);
        const BoosterInGameItemView& button = bar.FetchBooster(Consumable::InGameBooster3);
        EXPECT_EQ(button.locked->IsActive(), shown.IsLocked) << shown.Amount;
        EXPECT_EQ(button.freeBanner->IsActive(), shown.IsFree) << shown.Amount;
        EXPECT_EQ(button.amountObject->IsActive(), shown.HasCount) << shown.Amount;
        EXPECT_EQ(button.addIcon->IsActive(), shown.CanAdd) << shown.Amount;
    }
    // A coin is no booster of the bar, and asking for it throws instead of giving back some other
    // button.
    EXPECT_THROW(Hud().bottomBarView->FetchBooster(Consumable::Coin), Engine::ArgumentOutOfRangeError);
}

TEST_F(OverTheBoard, SaysEachTimeThatTheBoardMixesItself)
{
    Open(10);
    const Engine::Object& notice = *Board().ShuffleNotice;
    // The second round shows that the notice can grow again after it has shrunk away. It has to be
    // large after half a second and gone a second later.
    for (int time = 0; time < 2; ++time)
    {
        Simulation().CommittedShuffle.Raise();
        Step(30);
        EXPECT_GT(notice.LocalScale.x, 0.9f);
        Step(60);
        EXPECT_LT(notice.LocalScale.x, 0.01f);
    }
}

TEST_F(OverTheBoard, ClosesThePictureRoundThePetAndOpensItAgain)
{
    Open(10);
    Step(60);
    Engine::Object& petBoard = *Board().Owner().FindPath("../PetBoard");
    const Shared::Online::PlayerPet dog{.type = Shared::Online::PetType::Dog};
    Shared::PetView& pet = *flow.Services().Get<Shared::PetFactory>().GetWorldPet(dog, petBoard);
    pet.Owner().LocalPosition = {1, 2, 0};
    auto& iris = Board().Owner().AddChild("Iris").Add<IrisCircleManager>();
    Engine::Camera& camera = *Board().Camera;
    // Both are copies, taken before the camera moves, because the camera itself is held by
    // reference and changes from here on.
    const Engine::Vec3f place = camera.Owner().WorldPosition();
    const float width = camera.Size * camera.Aspect();

    iris.Start(iris.IrisSequence(true));
    Step(60);
    EXPECT_NEAR(camera.Size, 2, 0.01f);
    EXPECT_NEAR(camera.Owner().WorldPosition().x, 0.9f, 0.01f);
    EXPECT_NEAR(camera.Owner().WorldPosition().y, 2.15f, 0.01f);
    Step(70);
    Show("iris");
    // The screen changes its shape while the picture is closed. To show the same width on a screen
    // of 1260 instead of 960 pixels in height, the camera's size has to end 1260 / 960 = 1.3125
    // times as large as it was, so going back to the old size would not do.
    flow.Stage.Screen.Size = {540, 1260};
    flow.Stage.Screen.Resized.Raise();
    iris.Start(iris.ReverseIrisSequence(false));
    Step(60);
    EXPECT_NEAR(camera.Size * camera.Aspect(), width, 0.01f) << "The whole board is seen.";
    // The camera also has to return to where it stood before it went to the pet.
    EXPECT_NEAR((camera.Owner().WorldPosition() - place).Length(), 0, 0.01f);
    EXPECT_EQ(pet.GetAnimator().Figure->Current()->Name, "Happy");
    Step(300);
    EXPECT_EQ(pet.GetAnimator().Figure->Current()->Name, "HappyIdle") << "It waits to be saved.";
}

} // namespace Vorsk::Game::Testing

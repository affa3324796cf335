/*
 * Checks the three helpers of the tutorial: an arrow that points at a target, an animated hand and
 * a text panel. Each test builds its view from a kit template on a canvas, once the fixture has
 * registered the components. The arrow test goes on to change the size of the screen and expects
 * the arrow to follow without a new call.
 */
#include "engine/base/Errors.h"
#include "engine/stage/Camera.h"
#include "ui/KitTest.h"
#include "ui/tutorial/ArrowPointerSystem.h"
#include "ui/tutorial/GameHandTutorialAnimator.h"
#include "ui/tutorial/Registration.h"
#include "ui/tutorial/TutorialPanelView.h"

namespace Vorsk::Shared
{

class TutorialTest : public KitTest
{
protected:
    TutorialTest() { AddTutorial(Components); }
};

TEST_F(TutorialTest, ArrowKeepsItsDistanceOnEveryScreen)
{
    Engine::Object& canvas = AddCanvas();
    auto& view = Make("kit/TutorialArrow", canvas).Get<TutorialArrowView>();
    ArrowPointerSystem arrow(view);
    Engine::Object& target = canvas.AddChild("Target");
    auto& area = target.Add<Engine::Rect>();
    area.AnchorMin = area.AnchorMax = {0.5f, 0}; // as a lower bar
    const auto& camera = Stage.Root().AddChild("Camera").Add<Engine::Camera>();
    // The expected pixels fit 100 * width / 1920, with the width counted as at most 9/16 of the
    // height. So 960 gives 50 and 1920 gives 100. The tablet's 1440 counts as 1920 * 9 / 16 =
    // 1080, which gives 56.25.
    arrow.ShowArrowPointerOnScreen(target, camera, {100, 0}, 90);
    // Two phones, and a tablet on which all is as large as on a phone of its height. It may be the same
    // phone, unfolded.
    for (const auto& [size, pixels] :
         {std::pair{Engine::Vec2f{960, 1920}, 50.0f}, std::pair{Engine::Vec2f{1920, 3840}, 100.0f},
          std::pair{Engine::Vec2f{1440, 1920}, 56.25f}})
    {
        Stage.Screen.Size = size;
        Stage.Screen.Resized.Raise();
        Wait(0.1f);
        EXPECT_TRUE(view.Owner().IsActive());
        // Positive, as the arrow stands to the left of its target.
        const float distance = target.WorldPosition().x - view.Owner().WorldPosition().x;
        EXPECT_NEAR(distance, pixels * Stage.Screen.UnitsPerPixel(), 0.01f);
        EXPECT_NEAR(view.Owner().WorldPosition().y, target.WorldPosition().y, 0.01f);
        EXPECT_EQ(view.Owner().LocalRotation.z, -90);
    }
    // The camera looks at the middle of the screen.
    arrow.ShowArrowPointerWorldToScreen(camera.Owner(), camera, {}, 0);
    EXPECT_NEAR(view.Owner().WorldPosition().x, canvas.WorldPosition().x, 0.01f);
    EXPECT_NEAR(view.Owner().WorldPosition().y, canvas.WorldPosition().y, 0.01f);
    arrow.HideArrowPointer();
    EXPECT_FALSE(view.Owner().IsActive());
    // Switched on behind the system's back. A second hide does nothing, since the system goes by
    // its own record.
    view.Owner().SetActive(true);
    arrow.HideArrowPointer();
    EXPECT_TRUE(view.Owner().IsActive()) << "it was hidden already";
}

TEST_F(TutorialTest, HandChangesItsMovementAtOnce)
{
    auto& hand = Make("kit/TutorialHand", AddCanvas()).Get<GameHandTutorialAnimator>();
    hand.PlayHandAnimation(TutorialHandAnimation::Up);
    Wait(0.1f);
    hand.PlayHandAnimation(TutorialHandAnimation::Tap);
    // The first movement is 0.1 seconds old and is replaced without being played to its end.
    EXPECT_EQ(hand.skeletonAnimation->Current()->Name, "Tap");
    EXPECT_TRUE(hand.skeletonAnimation->Current()->Loops);
    EXPECT_THROW(hand.PlayHandAnimation(static_cast<TutorialHandAnimation>(5)),
                 Engine::ArgumentOutOfRangeError);
}

TEST_F(TutorialTest, PanelTakesTheSizeOfItsText)
{
    auto& panel = Make("kit/TutorialPanel", AddCanvas()).Get<TutorialPanelView>();
    panel.text->Content = "Short";
    panel.Show();
    // Show fits the panel to the text it finds, so the text must be set first. The longer one has
    // to add more than 50 to this height.
    const float low = panel.rect->Height();
    panel.text->Content = "Bombs clear all that is around them, so put them where the most obstacles are.";
    panel.Show();
    EXPECT_GT(panel.rect->Height(), low + 50);
    panel.Close();
    EXPECT_FALSE(panel.Owner().IsActive());
}

} // namespace Vorsk::Shared

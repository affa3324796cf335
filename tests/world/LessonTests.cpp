/*
 * Checks that home's lessons return until the player has finished them, and then stay away. The
 * table of lessons gives each one a level and a function that finds what has to be touched, or
 * null while the lesson isn't on the screen. WinBefore brings the player to that level with a win,
 * and the tests then poll the function frame by frame, kill the game or tap what it found. What
 * Find returns belongs to the current scene, so it is asked anew after each kill.
 */
#include "core/storage/Storage.h"
#include "events/missions/WorldMissionView.h"
#include "levels/start/PlayButtonView.h"
#include "people/PlayerTutorialData.h"
#include "people/social/ThankYouCardView.h"
#include "ui/tutorial/TutorialPanelView.h"
#include "world/plugins/FeedingPlayer.h"
#include "world/screens/NavBarView.h"

#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <optional>
#include <string>

namespace Vorsk::World
{

using namespace Shared;
using namespace std::chrono_literals;

namespace
{

// One of home's lessons: what the player sees, and what he has to touch for its end.
struct Lesson
{
    const char* Name;
    // The level that the player reaches with the win that opens the lesson.
    int Level;
    std::function<const Engine::Component*(FeedingPlayer&)> Find;
};

// Several tutorials may hang in the tree at once, so the view is picked by its id and has to be
// active. The id is copied into the function, which outlives this call.
std::function<const Engine::Component*(FeedingPlayer&)> FindTutorial(FeatureId id)
{
    return [id](FeedingPlayer& player) -> const Engine::Component*
    {
        for (const auto* view : player.Game.Root->Stage().Root().AllInTree<EventTutorialView>())
            if (view->id == id && view->Owner().IsActive())
                return view->tapToContinueButton.Get();
        return nullptr;
    };
}

// The order matters, as one test takes the first meal by its index, 2.
const Lesson lessons[] = {
    {"the rescue", 4,
     [](FeedingPlayer& player) -> const Engine::Component* {
         return player.Get<TutorialPanelView>().Owner().IsActive() ? &player.Get<PlayButtonView>() : nullptr;
     }},
    {"feeding", 5, FindTutorial(FeatureId::NurtureEvent)},
    {"the first meal", 6, FindTutorial(FeatureId::FirstFeeding)},
    {"the missions", 45,
     [](FeedingPlayer& player) -> const Engine::Component*
     {
         const auto& page = player.Get<WorldMissionView>();
         return page.missionInfoPopup->IsShown() ? page.missionInfoCloseButton.Get() : nullptr;
     }},
};

// Comes home from the win that opens the lesson. Before the first meal there is a pet that has one portion
// left.
void WinBefore(const Lesson& lesson, FeedingPlayer& player)
{
    // Home is seen once below the lesson's level, so that the lesson comes with the win and not
    // with the start.
    ASSERT_TRUE(player.Game.Agree() && player.Game.StepUntilHome());
    player.Game.Get<ILevelProgressionManager>().SetCurrentLevel(lesson.Level);
    if (lesson.Level == 6)
        player.Yard().TrySavePet(player.Owner(Online::PetType::Cat), 1);
    player.Win();
}

} // namespace

TEST(Lessons, ComeAgainUntilThePlayerHasSeenThemToTheirEnd)
{
    for (const Lesson& lesson : lessons)
    {
        SCOPED_TRACE(lesson.Name);
        // Starts below the lesson's level: 44 for the missions at 45, and 3 for the others.
        FeedingPlayer player(lesson.Level == 45 ? 44 : 3);
        // There may be no world scene while the game loads, and Find needs one.
        const auto isShown = [&] { return player.Scene() && lesson.Find(player); };
        WinBefore(lesson, player);
        // Twice the game is killed with the lesson open and untouched, and each time it has to
        // come back within 1800 frames.
        for (int cut = 0; cut < 2; ++cut)
        {
            ASSERT_TRUE(player.Game.StepUntil(isShown, 1800));
            player.Game.Kill();
        }
        ASSERT_TRUE(player.Game.StepUntil(isShown, 1800));
        player.Game.Step(120); // until it can be touched
        player.Game.Tap(*lesson.Find(player));
        // Two seconds for the end to be noted before the last kill.
        player.Game.Step(120);
        player.Game.Kill();
        EXPECT_FALSE(player.Game.StepUntil(isShown, 900));
    }
}

// A touch that ends a lesson also hurries what follows.
TEST(Lessons, DoNotComeBackForAMoment)
{
    const Lesson& lesson = lessons[2];
    FeedingPlayer player(3);
    const auto isShown = [&] { return player.Scene() && lesson.Find(player); };
    WinBefore(lesson, player);
    ASSERT_TRUE(player.Game.StepUntil(isShown, 1800));
    player.Game.Step(120); // until it can be touched
    player.Game.Tap(*lesson.Find(player));
    // First the lesson has to go, then it must stay away for another 60 frames.
    ASSERT_TRUE(player.Game.StepUntil([&] { return !isShown(); }, 60));
    EXPECT_FALSE(player.Game.StepUntil(isShown, 60));
}

// It would lock the player's fingers, and nobody would see it.
TEST(Lessons, LetWhatHappensInTheYardWaitForThePlayer)
{
    FeedingPlayer player(44);
    player.ComeHome();
    player.Watch();
    player.FillYard(3, 0);
    // More than a day passes, so that something has happened in the yard by the time of the win.
    player.Game.Clock.Advance(25h);
    player.Game.Get<ILevelProgressionManager>().SetCurrentLevel(45);
    player.Win();
    const auto& page = player.Get<WorldMissionView>();
    ASSERT_TRUE(player.Game.StepUntil([&] { return page.missionInfoPopup->IsShown(); }, 1800));
    player.Game.Step(60); // until it has come in
    player.Game.Tap(*page.missionInfoCloseButton);
    player.Game.Step(60);
    EXPECT_FALSE(page.missionInfoPopup->Owner().IsActive());

    const auto isThanked = [&]
    { return player.Game.Root->Stage().Root().FindInTree<ThankYouCardView>(Engine::Inactive::Skip); };
    // Nothing may be shown for 300 frames while the missions page is open. The same wait succeeds
    // once the player has gone home.
    EXPECT_FALSE(player.Game.StepUntil(isThanked, 300));
    player.Game.Tap(player.Get<NavBarView>().GetButtonIconRect(MetaScreenId::Home));
    EXPECT_TRUE(player.Game.StepUntil(isThanked, 300));
}

// The version before noted none of them.
TEST(Lessons, SpareWhoHasHadThemLongAgo)
{
    // Each lesson is tried at its own level and far beyond it, at 200, which makes eight players
    // in all.
    for (const Lesson& lesson : lessons)
        for (const int level : {lesson.Level, 200})
        {
            SCOPED_TRACE(lesson.Name + (" at " + std::to_string(level)));
            FeedingPlayer player(level);
            player.Yard().SetPetLured(player.Owner(Online::PetType::Dog));
            player.ComeHome();
            EXPECT_FALSE(player.Game.StepUntil([&] { return lesson.Find(player); }, 900));
        }
}

} // namespace Vorsk::World

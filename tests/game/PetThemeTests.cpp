/*
 * Opens the scenes around a pet board and checks their stories, from the opening and the growing
 * trouble to the celebration. OpenScene notes where board, camera and pet stand before the theme
 * is set up, and the tests compare these places again after a story was played, touched or torn
 * down. A story is a task that advances while the stage is stepped. Some tests also compare scene
 * and upper bar, which live in different coordinates.
 */
#include "LongRun.h"
#include "economy/WorldToGameContext.h"
#include "engine/stage/Object.h"
#include "game/GameTest.h"
#include "game/PlacedItems.h"
#include "game/hud/GameScreenView.h"
#include "game/petviews/PetBoardView.h"
#include "game/petviews/PlayerPetItemView.h"
#include "game/themes/GameThemeManager.h"
#include "game/themes/PetThemes.h"
#include "people/pets/PetView.h"

#include <algorithm>
#include <string>
#include <vector>

namespace Vorsk::Game::Testing
{

using Switcher::ZandorModeType;

// Keeps the level and the places of the scene opened last, so a comparison holds only for a story
// of that scene.
class PetThemes : public GameTest
{
protected:
    void OpenScene(int theme, ZandorModeType mode = ZandorModeType::Save, bool isReplay = false,
                   bool lessThreat = false)
    {
        level = PetLevel(". x . . . . . x .\n. . . . . . . . .", mode);
        level.Config->PetModeTheme = theme;
        // FindSteps counts down from this number, so the steps expected below depend on it.
        level.Config->Moves = 20;
        // Set before opening, so that the level starts with the pet whose name the celebration
        // shows.
        flow.Services().Get<Shared::WorldToGameContext>().SaveLureTarget = Shared::Online::UserProfile{
            .pet = Shared::Online::PlayerPet{.name = "Biscuit", .type = Shared::Online::PetType::Cat}};
        Open(level);
        // Taken after Open but before SetupTheme, which may already move things to where the story
        // begins.
        places = Places();
        const Engine::Task<> setUp = Themes().SetupTheme(*level.Config, nullptr, {}, isReplay, lessThreat);
        while (!setUp.IsDone())
            Step();
    }

    GameThemeManager& Themes() { return *flow.Stage.Root().FindInTree<GameThemeManager>(); }
    template <class T>
    T& Theme()
    {
        // Searches below the manager, and the result is dereferenced, so the theme asked for must
        // be the one that is set up.
        return *Themes().Owner().FindInTree<T>();
    }
    Engine::Object& Pet()
    {
        return flow.Stage.Root().FindInTree<PetBoardView>()->GetPlayerPetView()->Owner();
    }

    // Of all that a story carries about.
    std::vector<Engine::Vec3f> Places()
    {
        return {Board().Owner().WorldPosition(),
                Board().Camera->Owner().WorldPosition(),
                Pet().WorldPosition(),
                Pet().LocalScale,
                {Board().Camera->Size, 0, 0}};
    }

    // With SWITCHER_LONG_TESTS=1 there are pictures of it.
    void PlayToItsEnd(const Engine::Task<>& story, const std::string& name)
    {
        for (int frame = 0; !story.IsDone(); ++frame)
        {
            // A story must end within 240 frames, which are four seconds. The assertion also keeps
            // one that hangs from looping for ever.
            ASSERT_LT(frame, 240);
            // Takes a picture every 15 frames. Numbers begin at 10, so frame 0 gives 10 and frame
            // 225 gives 25, and their names sort in order.
            if (IsLongRun && frame % 15 == 0)
                Show(name + "-" + std::to_string(int(level.Config->PetModeType)) +
                     std::to_string(level.Config->PetModeTheme) + "-" + std::to_string(frame / 15 + 10));
            Step();
        }
    }

    // One after the other, so many are left when the trouble grows.
    std::vector<int> FindSteps()
    {
        std::vector<int> steps;
        // With 20 moves this asks for 19 down to 0, as the game would after each move.
        for (int left = level.Config->Moves - 1; left >= 0; --left)
            if (Themes().OnMoveMade(left))
                steps.push_back(left);
        return steps;
    }

    Switcher::LevelData level;
    std::vector<Engine::Vec3f> places;
};

TEST_F(PetThemes, GrowTheTroubleAsMovesRunOut)
{
    OpenScene(0);
    EXPECT_EQ(FindSteps(), (std::vector{17, 13, 10, 6, 3}));

    const auto addFourth = [this]
    {
        // The new object starts hidden, like a stage of the trouble that is still to come.
        Engine::Object& fourth = Themes().Owner().AddChild("Fourth");
        fourth.SetActive(false);
        return Engine::Ref<Engine::Object>(fourth);
    };
    OpenScene(1);
    // Added before the countdown, so that the steps are spread over the longer list: with it,
    // themes 1 and 2 each grow four times.
    Theme<Game::Themes::BurningHouseTheme>()._threatTransforms.push_back(addFourth());
    EXPECT_EQ(FindSteps(), (std::vector{17, 12, 8, 4}));
    OpenScene(2);
    Theme<Game::Themes::IceWoldTheme>().threatObjects.push_back(addFourth());
    EXPECT_EQ(FindSteps(), (std::vector{17, 13, 9, 5}));

    // The last argument asks for less threat. The same theme that grew four times above must now
    // stay still.
    OpenScene(1, ZandorModeType::Save, false, true);
    EXPECT_TRUE(FindSteps().empty()) << "The first rescue is a calm one.";
    OpenScene(3);
    EXPECT_TRUE(FindSteps().empty());
}

TEST_F(PetThemes, OpenWithAStoryThatLeavesAllInItsPlace)
{
    // The first entry names std::pair so that the type of the list can be deduced from it.
    for (const auto& [mode, theme] : {std::pair(ZandorModeType::Save, 0),
                                      {ZandorModeType::Save, 1},
                                      {ZandorModeType::Save, 2},
                                      {ZandorModeType::Save, 3},
                                      {ZandorModeType::Lure, 0},
                                      {ZandorModeType::Lure, 1}})
    {
        OpenScene(theme, mode);
        // The setup alone must have moved something. Otherwise the comparison after the intro
        // would pass even if the story did nothing.
        EXPECT_NE(Places(), places);
        PlayToItsEnd(Themes().OnGameStart(), "intro");
        EXPECT_EQ(Places(), places);
        // Not every theme has a Nearest. Where there is one it must be folded flat by the end of
        // the intro.
        if (const auto& nearest = Theme<PetGameTheme>().Nearest)
            EXPECT_EQ(nearest->LocalScale.y, 0) << "The board would cut it in half.";
        PlayToItsEnd(Themes().OnGameEnd(), "outro");
        // The outro takes the pet away, so its places are not compared a second time.
        EXPECT_FALSE(Pet().IsActive());
    }
}

TEST_F(PetThemes, EndWithThePetAndItsName)
{
    for (const auto& [mode, text] : {std::pair(ZandorModeType::Save, "Biscuit is safe!"),
                                     {ZandorModeType::Lure, "Biscuit comes with you!"}})
    {
        OpenScene(0, mode);
        PlayToItsEnd(Themes().OnGameStart(), "intro");
        PlayToItsEnd(Themes().PlayCelebrationSequence(), "celebration");
        const auto& celebration = Theme<GameCelebration>();
        EXPECT_EQ(celebration.text->Content, text);
        // Exactly one pet stands there, so the celebration must neither leave it out nor add
        // another.
        EXPECT_EQ(celebration.Stand->AllInTree<Shared::PetView>().size(), 1u);
        EXPECT_TRUE(celebration.blueBowl->IsActiveSelf());
    }
}

TEST_F(PetThemes, ShowTheWholeBoardOnAScreenThatChangedDuringTheirStory)
{
    OpenScene(0);
    const Engine::Camera& camera = *Board().Camera;
    // Size times aspect measures the width the camera shows. It is worked out before the screen
    // changes, from the size noted before the story.
    const float width = places.back().x * camera.Aspect();
    const Engine::Task<> story = Themes().OnGameStart();
    Step(20);
    // The new size has to be in place before the event tells the listeners about it.
    flow.Stage.Screen.Size = {540, 1260};
    flow.Stage.Screen.Resized.Raise();
    // The story is 20 frames in and is cut short here. Going back to the old camera size would be
    // wrong on the narrower screen, so the width is compared and not the size.
    Themes().TearDown();
    EXPECT_FLOAT_EQ(camera.Size * camera.Aspect(), width);
}

// The mask of the upper bar takes away nothing that one would see.
TEST_F(PetThemes, HangTheirCeilingBehindTheUpperBar)
{
    OpenScene(0);
    auto& hud = *flow.Stage.Root().FindInTree<GameScreenView>();
    hud.ShowTopBar();
    Themes().PostStartSetup();
    Step(60);
    // With the bar in place, the picture must be the same with and without the mask. With the bar
    // hidden it must differ, which proves that the mask does cut something and that the first
    // result means something.
    for (const bool isBarThere : {true, false})
    {
        hud.topTransform->Owner().SetActive(isBarThere);
        hud.ToggleTopBarMask(true);
        // Taken while the mask is on and kept for the comparison after it is switched off.
        const auto masked = Picture();
        hud.ToggleTopBarMask(false);
        EXPECT_EQ(std::ranges::equal(Picture()->Pixels(), masked->Pixels()), isBarThere);
    }
}

TEST_F(PetThemes, RiseNoHigherThanTheUpperBar)
{
    for (const auto& [mode, theme] : {std::pair(ZandorModeType::Save, 2), {ZandorModeType::Lure, 0}})
    {
        OpenScene(theme, mode);
        auto& hud = *flow.Stage.Root().FindInTree<GameScreenView>();
        hud.ShowTopBar();
        PlayToItsEnd(Themes().OnGameStart(), "intro");
        Step(60);
        const Engine::Vec3f edge = hud.bottomOfTopBar->Owner().WorldPosition();
        // The bar lives on the canvas and the landmark in the world. Its lower edge is turned into
        // a pixel first and then into a point seen by the board's camera, so that both heights can
        // be compared.
        const Engine::Vec2f pixel = Engine::Canvas::ToScreen(flow.Stage.Screen, {edge.x, edge.y});
        const auto& scene = Theme<PetGameTheme>();
        EXPECT_LT(scene.Landmark->World().Point({0, scene.LandmarkHeight, 0}).y,
                  Board().Camera->ToWorld(pixel).y);
        // The landmark may be lowered to fit beneath the bar, but not so far that it lies almost
        // flat.
        EXPECT_GT(scene.Landmark->LocalScale.y, 0.2f);
    }
}

// Its tail would be beside the screen.
TEST_F(PetThemes, PutThePetForwardWhereItsWayBegins)
{
    for (const auto mode : {ZandorModeType::Save, ZandorModeType::Lure})
    {
        OpenScene(0, mode);
        PlayToItsEnd(Themes().OnGameStart(), "intro");
        const auto& stand = flow.Stage.Root().FindInTree<PetBoardView>()->GetPlayerPetView()->Stand;
        // A rescued pet walks to the right and a lured one to the left. The sign turns both into a
        // positive distance forward.
        const float way = mode == ZandorModeType::Save ? 1 : -1;
        EXPECT_GT((stand->WorldPosition().x - Pet().WorldPosition().x) * way, 0.1f);
    }
}

TEST_F(PetThemes, StopTheirStoryAtATouchOrWhenTheLevelBeginsAnew)
{
    OpenScene(0);
    const Engine::Task<> story = Themes().OnGameStart();
    Step(20);
    flow.Stage.Input.Press(0, {270, 480});
    // One frame is enough for the touch to be noticed. The story must be over by then, with all
    // its things back in place.
    Step();
    EXPECT_TRUE(story.IsDone());
    EXPECT_EQ(Places(), places);

    // Opens the scene anew, so that places belongs to the second story.
    OpenScene(0);
    const Engine::Task<> other = Themes().OnGameStart();
    Step(20);
    // No frame follows, so tearing down must finish the story and restore the places by itself.
    Themes().TearDown();
    EXPECT_TRUE(other.IsDone());
    EXPECT_EQ(Places(), places);
}

} // namespace Vorsk::Game::Testing

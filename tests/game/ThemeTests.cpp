/*
 * Checks which theme a level's settings lead to, which landscape its number leads to, and that
 * neither the scenery nor a poster gets in the player's way. The theme is worked out from a config
 * alone. The tests of Places open whole levels and look up the landscape or the theme manager in
 * the stage's tree, so they depend on Open having built the scene first.
 */
#include "engine/base/Errors.h"
#include "engine/stage/Object.h"
#include "game/GameTest.h"
#include "game/themes/GameThemeManager.h"
#include "game/themes/Landscape.h"

namespace Vorsk::Game::Testing
{

using Switcher::ZandorModeType;

TEST(LevelTheme, IsChosenByTheLevel)
{
    struct Case
    {
        bool HasPet;
        ZandorModeType Mode;
        int Theme;
        bool EndOfContent;
        GameThemeType Chosen;
    };
    const auto level = [](const Case& shown)
    {
        Switcher::LevelConfigData config;
        config.ZandorMode = shown.HasPet;
        config.PetModeType = shown.Mode;
        config.PetModeTheme = shown.Theme;
        return config;
    };
    // The same number can mean different themes: 2 is the ice world when saving and the park when
    // luring. Lure with 1 gives PetEndOfContent even though the flag is false.
    for (const Case& shown : {Case{false, ZandorModeType::Save, 0, false, GameThemeType::SwitcherDefault},
                              {false, ZandorModeType::Save, 0, true, GameThemeType::SwitcherEndOfContent},
                              {true, ZandorModeType::Save, 2, false, GameThemeType::PetSaveIceWorld},
                              {true, ZandorModeType::Save, 3, false, GameThemeType::PetSaveFactory},
                              {true, ZandorModeType::Save, 0, true, GameThemeType::PetEndOfContent},
                              {true, ZandorModeType::Lure, 1, false, GameThemeType::PetEndOfContent},
                              {true, ZandorModeType::Lure, 2, false, GameThemeType::PetLurePark}})
        EXPECT_EQ(ChooseTheme(level(shown), shown.EndOfContent), shown.Chosen);
    // Saving knows a theme 3 but luring does not, so the range has to be checked for each mode.
    EXPECT_THROW(ChooseTheme(level({true, ZandorModeType::Lure, 3, false, {}}), false),
                 Engine::ArgumentOutOfRangeError);
    EXPECT_THROW(ChooseTheme(level({true, ZandorModeType::Save, -1, false, {}}), false),
                 Engine::ArgumentOutOfRangeError);
}

class Places : public GameTest
{
protected:
    std::string PlaceOf(int level)
    {
        Open(level);
        return flow.Stage.Root().FindInTree<Landscape>()->Owner().Name;
    }
};

// Levels 1 to 10 share a place. There are eight places, so level 81 begins the row again: 80 / 10
// is 8, which wraps to 0.
TEST_F(Places, ChangeEveryTenLevels)
{
    EXPECT_EQ(PlaceOf(1), "Meadow");
    EXPECT_EQ(PlaceOf(10), "Meadow");
    EXPECT_EQ(PlaceOf(11), "Bay");
    EXPECT_EQ(PlaceOf(81), "Meadow");
}

// Each in its own shape, so that all of them have been seen on something.
TEST_F(Places, HideNothingBehindTheBoard)
{
    constexpr Engine::Vec2f shapes[] = {{360, 840}, {540, 960}, {768, 1024}};
    for (const Engine::Vec2f shape : shapes)
        for (int place = 0; place < 8; ++place)
        {
            // Set before Open, so that the level is laid out for this shape from the start.
            flow.Stage.Screen.Size = flow.Stage.Screen.SafeMax = shape;
            // Levels 3, 13 and so on to 73 give one level from each place.
            Open(place * 10 + 3);
            const Landscape& landscape = *flow.Stage.Root().FindInTree<Landscape>();
            const BoardLayout& layout = Board().Layout();
            // Whole numbers are the centres of cells, so a board of 9 rows reaches from -0.5 to
            // 8.5.
            const auto highest = static_cast<float>(Board().Grid().Height()) - 0.5f;
            const float top = layout.GetWorldPosition(Engine::Vec2f{0, highest}).y;
            const float bottom = layout.GetWorldPosition(Engine::Vec2f{0, -0.5f}).y;
            // A landscape may lack a sun or a part above, but is expected to have a part below.
            // Parts that are switched off cannot hide anything.
            if (landscape.Sun)
                EXPECT_GT(landscape.Sun->Bounds().Min.y, top) << place;
            if (landscape.Above && landscape.Above->Owner().IsActive())
                EXPECT_GT(landscape.Above->Bounds().Min.y, top) << place;
            if (landscape.Below->Owner().IsActive())
                EXPECT_LT(landscape.Below->Bounds().Max.y, bottom) << place;
            Step(90);
            Show(landscape.Owner().Name + "-" + std::to_string(int(shape.x)));
        }
}

TEST_F(Places, BeginWithAPetThatIsMissing)
{
    Open(1);
    Step(60);
    auto& themes = *flow.Stage.Root().FindInTree<GameThemeManager>();
    Engine::Object& poster = themes._onboardingMissingPoster->Owner();
    themes.Start(themes.ShowMissingPoster());
    Step(120);
    EXPECT_TRUE(poster.IsActive());
    ExpectPicture("poster");
    // The poster still stands after 340 steps and is gone after 400.
    Step(220);
    EXPECT_TRUE(poster.IsActive()) << "its ten words take some people five seconds";
    Step(60);
    EXPECT_FALSE(poster.IsActive());

    // The tap after 20 steps is ignored, the one after 80 is taken. Untouched, the poster would
    // outlast 340 steps, so its absence at 110 is due to the second tap.
    themes.Start(themes.ShowMissingPoster());
    Step(20);
    Tap({0, 0});
    Step(60);
    EXPECT_TRUE(poster.IsActive()) << "nobody has read it by then";
    Tap({0, 0});
    Step(30);
    EXPECT_FALSE(poster.IsActive());
}

} // namespace Vorsk::Game::Testing

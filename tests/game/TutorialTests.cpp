/*
 * Checks the parts of a tutorial: the hand, the text panels, the dimmer with its frame, and how
 * they share the screen with goals and boosters. The first tests ask static functions about a step
 * and need no scene. TutorialDimmer opens a level and drives the dimmer alone, while ShowStep of
 * TutorialLook puts all parts of one step on screen together. LessonOnScreen builds on that: it
 * hides a thing, compares the pictures with and without it, and so learns how much of it the
 * player can see.
 */
#include "engine/stage/Object.h"
#include "engine/stage/SpriteRenderer.h"
#include "game/GameTest.h"
#include "game/hud/GameScreenView.h"
#include "game/petviews/PlayerPetItemView.h"
#include "game/tutorial/GameDimmerTile.h"
#include "game/tutorial/GameHandTutorial.h"
#include "game/tutorial/GameScreenDimmer.h"
#include "game/tutorial/GameSelectiveDimTutorial.h"
#include "game/tutorial/GameTextTutorialPop.h"
#include "game/tutorial/TutorialSettings.h"
#include "switcher/board/LevelData.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/tutorial/ArrowPointerSystem.h"
#include "ui/tutorial/TutorialPanelView.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <numeric>
#include <optional>
#include <set>
#include <vector>

namespace Vorsk::Game::Testing
{

using Shared::TutorialHandAnimation;
using Switcher::GridCoordinate;
using Switcher::TutorialHideType;
using Switcher::TutorialHighlightType;
using Switcher::TutorialStep;
using Switcher::TutorialTextKey;

TEST(TutorialHand, ShowsTheMoveOfAStep)
{
    struct Case
    {
        std::vector<GridCoordinate> Cells;
        bool IsPetLevel;
        TutorialHandAnimation Animation;
    };
    // The same swap to the right is shown to the left in a pet level. Rows count upwards, so going
    // from 4 to 5 is Up, and a single cell is a Tap.
    for (const Case& shown : {Case{{{2, 3}, {3, 3}}, false, TutorialHandAnimation::Right},
                              {{{2, 3}, {3, 3}}, true, TutorialHandAnimation::Left},
                              {{{4, 4}, {4, 5}}, false, TutorialHandAnimation::Up},
                              {{{4, 4}}, false, TutorialHandAnimation::Tap}})
    {
        const auto way = GameHandTutorial::FindWay({.MatchingTiles = shown.Cells});
        // The way is dereferenced below, so the test must stop here if none was found.
        ASSERT_TRUE(way);
        EXPECT_EQ(way->From, shown.Cells.front());
        EXPECT_EQ(GameHandTutorial::ChooseAnimation(*way, shown.IsPetLevel), shown.Animation);
    }
}

TEST(TutorialHand, StaysAwayWhereThereIsNothingToShow)
{
    // The first four steps have cells that would make a fine swap, so it is the hide type, the
    // text or the highlight that keeps the hand away. The last step has no cells at all.
    const std::vector<GridCoordinate> cells{{1, 1}, {1, 2}};
    const TutorialStep without[] = {
        {.MatchingTiles = cells, .HideType = TutorialHideType::OnDiscard},
        {.MatchingTiles = cells, .HideType = TutorialHideType::OnBoosterClick},
        {.MatchingTiles = cells, .TextKey = TutorialTextKey::PetLevelGenericReminder},
        {.MatchingTiles = cells,
         .HideType = TutorialHideType::OnBoosterUse,
         .HighlightType = TutorialHighlightType::UIInGameBooster4Use},
        {}};
    for (const TutorialStep& step : without)
        EXPECT_FALSE(GameHandTutorial::FindWay(step));
}

TEST(TutorialTexts, TakeThePanelThatHidesNothing)
{
    // The expected answers include 0, 1 and 2, so no fixed index could pass.
    EXPECT_EQ(GameTextTutorialPop::GetTopIndex(TutorialTextKey::FirstMatch), 2);
    EXPECT_EQ(GameTextTutorialPop::GetTopIndex(TutorialTextKey::ThirdInBoosterSelection), 1);
    EXPECT_EQ(GameTextTutorialPop::GetTopIndex(TutorialTextKey::ThirdInBoosterUse), 1); // above the hand
    EXPECT_EQ(GameTextTutorialPop::GetTopIndex(TutorialTextKey::MonkeyUnlock), 1);
    EXPECT_EQ(GameTextTutorialPop::GetTopIndex(TutorialTextKey::TeddyBearUnlock), 2); // below the birds
    EXPECT_EQ(GameTextTutorialPop::GetTopIndex(TutorialTextKey::BottleSpawnerUnlock), 0);
}

class TutorialDimmer : public GameTest
{
protected:
    // The corners of bright cells that are framed: cell, corner.
    std::set<std::pair<int, int>> Frame(const std::vector<GridCoordinate>& bright)
    {
        auto& dimmer = flow.Scene()->Services().Get<GameScreenDimmer>();
        dimmer.SetupTileDimmingExcludedCoord(Simulation().Grid(), bright);
        // Gives the tiles time to appear before their corners are read.
        Step(30);
        std::set<std::pair<int, int>> frame;
        const auto tiles = Board().ItemsTransform->AllInTree<GameDimmerTile>();
        // The place of a tile in the tree is taken for the number of its cell. This holds only
        // while each cell has a tile, also the bright ones, and the tiles are made in the order of
        // the grid.
        for (std::size_t cell = 0; cell < tiles.size(); ++cell)
            for (int corner = 0; corner < 4; ++corner)
                if (tiles[cell]->GetByIndex(corner)->IsEnabled())
                    frame.emplace(static_cast<int>(cell), corner);
        // Tiles left over from one call would shift the numbers in the next, so they are removed
        // and given a few steps to go.
        dimmer.RemoveAllTileDimming();
        Step(3);
        return frame;
    }
};

TEST_F(TutorialDimmer, FramesWhatStaysBright)
{
    Open(1); // 7 by 7 cells, numbered from the lower left
    constexpr int leftBottom = 0;
    constexpr int leftTop = 1;
    constexpr int rightBottom = 2;
    constexpr int rightTop = 3;
    using Corners = std::set<std::pair<int, int>>;
    // A cell's number is y * 7 + x: {3, 3} is 24 and {4, 3} is 25, while {0, 1} is 7 and {1, 1} is
    // 8. A cell that is bright alone has all four corners framed.
    EXPECT_EQ(Frame({{3, 3}}), (Corners{{24, leftBottom}, {24, leftTop}, {24, rightBottom}, {24, rightTop}}));
    // No frame runs along the edge that two bright cells share, so the left one keeps its left
    // corners and the right one its right corners.
    EXPECT_EQ(Frame({{3, 3}, {4, 3}}),
              (Corners{{24, leftBottom}, {24, leftTop}, {25, rightBottom}, {25, rightTop}}));
    // In a square of four, each cell keeps just the corner that points outwards.
    EXPECT_EQ(Frame({{0, 0}, {1, 0}, {0, 1}, {1, 1}}),
              (Corners{{0, leftBottom}, {1, rightBottom}, {7, leftTop}, {8, rightTop}}));
    // Frame has cleaned up after itself, so nothing is left to dim the board.
    EXPECT_TRUE(Board().ItemsTransform->AllInTree<GameDimmerTile>().empty());
}

TEST_F(TutorialDimmer, FramesWhatIsUpsideDown)
{
    Open(4);
    flow.Scene()->Services().Get<GameScreenDimmer>().SetupTileDimmingExcludedCoord(Simulation().Grid(),
                                                                                   {{3, 3}, {3, 4}});
    Step(30);
    // The edge between the two bright cells, which lie one above the other in rows 3 and 4.
    const float middle = Board().Layout().GetWorldPosition(Engine::Vec2f{3, 3.5f}).y;
    int corners = 0;
    for (const GameDimmerTile* tile : Board().ItemsTransform->AllInTree<GameDimmerTile>())
        for (int corner = 0; corner < 4; ++corner)
            if (const Engine::SpriteRenderer& picture = *tile->GetByIndex(corner); picture.IsEnabled())
            {
                ++corners;
                // Outer corners are about a whole cell from the middle, corners on the shared edge
                // close to it. The distance has no sign, so the check holds whichever of the two
                // cells is drawn on top.
                EXPECT_GT(std::abs(picture.Owner().WorldPosition().y - middle),
                          Board().Layout().CellSize / 2);
            }
    // Without this count the test would also pass if no corner were shown.
    EXPECT_EQ(corners, 4);
}

class TutorialLook : public GameTest
{
protected:
    // As a level shows one of its steps.
    void ShowStep(int number, int index)
    {
        Open(number);
        // The level has to come in first, so that the tutorial is laid over a board at rest.
        Step(60);
        // The file is read a second time to get at its tutorial. The step below is a reference
        // into this data, so the data has to live until the function ends.
        const Switcher::LevelData level = Switcher::ReadLevel(
            *Engine::ReadFile(Engine::ContentFolder() / "levels" / (std::to_string(number) + ".json")));
        // An index past the last step throws, which fails the test instead of showing something
        // else.
        const Switcher::TutorialStep& step = level.TutorialConfig->TutorialSteps.at(std::size_t(index));
        Engine::Scope& services = flow.Scene()->Services();
        // The first step decides about the dimmer for the whole lesson, whichever step is shown.
        if (level.TutorialConfig->TutorialSteps.front().HighlightType != TutorialHighlightType::NoHighlights)
        {
            // The dimmer is switched on before the tiles to keep bright are named.
            Board().Start(services.Get<Shared::AboveDimmer>().EnableDimmer(true));
            auto& dimmer = services.Get<GameScreenDimmer>();
            dimmer.StartDimmer();
            dimmer.SetupTileDimmingExcludedCoord(Simulation().Grid(),
                                                 level.TutorialConfig->GetHighlightedTiles(index));
        }
        services.Get<GameTextTutorialPop>().StartTutorialTextPop(step.TextKey);
        services.Get<GameHandTutorial>().SetupHand(step, false);
        services.Get<GameSelectiveDimTutorial>().SetupDim(step);
        // Lets the panel, the hand and the dimmer arrive before anyone takes a picture or
        // measures.
        Step(40);
    }
};

TEST_F(TutorialLook, OfLessons)
{
    ShowStep(1, 0);
    ExpectPicture("first-move");
    ShowStep(7, 0);
    ExpectPicture("first-booster");
    ShowStep(20, 0);
    ExpectPicture("first-mushroom");
}

// Below a notch the goals stand lower, and one lesson speaks of them.
TEST_F(TutorialLook, LeavesGoalsToBeRead)
{
    // The safe area ends 60 pixels below the top of the screen, which is the notch.
    flow.Stage.Screen.Size = {540, 1170};
    flow.Stage.Screen.SafeMax = {540, 1110};
    ShowStep(2, 0);
    auto& hud = *flow.Stage.Root().FindInTree<GameScreenView>();
    // The view of an active booster is brought up as well, since it must leave the goals readable
    // just like the panel.
    hud.SetupInGameBoosterView(Shared::Consumable::InGameBooster1, {});
    Step();
    const auto& panel = *flow.Stage.Root().FindInTree<TutorialSettings>()->Views.front();
    // Corners are given in a part's own coordinates. They are turned into world coordinates
    // because the panel, the booster view and the goals may have different parents and scales.
    const auto edge = [](const Engine::Component& part, Engine::Vec2f corner) {
        return part.Owner().World().Point({corner.x, corner.y, 0}).y;
    };
    const auto top = [&](const Engine::Rect& part) { return edge(part, part.UpperRight()); };
    int goals = 0;
    for (const auto& target : hud.targetContainerView->targets)
        if (target->Owner().IsActive())
        {
            ++goals;
            const auto& count = target->targetLabel->Owner().Get<Engine::Rect>();
            // The lower edge of the number is the lowest thing to be read in a goal. The panels
            // may touch it but not rise above it.
            const float bottom = edge(count, count.LowerLeft());
            EXPECT_LE(top(*panel.rect), bottom);
            EXPECT_LE(top(hud.boosterActiveView->Owner().Get<Engine::Rect>()), bottom);
        }
    // Makes sure that the loop compared something: level 2 has two goals on show.
    EXPECT_EQ(goals, 2);
}

// Above the bar of the system the boosters stand higher, and lessons say what to do with them.
TEST_F(TutorialLook, LeavesBoostersToBeSeen)
{
    ShowStep(1, 0);
    const Engine::Object& panel = flow.Stage.Root().FindInTree<TutorialSettings>()->Views.back()->Owner();
    const Engine::Object& boosters = flow.Stage.Root().FindInTree<GameScreenView>()->bottomTransform->Owner();
    // A function rather than a value, so that both positions are read anew after the resize.
    const auto distance = [&] { return panel.WorldPosition().y - boosters.WorldPosition().y; };
    const float usual = distance();
    // The bar takes 30 pixels at the bottom. Panel and boosters have to rise by the same amount;
    // if just one of them moved, the distance would change.
    flow.Stage.Screen.SafeMin = {0, 30};
    flow.Stage.Screen.Resized.Raise();
    Step(30);
    EXPECT_FLOAT_EQ(distance(), usual);
}

// What a lesson speaks of.
struct Subject
{
    Switcher::PetItemType Obstacle = Switcher::PetItemType::None;
    Switcher::GridItemType Item = Switcher::GridItemType::None;
    bool HasColor = false;
};
// Looked up with at(), so a lesson closed by OnDiscard whose text is missing here makes the test
// fail with an exception; a new lesson of that kind needs an entry. WoodenBox stands here twice:
// PetBoxIntro means any of them, ColorCrateObstacleUnlock just the coloured ones.
const std::map<TutorialTextKey, Subject> subjects = {
    {TutorialTextKey::PetBoxIntro, {.Obstacle = Switcher::PetItemType::WoodenBox}},
    {TutorialTextKey::MushroomUnlock, {.Obstacle = Switcher::PetItemType::Mushroom}},
    {TutorialTextKey::LarvaUnlock, {.Obstacle = Switcher::PetItemType::Larva}},
    {TutorialTextKey::ColorCrateObstacleUnlock,
     {.Obstacle = Switcher::PetItemType::WoodenBox, .HasColor = true}},
    {TutorialTextKey::SnakebasketUnlock, {.Obstacle = Switcher::PetItemType::SnakeBasket}},
    {TutorialTextKey::SmokeBarrelUnlock, {.Obstacle = Switcher::PetItemType::SmokeBarrel}},
    {TutorialTextKey::MoleUnlock, {.Obstacle = Switcher::PetItemType::Mole}},
    {TutorialTextKey::ShieldUnlock, {.Obstacle = Switcher::PetItemType::BasicShield}},
    {TutorialTextKey::DroppingClawUnlock, {.Obstacle = Switcher::PetItemType::ClawObstacle}},
    {TutorialTextKey::StoneFaceBasicUnlock, {.Obstacle = Switcher::PetItemType::Totem}},
    {TutorialTextKey::SnowballUnlock, {.Obstacle = Switcher::PetItemType::Snowball}},
    {TutorialTextKey::MovingClawUnlock, {.Obstacle = Switcher::PetItemType::ClawPet}},
    {TutorialTextKey::SpinningRobotUnlock, {.Obstacle = Switcher::PetItemType::RetractableObstacle}},
    {TutorialTextKey::MonkeyUnlock, {.Obstacle = Switcher::PetItemType::ParkActor}},
    {TutorialTextKey::LockBoxUnlock1, {.Obstacle = Switcher::PetItemType::LockObstacle}},
    {TutorialTextKey::LockBoxUnlock2, {.Item = Switcher::GridItemType::LockObstacleKey}},
    {TutorialTextKey::BottleUnlock, {.Item = Switcher::GridItemType::Apple}},
    {TutorialTextKey::GrassUnlock, {.Item = Switcher::GridItemType::Sand}},
    {TutorialTextKey::ButterFlyKill, {.Item = Switcher::GridItemType::Butterfly}},
    {TutorialTextKey::SodaPopUnlock, {.Item = Switcher::GridItemType::Soda}},
    {TutorialTextKey::ColorCrateUnlock, {.Item = Switcher::GridItemType::Box, .HasColor = true}},
    {TutorialTextKey::CloudsUnlock, {.Item = Switcher::GridItemType::Cloud}},
    {TutorialTextKey::ColorLockedAreaUnlock, {.Item = Switcher::GridItemType::Curtain}},
    {TutorialTextKey::CoconutUnlock, {.Item = Switcher::GridItemType::Walnut}},
    {TutorialTextKey::TeddyBearUnlock, {.Item = Switcher::GridItemType::Cuckoo}},
    {TutorialTextKey::ToyPianoUnlock, {.Item = Switcher::GridItemType::MusicBox}},
    {TutorialTextKey::IceBlockUnlock, {.Item = Switcher::GridItemType::Ice}},
    {TutorialTextKey::PetBoxUnlock, {.Item = Switcher::GridItemType::PetBox}},
    {TutorialTextKey::LightBulbBombUnlock, {.Item = Switcher::GridItemType::Firework}},
    {TutorialTextKey::BottleSpawnerUnlock, {.Item = Switcher::GridItemType::BottleSpawner}}};

class LessonOnScreen : public TutorialLook, public testing::WithParamInterface<Engine::Vec2f>
{
protected:
    // Runs before any level is opened, so each is laid out for the size under test.
    LessonOnScreen() { flow.Stage.Screen.Size = flow.Stage.Screen.SafeMax = GetParam(); }

    // What it takes to show or hide all that a lesson speaks of.
    auto Find(const Subject& subject)
    {
        // Plain pointers into the scene, so what Find returns is of use only while the same level
        // stays open.
        std::vector<Engine::Object*> things;
        const auto add = [&](const auto& view, auto type)
        {
            const bool hasColor = view.Item().Color != Switcher::GridColor::None;
            // A wooden box without colour counts for PetBoxIntro but not for
            // ColorCrateObstacleUnlock.
            if (view.Item().Type == type && (hasColor || !subject.HasColor))
                things.push_back(&view.Owner());
        };
        for (const PetItemView* view : flow.Stage.Root().AllInTree<PetItemView>())
            add(*view, subject.Obstacle);
        // Sought beneath the board alone, so that a view of the same item elsewhere on the stage
        // would not add to the count.
        for (const GridItemView* view : Board().Owner().AllInTree<GridItemView>())
            add(*view, subject.Item);
        // The list is copied into the function, which outlives this call.
        return [things](bool isShown)
        {
            for (Engine::Object* thing : things)
                thing->SetActive(isShown);
        };
    }
    auto FindWords()
    {
        const auto panels = flow.Stage.Root().AllInTree<Shared::TutorialPanelView>();
        // The first active panel is taken and dereferenced at once, so a lesson must be on screen
        // before this is called.
        const auto open =
            std::ranges::find_if(panels, [](const auto* panel) { return panel->Owner().IsActive(); });
        // Switches off the text but not its panel, so that the letters alone make the difference.
        return [&text = *(*open)->text](bool isShown) { text.SetEnabled(isShown); };
    }
    // That nothing covers.
    int CountPixels(const std::function<void(bool)>& show)
    {
        // What is covered looks the same in both pictures, so the pixels that differ are those the
        // player really sees. The thing is shown again at the end, which lets the same function be
        // counted twice.
        const auto with = Picture();
        show(false);
        const auto without = Picture();
        show(true);
        // Adds 1 for each pair of pixels that differ: A B C against A X C gives 1.
        return std::inner_product(with->Pixels().begin(), with->Pixels().end(), without->Pixels().begin(), 0,
                                  std::plus(), std::not_equal_to());
    }
};

TEST_P(LessonOnScreen, ShowsWhatItSpeaksOf)
{
    // Ends at the first number that has no file, so levels must be numbered without a gap to be
    // looked at.
    for (int number = 1; const auto text = Engine::ReadFile(Engine::ContentFolder() / "levels" /
                                                            (std::to_string(number) + ".json"));
         ++number)
    {
        // A copy, because the level it comes from is gone after this line.
        const auto steps = Switcher::ReadLevel(*text).TutorialConfig->TutorialSteps;
        for (std::size_t index = 0; index < steps.size(); ++index)
        {
            if (steps[index].HideType != TutorialHideType::OnDiscard)
                continue;
            SCOPED_TRACE("level " + std::to_string(number));
            ShowStep(number, static_cast<int>(index));
            // Found once and counted twice, so both counts are about the same things.
            const auto subject = Find(subjects.at(steps[index].TextKey));
            const int seen = CountPixels(subject);
            // Both counts so far are made with the arrow and the pets in place; the two further
            // down are made without them.
            const int words = CountPixels(FindWords());

            // Nothing is switched on again afterwards, since the next step opens its level anew.
            flow.Stage.Root().FindInTree<Shared::TutorialArrowView>()->Owner().SetActive(false);
            for (const PlayerPetItemView* pet : flow.Stage.Root().AllInTree<PlayerPetItemView>())
                pet->Owner().SetActive(false);
            const float cell = ScreenAt({1, 0}).x - ScreenAt({0, 0}).x;
            // At least a quarter of a cell has to be seen: with cells 30 pixels wide, more than
            // 225 pixels.
            EXPECT_GT(seen, cell * cell / 4);
            // If 1000 pixels show without the arrow and the pets, more than 700 must show with
            // them.
            EXPECT_GT(seen, 0.7 * CountPixels(subject)) << "the arrow or the pet hides it";
            // Words get no such allowance: a single covered pixel fails the test.
            EXPECT_EQ(words, CountPixels(FindWords())) << "the arrow covers a word";
        }
    }
}

// Small pictures are soon drawn.
INSTANTIATE_TEST_SUITE_P(PhoneAndTablet, LessonOnScreen,
                         testing::Values(Engine::Vec2f{270, 585}, Engine::Vec2f{360, 480}));

} // namespace Vorsk::Game::Testing

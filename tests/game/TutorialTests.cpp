#include "engine/stage/Object.h"
#include "engine/stage/SpriteRenderer.h"
#include "game/GameTest.h"
#include "game/tutorial/GameDimmerTile.h"
#include "game/tutorial/GameHandTutorial.h"
#include "game/tutorial/GameScreenDimmer.h"
#include "game/tutorial/GameSelectiveDimTutorial.h"
#include "game/tutorial/GameTextTutorialPop.h"
#include "switcher/board/LevelData.h"
#include "ui/popups/AboveDimmer.h"
#include "ui/tutorial/ArrowPointerSystem.h"

#include <optional>
#include <set>
#include <vector>

namespace Vorsk::Game::Testing
{

using Shared::TutorialHandAnimation;
using Switcher::GridCoordinate;
using Switcher::TutorialHideType;
using Switcher::TutorialHighlightType;
using Switcher::TutorialMatchType;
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
    for (const Case& shown : {Case{{{2, 3}, {3, 3}}, false, TutorialHandAnimation::Right},
                              {{{2, 3}, {3, 3}}, true, TutorialHandAnimation::Left},
                              {{{4, 4}, {4, 5}}, false, TutorialHandAnimation::Up},
                              {{{4, 4}}, false, TutorialHandAnimation::Tap}})
    {
        const auto way = GameHandTutorial::FindWay({.MatchingTiles = shown.Cells});
        ASSERT_TRUE(way);
        EXPECT_EQ(way->From, shown.Cells.front());
        EXPECT_EQ(GameHandTutorial::ChooseAnimation(*way, shown.IsPetLevel), shown.Animation);
    }
}

TEST(TutorialHand, StaysAwayWhereThereIsNothingToShow)
{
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
    EXPECT_EQ(GameTextTutorialPop::GetTopIndex(TutorialTextKey::FirstMatch), 2);
    EXPECT_EQ(GameTextTutorialPop::GetTopIndex(TutorialTextKey::ThirdInBoosterSelection), 1);
    EXPECT_EQ(GameTextTutorialPop::GetTopIndex(TutorialTextKey::ThirdInBoosterUse),
              2); // below the booster's own
    EXPECT_EQ(GameTextTutorialPop::GetTopIndex(TutorialTextKey::MonkeyUnlock), 1);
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
        Step(30);
        std::set<std::pair<int, int>> frame;
        const auto tiles = Board().ItemsTransform->AllInTree<GameDimmerTile>();
        for (std::size_t cell = 0; cell < tiles.size(); ++cell)
            for (int corner = 0; corner < 4; ++corner)
                if (tiles[cell]->GetByIndex(corner)->IsEnabled())
                    frame.emplace(static_cast<int>(cell), corner);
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
    EXPECT_EQ(Frame({{3, 3}}), (Corners{{24, leftBottom}, {24, leftTop}, {24, rightBottom}, {24, rightTop}}));
    EXPECT_EQ(Frame({{3, 3}, {4, 3}}),
              (Corners{{24, leftBottom}, {24, leftTop}, {25, rightBottom}, {25, rightTop}}));
    EXPECT_EQ(Frame({{0, 0}, {1, 0}, {0, 1}, {1, 1}}),
              (Corners{{0, leftBottom}, {1, rightBottom}, {7, leftTop}, {8, rightTop}}));
    EXPECT_TRUE(Board().ItemsTransform->AllInTree<GameDimmerTile>().empty());
}

class TutorialLook : public GameTest
{
protected:
    // As a level shows one of its steps.
    void ShowStep(int number, int index)
    {
        Open(number);
        Step(60);
        const Switcher::LevelData level = Switcher::ReadLevel(
            *Engine::ReadFile(Engine::ContentFolder() / "levels" / (std::to_string(number) + ".json")));
        const Switcher::TutorialStep& step = level.TutorialConfig->TutorialSteps.at(std::size_t(index));
        Engine::Scope& services = flow.Scene()->Services();
        if (level.TutorialConfig->TutorialSteps.front().HighlightType != TutorialHighlightType::NoHighlights)
        {
            Board().Start(services.Get<Shared::AboveDimmer>().EnableDimmer(true));
            auto& dimmer = services.Get<GameScreenDimmer>();
            dimmer.StartDimmer();
            dimmer.SetupTileDimmingExcludedCoord(Simulation().Grid(),
                                                 level.TutorialConfig->GetHighlightedTiles(index));
        }
        services.Get<GameTextTutorialPop>().StartTutorialTextPop(step.TextKey);
        services.Get<GameHandTutorial>().SetupHand(step, false);
        services.Get<GameSelectiveDimTutorial>().SetupDim(step);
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

// Each kind of thing on the pet board is met for the first time in one of these levels.
TEST_F(TutorialLook, PointsAtWhatIsNewOnThePetBoard)
{
    for (const int level : {4, 20, 40, 64, 88, 116, 144, 168, 208, 248, 280, 328, 352, 408, 484})
    {
        ShowStep(level, 0);
        const auto& arrow = *flow.Stage.Root().FindInTree<Shared::TutorialArrowView>();
        EXPECT_TRUE(arrow.Owner().IsActive()) << "level " << level;
        Show(("lesson-" + std::to_string(level)).c_str());
    }
}

} // namespace Vorsk::Game::Testing

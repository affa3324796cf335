/*
 * These tests check how the covers of a board, such as grass, clouds and curtains, are drawn and
 * how they change when they are hit. A test opens a small level of its own, hits cells, lets
 * frames pass and then reads the views: the pictures of a cover's quarters, the text and place of
 * a curtain's badge, or the number of pieces in sight. Frames pass only through the steps a test
 * takes, so the numbers of frames decide whether something is still flying or has arrived. Many of
 * the tests run twice, on the plain board and on the one turned by pets, and expect the same looks
 * from both.
 */
#include "engine/stage/Object.h"
#include "engine/stage/Text.h"
#include "game/GameTest.h"
#include "game/PlacedItems.h"
#include "game/views/CurtainGridItemView.h"
#include "game/views/VorskParticle.h"
#include "switcher/simulation/IPetBoard.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <string>
#include <vector>

namespace Vorsk::Game::Testing
{

namespace
{

using Switcher::GridColor;
using Switcher::GridCoordinate;
using Switcher::GridItemConfig;
using Switcher::GridItemType;

} // namespace

class Covers : public GameTest
{
protected:
    // Hides the method of the base class, so that the tests here get the hit together with four
    // frames in which the views can follow it.
    void Hit(GridCoordinate cell)
    {
        // Without the name of the base class this would call itself for ever.
        GameTest::Hit(cell);
        Step(4);
    }

    // The looks of a cell's quarters: "high-corner high-edge low-side low-inside".
    std::string LookOf(GridCoordinate cell)
    {
        // The cell has to hold a cover, as both pointers are followed unchecked. An overlay goes
        // before a base, so in a cell with both it is the overlay that is read.
        const Switcher::GridCell& place = *Simulation().Grid().Get(cell);
        const Switcher::GridItem* cover = place.Overlay ? place.Overlay : place.Base;
        // The cast to a reference throws if the view is not made of tiles, which fails the test
        // instead of reading a wrong object.
        const auto& view = dynamic_cast<TileGridItemView&>(*Board().Views.GetGridItemView(*cover));
        std::string look;
        for (const auto& quarter : view.Quarters)
        {
            // Everything up to the first dash is dropped, so the looks read alike for each kind of
            // cover. A name without a dash would stay whole, as npos + 1 is 0.
            const std::string& name = quarter->Picture->Name;
            look += (look.empty() ? "" : " ") + name.substr(name.find('-') + 1);
        }
        return look;
    }
};

// The parameter says whether the level is played with pets, which turns the board by half. Tests
// name the cells as in the level and pass them through At, so that one set of expectations serves
// both boards.
class CoversEitherWay : public Covers, public testing::WithParamInterface<bool>
{
protected:
    void OpenEitherWay(Switcher::LevelData level)
    {
        // One branch alone is evaluated, so the level is moved from just once.
        Open(GetParam() ? WithPets(std::move(level)) : std::move(level));
    }

    // Where a cell of the level file has come to be.
    GridCoordinate At(int x, int y)
    {
        // On a board of six by six with pets, the cell (2, 2) of the level comes to (5 - 2, 5 - 2)
        // = (3, 3). The size is read from the grid, so the level has to be open before this is
        // called.
        const Switcher::CellGrid& grid = Simulation().Grid();
        return GetParam() ? GridCoordinate(grid.Width() - 1 - x, grid.Height() - 1 - y)
                          : GridCoordinate(x, y);
    }
};
INSTANTIATE_TEST_SUITE_P(, CoversEitherWay, testing::Bool(),
                         [](const auto& turned) { return turned.param ? "WithPets" : "Alone"; });

// B A      A is whole, B and C have been cut once.
// C
TEST_P(CoversEitherWay, GrassJoinsGrassOfTheSameHeight)
{
    OpenEitherWay(LevelWith({{{2, 3}, GridItemType::Sand, GridItemConfig::Health1},
                             {{3, 3}, GridItemType::Sand, GridItemConfig::Health2},
                             {{2, 2}, GridItemType::Sand, GridItemConfig::Health1}}));
    // The quarters come in the order high left, high right, low left, low right. A has another
    // height than B, so it joins nothing and shows four corners, while B joins C below and has
    // sides in its lower half.
    EXPECT_EQ(LookOf(At(3, 3)), "high-corner high-corner low-corner low-corner");
    EXPECT_EQ(LookOf(At(2, 3)), "high-corner high-corner low-side low-side");

    Hit(At(3, 3));
    // The hit brings A down to the height of B, and they join. In B the low right quarter now has
    // neighbours to the right and below but none diagonally between them, which makes it "inner"
    // and not "inside".
    EXPECT_EQ(LookOf(At(3, 3)), "high-edge high-corner low-edge low-corner");
    EXPECT_EQ(LookOf(At(2, 3)), "high-corner high-edge low-side low-inner");

    // The second hit takes A away, so B has to go back to the look it had at first.
    Hit(At(3, 3));
    EXPECT_EQ(LookOf(At(2, 3)), "high-corner high-corner low-side low-side");
}

TEST_P(CoversEitherWay, CloudsCloseUpAroundAGap)
{
    OpenEitherWay(LevelWith({{{1, 1}, GridItemType::Cloud, GridItemConfig::Health1},
                             {{2, 1}, GridItemType::Cloud, GridItemConfig::Health1},
                             {{1, 2}, GridItemType::Cloud, GridItemConfig::Health1},
                             {{2, 2}, GridItemType::Cloud, GridItemConfig::Health1}}));
    // The cloud has neighbours above, to the right and diagonally between them, so its high right
    // quarter is "inside".
    EXPECT_EQ(LookOf(At(1, 1)), "high-side high-inside low-corner low-edge");
    Hit(At(2, 2));
    // With the diagonal cloud gone the same quarter turns to "inner", though both direct
    // neighbours are still there. The cloud above has lost its neighbour to the right and joins
    // just the one below.
    EXPECT_EQ(LookOf(At(1, 1)), "high-side high-inner low-corner low-edge");
    EXPECT_EQ(LookOf(At(1, 2)), "high-corner high-corner low-side low-side");
}

TEST_P(CoversEitherWay, CurtainsOfDifferentColoursHangApart)
{
    OpenEitherWay(LevelWith({{{1, 1}, GridItemType::Curtain, GridItemConfig::Default, GridColor::Red},
                             {{2, 1}, GridItemType::Curtain, GridItemConfig::Default, GridColor::Red},
                             {{3, 1}, GridItemType::Curtain, GridItemConfig::Default, GridColor::Blue}}));
    // The left half has edges towards the other red curtain, the right half has corners towards
    // the blue one.
    EXPECT_EQ(LookOf(At(2, 1)), "high-edge high-corner low-edge low-corner");
}

// One cover of each shape. The badge hangs in its middle, and fits into it.
TEST_P(CoversEitherWay, TheBadgeOfACurtainFitsIt)
{
    Switcher::LevelData level =
        LevelWith({{{0, 0}, GridItemType::Curtain, GridItemConfig::Default, GridColor::Red},
                   {{2, 0}, GridItemType::Curtain, GridItemConfig::Default, GridColor::Blue},
                   {{3, 0}, GridItemType::Curtain, GridItemConfig::Default, GridColor::Blue},
                   {{5, 0}, GridItemType::Curtain, GridItemConfig::Default, GridColor::Yellow},
                   {{5, 1}, GridItemType::Curtain, GridItemConfig::Default, GridColor::Yellow},
                   {{1, 2}, GridItemType::Curtain, GridItemConfig::Default, GridColor::AllColors},
                   {{2, 2}, GridItemType::Curtain, GridItemConfig::Default, GridColor::AllColors},
                   {{1, 3}, GridItemType::Curtain, GridItemConfig::Default, GridColor::AllColors},
                   {{2, 3}, GridItemType::Curtain, GridItemConfig::Default, GridColor::AllColors}});
    // The numbers differ, so that each text found below tells which curtain its badge belongs to.
    level.Config->LevelCoverList = {{0, GridColor::Red, 5},
                                    {0, GridColor::Blue, 12},
                                    {0, GridColor::Yellow, 23},
                                    {0, GridColor::AllColors, 40}};
    OpenEitherWay(std::move(level));
    Step(30);
    Show(GetParam() ? "badges-pets" : "badges");
    std::vector<std::string> badges;
    // A curtain of several cells has a view for each of them, but one badge. The views whose
    // counter is switched off are passed over.
    for (const auto* view : Board().Owner().AllInTree<CurtainGridItemView>())
        if (view->Counter->IsActiveSelf())
        {
            const Engine::Vec3f middle = view->Counter->WorldPosition();
            // Measured from where the first cell of the level has come to be, so the distances are
            // the same on the turned board.
            const Engine::Vec3f start = Board().TransformSwitcherCoordToWorld(At(0, 0));
            const float pitch = Board().Layout().Pitch();
            std::ostringstream text;
            // The distance is counted in cells and rounded to halves. For the blue curtain over
            // columns 2 and 3 that is 2.5 * 2 = 5, then 5 / 2 = 2.5.
            text << view->CounterText->Content << " on " << view->Badge->Picture->Name << " at "
                 << std::round((middle.x - start.x) / pitch * 2) / 2 << ", "
                 << std::round((middle.y - start.y) / pitch * 2) / 2;
            badges.push_back(text.str());
        }
    // The order of the views in the tree does not matter. Sorted as text, "5" comes after "40".
    std::ranges::sort(badges);
    EXPECT_EQ(badges, (std::vector<std::string>{
                          "12 on obstacles/badge-row at 2.5, 0", "23 on obstacles/badge-column at 5, 0.5",
                          "40 on obstacles/badge at 1.5, 2.5", "5 on obstacles/badge at 0, 0"}));
}

TEST_F(Covers, CloudsThatPetsThrowJoinThoseThatAreThere)
{
    Open(WithPets(LevelWith({{{2, 2}, GridItemType::Cloud, GridItemConfig::Health1}})));
    const GridCoordinate there(3, 3); // the board is upside down
    EXPECT_EQ(LookOf(there), "high-corner high-corner low-corner low-corner");
    Simulation().PetBoard()->SpawnSwitcherItems.Raise(GridItemType::Cloud, there, {-1, 0});
    Step(30);
    Show("thrown-clouds");
    // The looks on both ends of the diagonal show that the clouds now fill the square from (2, 2)
    // to (3, 3) without a gap. As the board is turned, the cell (2, 2) is seen above and to the
    // right.
    EXPECT_EQ(LookOf(there), "high-side high-inside low-corner low-edge");
    EXPECT_EQ(LookOf({2, 2}), "high-edge high-corner low-inside low-side");
}

TEST_F(Covers, AnEmptiedChurnThrowsBottles)
{
    Switcher::LevelData level = LevelWith({{{1, 1}, GridItemType::BottleSpawner}});
    level.Config->Goals = {{GridItemType::Apple, GridColor::None, 10}};
    Open(std::move(level));
    Show("churn-0");
    for (int hit = 1; hit <= 3; ++hit)
        Hit({1, 1});
    Show("churn-1");
    // The fourth hit empties it. With the four frames of the hit, 24 have passed when no bottle
    // may have landed yet, and 84 when all three must stand.
    Hit({1, 1});
    Step(20);
    Show("churn-2");
    EXPECT_EQ(CountViews(GridItemType::Apple), 0) << "still in the air";
    Step(60);
    Show("churn-3");
    EXPECT_EQ(CountViews(GridItemType::Apple), 3);
}

// Where one comes down, the piece below is not seen again for a frame.
TEST_F(Covers, ThrownBottlesAreSeenUntilTheyStand)
{
    Switcher::LevelData level = LevelWith({{{1, 1}, GridItemType::BottleSpawner}});
    level.Config->Goals = {{GridItemType::Apple, GridColor::None, 10}};
    Open(std::move(level));
    for (int hit = 1; hit <= 4; ++hit)
        Hit({1, 1});
    int most = 0;
    for (int frame = 0; frame < 120; ++frame)
    {
        Step();
        int seen = CountViews(GridItemType::Apple);
        // A bottle in flight is an effect and not yet a view, so both are counted. Effects that
        // are switched off are skipped, as they are not seen.
        for (const VorskParticle* effect :
             Board().ItemsTransform->AllInTree<VorskParticle>(Engine::Inactive::Skip))
            seen += effect->ViewType == ParticleView::MilkBottleSpawn;
        // An effect and the view it turns into may be there in the same frame and bring the count
        // above three, so no more than three are demanded. Below that, the count must not fall
        // under what was seen before.
        EXPECT_GE(seen, std::min(most, 3)) << "frame " << frame;
        most = std::max(most, seen);
    }
    EXPECT_EQ(CountViews(GridItemType::Apple), 3);
}

TEST_F(Covers, ACurtainOpensWhenItsPiecesHaveArrived)
{
    Switcher::LevelData level =
        LevelWith({{{4, 0}, GridItemType::Curtain, GridItemConfig::Default, GridColor::Red},
                   {{5, 0}, GridItemType::Curtain, GridItemConfig::Default, GridColor::Red}});
    level.Config->LevelCoverList = {{0, GridColor::Red, 2}};
    Open(std::move(level));
    // Gives the counter's text for the view that shows it and a dash for each other view: "2-" or
    // "-2" while two are missing, and nothing once the curtain has gone.
    const auto missing = [this]
    {
        std::string text;
        for (const auto* view : Board().Owner().AllInTree<CurtainGridItemView>())
            text += view->Counter->IsActiveSelf() ? view->CounterText->Content : "-";
        return text;
    };
    EXPECT_EQ(missing().size(), 2u);
    EXPECT_NE(missing().find('2'), std::string::npos);
    Hit({0, 1});
    Show("curtain-1");
    EXPECT_NE(missing().find('2'), std::string::npos) << "the piece still flies";
    Step(60);
    EXPECT_NE(missing().find('1'), std::string::npos);
    Hit({2, 0});
    Step(90);
    // An empty text means that no view of the curtain is left at all, not merely that the counter
    // is hidden.
    EXPECT_EQ(missing(), "");
}

// It opens before, but nothing flies to where there is nothing.
TEST_F(Covers, TheBadgeOfACurtainWaitsForPiecesFromAfar)
{
    Switcher::LevelData level =
        LevelWith({{{5, 0}, GridItemType::Curtain, GridItemConfig::Default, GridColor::Red}});
    level.Config->LevelCoverList = {{0, GridColor::Red, 1}};
    Open(std::move(level));
    const auto& curtain = Board().Owner().GetInTree<CurtainGridItemView>();
    // Both names are copied, because the curtain's view goes away before the badge and the piece
    // do.
    const std::string badge = curtain.Counter->Name;
    const std::string piece = curtain.CollectObject->Name;
    Hit({0, 3});
    int frames = 0;
    // Goes on until the curtain has gone and the piece has landed, in whichever order. The limit
    // of 300 frames keeps a piece that never lands from hanging the test.
    for (; CountViews(GridItemType::Curtain) > 0 || Board().ItemsTransform->FindPath(piece); ++frames)
    {
        ASSERT_LT(frames, 300);
        Step();
        if (CountViews(GridItemType::Curtain) == 0 && Board().ItemsTransform->FindPath(piece))
        {
            // Between the opening of the curtain and the landing of the piece, the badge has to
            // stand among the items by itself and show that nothing is missing.
            const Engine::Object* left = Board().ItemsTransform->FindPath(badge);
            ASSERT_TRUE(left) << "frame " << frames;
            EXPECT_EQ(left->GetInTree<Engine::Text>().Content, "0");
        }
    }
    Step(30);
    EXPECT_FALSE(Board().ItemsTransform->FindPath(badge));
}

} // namespace Vorsk::Game::Testing

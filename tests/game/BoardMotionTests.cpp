/*
 * Moves the board by steps, touches and direct calls, then reads from its views what a player
 * would see: places, scales, masks, pictures and labels. Some tests run a single effect on the
 * board, others go through taps and swipes and so through the simulation too. A level has to be
 * open first, because a view is found by the item that the grid holds in a cell. Expected values
 * often belong to an exact moment, so the number and length of the steps before a check matter.
 */
#include "engine/stage/Object.h"
#include "engine/stage/Rect.h"
#include "engine/stage/interface/Image.h"
#include "game/GameTest.h"
#include "game/PlacedItems.h"
#include "game/hud/GameScreenView.h"
#include "game/views/BoardLabels.h"
#include "game/views/FlipBookAnimator.h"
#include "game/views/RippleController.h"
#include "game/views/ScreenShake.h"
#include "game/views/SharedViewContainer.h"
#include "game/views/TileHighlighter.h"
#include "game/views/ViewJobs.h"
#include "game/views/VorskParticle.h"

#include <cctype>
#include <string>
#include <vector>

namespace Vorsk::Game::Testing
{

namespace
{

using Switcher::GridCoordinate;

// No three of a color stand in line, so nothing matches before a test touches the board. The last
// line of a picture is row 0.
constexpr char fullBoard[] = R"(
    R G B Y R G B Y R
    B Y R G B Y R G B
    R G B Y R G B Y R
    B Y R G B Y R G B
    R G B Y R G B Y R
    B Y R G B Y R G B
    R G B Y R G B Y R
    B Y R G B Y R G B
    R G B Y R G B Y R )";

} // namespace

// How the board moves under the hands of the player.
class BoardMotion : public GameTest
{
protected:
    // The cell must hold an item that has a view, as both are dereferenced. What comes back
    // belongs to the item and not to the cell: it goes along when the item moves. Effects shift it
    // relative to the view, so at rest its local position is zero.
    Engine::Object& VisualAt(GridCoordinate cell)
    {
        return *Board().Views.GetGridItemView(*Simulation().Grid().GetItem(cell))->ViewTransform;
    }
};

TEST_F(BoardMotion, ARipplePushesItemsAwayByTheirDistance)
{
    const Switcher::LevelData level = Switcher::Testing::LevelFromPicture(fullBoard);
    for (const bool isTurned : {false, true})
    {
        SCOPED_TRACE(isTurned);
        Open(isTurned ? WithPets(level) : level);
        // With pets the board is turned by half, so a push away from the bomb has the opposite
        // sign on both axes.
        const float up = isTurned ? -1 : 1; // for the player
        RippleController ripples(Board(), flow.Settings);
        ripples.AddBombRipplePoint({4, 4});
        ripples.Update(0);
        ripples.Update(0.25f);
        EXPECT_NEAR(VisualAt({4, 7}).LocalPosition.y, up * 0.1568f, 1e-4f);
        // From {4, 4} this cell is 3 across and 4 up, yet both axes get the same 0.1134. The push
        // is halved between them and doesn't follow the line from the bomb.
        EXPECT_NEAR(VisualAt({7, 8}).LocalPosition.x, up * 0.2268f / 2, 1e-4f);
        EXPECT_NEAR(VisualAt({7, 8}).LocalPosition.y, up * 0.2268f / 2, 1e-4f);
        EXPECT_EQ(VisualAt({6, 6}).LocalPosition, Engine::Vec3f()) << "What the bomb strikes stands still";
        ripples.Update(0.25f);
        EXPECT_EQ(VisualAt({4, 7}).LocalPosition, Engine::Vec3f());
    }
}

TEST_F(BoardMotion, AShakeEndsWhereItBegan)
{
    Open(Switcher::Testing::LevelFromPicture(fullBoard));
    Engine::Object& board = Board().Owner();
    board.Get<ScreenShake>().SmallShake();
    Step(10);
    // The big shake begins while the small one has the board out of place. If it took that place
    // for its rest, the board would end beside its origin.
    board.Get<ScreenShake>().BigShake();
    Step(2);
    EXPECT_NE(board.LocalPosition, Engine::Vec3f());
    Step(30);
    EXPECT_EQ(board.LocalPosition, Engine::Vec3f());
}

TEST_F(BoardMotion, JobsOfALaterOrderWaitForTheOthers)
{
    Open(Switcher::Testing::LevelFromPicture("R G B"));
    std::string story;
    const auto job = [&](int order, char name)
    {
        // A job writes its letter small when it starts and as a capital one frame later, so the
        // story shows which jobs overlap. The name is captured by value, because the parameter is
        // gone by the time the job runs.
        return ViewJob{order,
                       [&story, name](SwitcherGridView& view) -> Engine::Task<>
                       {
                           story += name;
                           co_await view.Clock().NextFrame();
                           story += static_cast<char>(std::toupper(name));
                       }};
    };
    // The list is out of order on purpose. Jobs a and d share order 0 and run side by side,
    // "adAD"; b starts only when both have ended, "bB", and c comes last, "cC".
    Board().Start(ExecuteJobsAsync(Board(), {job(2, 'c'), job(0, 'a'), job(1, 'b'), job(0, 'd')}));
    Step(4);
    EXPECT_EQ(story, "adADbBcC");
}

TEST_F(BoardMotion, AFlipBookEndsWithItsFirstPictureOrAnother)
{
    Open(Switcher::Testing::LevelFromPicture("R G B"));
    auto& picture = Board().Owner().AddChild("Book").Add<Engine::SpriteRenderer>();
    auto& book = picture.Owner().Add<FlipBookAnimator>();
    book._target = picture;
    const std::vector pictures{VisualAt({0, 0}).FindInTree<Engine::SpriteRenderer>()->Picture,
                               VisualAt({1, 0}).FindInTree<Engine::SpriteRenderer>()->Picture};
    // The picture of a third color, so that it can't be mistaken for one of the two that the book
    // turns through.
    const auto end = VisualAt({2, 0}).FindInTree<Engine::SpriteRenderer>()->Picture;
    book.SetupView(pictures);
    book.Play();
    Step(2);
    EXPECT_EQ(picture.Picture, pictures[1]);
    // The book is not cut off: the next step still shows the picture it was at, and the last one
    // comes only when the round is through.
    book.StopWhenDone(end);
    Step();
    EXPECT_EQ(picture.Picture, pictures[1]);
    Step(10);
    EXPECT_EQ(picture.Picture, end);
}

TEST_F(BoardMotion, LightsThatRunOverABoardEndWithIt)
{
    Open(Switcher::Testing::LevelFromPicture(fullBoard));
    Board().DirectionHintSwitcher();
    Scene().Services().Get<TileHighlighter>().PlayHighlightWithDelay({8, 8}, 200);
    // The next level starts while the lights are still waiting or running.
    const Engine::Task<> start = Controller().StartAsync(LevelWith({}));
    while (!start.IsDone())
        Step();
    // Gives a delayed light time to show up on the new board, where there must be none.
    Step(60);
    EXPECT_TRUE(Board().ItemsTransform->AllInTree<VorskParticle>(Engine::Inactive::Skip).empty());
}

TEST_F(BoardMotion, AnItemThatLandsIsSquashedAndSpringsBack)
{
    Open(Switcher::Testing::LevelFromPicture(fullBoard));
    Engine::Object& visual = VisualAt({4, 4});
    Board().Start(LandItemAsync(Board(), *Simulation().Grid().GetItem({4, 4}), 0.1f));
    const auto expect = [&](float width, float height, float y)
    {
        // Steps by a fixed 50 milliseconds, so each call below checks a known moment of the
        // landing.
        flow.Stage.Step(std::chrono::milliseconds(50));
        EXPECT_NEAR(visual.LocalScale.x, width, 1e-4f);
        EXPECT_NEAR(visual.LocalScale.y, height, 1e-4f);
        EXPECT_NEAR(visual.LocalPosition.y, y, 1e-4f);
    };
    // The piece loses 0.0725 of its height and sinks by half of that, 0.03625, so that its foot
    // stays where it is.
    expect(1.0725f, 0.9275f, -0.03625f);
    // It has its shape back but is still a little above its place, by three tenths of the depth it
    // sank to. The next step brings it to rest.
    expect(1, 1, 0.010875f);
    expect(1, 1, 0);
}

TEST_F(BoardMotion, TheHoleOfABlastIsFullAgainAtOnce)
{
    std::string picture = fullBoard;
    // The first G of the picture is the second sign of the top line. That is cell {1, 8}, the one
    // tapped below.
    picture[picture.find('G')] = '|';
    Open(Switcher::Testing::Refill(Switcher::Testing::LevelFromPicture(picture)));
    // Pieces that drop in could otherwise match and open new holes, which would lengthen the
    // count.
    Simulation().Matcher().IsDisabled = true;
    const auto hasHole = [this]
    {
        const Switcher::CellGrid& grid = Simulation().Grid();
        for (int index = 0; index < grid.CellCount(); ++index)
            if (!grid.GetAtIndex(index).Item)
                return true;
        return false;
    };
    Tap({1, 8});
    // The tap doesn't empty a cell at once. Frames are counted from the first hole on, until no
    // cell lacks an item.
    while (!hasHole())
        Step();
    int frames = 0;
    for (; hasHole(); ++frames)
        Step();
    EXPECT_LT(frames, 60);
}

TEST_F(BoardMotion, ItemsAreSeenWhereTheyFallThroughAHole)
{
    Open(Switcher::Testing::LevelFromPicture(R"(
        # B G Y R B
        G # R B G Y
        R B G Y R B
        G Y R B G Y)"));
    // The texture of a mask has one pixel for each cell, row by row: in this board of six columns,
    // {1, 2} is pixel 1 + 2 * 6 = 13. A cell is open where that pixel is not fully transparent.
    const auto isOpen = [this](const Engine::SpriteMask& mask, int x, int y)
    { return mask.Picture->Texture->Pixels()[std::size_t(x + y * Simulation().Grid().Width())].a > 0; };
    EXPECT_FALSE(isOpen(*Board().Mask, 0, 3)) << "above the board";
    // This hole has a piece above it that can fall through, so items are shown here while the
    // ground is not. The hole at {0, 3} is in the top row and stays closed.
    EXPECT_TRUE(isOpen(*Board().Mask, 1, 2));
    EXPECT_FALSE(isOpen(*Board().GroundMask, 1, 2));
    EXPECT_TRUE(isOpen(*Board().GroundMask, 1, 1));
}

TEST_F(BoardMotion, AViewStaysUntilTheTickOfItsRemovalIsOver)
{
    Open(Switcher::Testing::LevelFromPicture(fullBoard));
    ItemViewRegistry& views = Board().Views;
    const Switcher::GridItem& leaving = *Simulation().Grid().GetItem({1, 1});
    const Switcher::GridItem& playingItsEnd = *Simulation().Grid().GetItem({2, 2});
    const Engine::Ref<GridItemView> left = views.GetGridItemView(leaving);
    const Engine::Ref<GridItemView> kept = views.GetGridItemView(playingItsEnd);
    // Queueing changes nothing yet, and the view can still be found by its item. RemovePending
    // then destroys this one. The other, queued with true, is no longer found by its item but
    // lives on until RemoveKeptAliveView is called with the view itself.
    views.QueueForRemoval(leaving, false);
    views.QueueForRemoval(playingItsEnd, true);
    EXPECT_TRUE(views.GetGridItemView(leaving));
    views.RemovePending();
    EXPECT_FALSE(left);
    EXPECT_TRUE(kept);
    EXPECT_FALSE(views.GetGridItemView(playingItsEnd));
    views.RemoveKeptAliveView(*kept);
    EXPECT_FALSE(kept);
}

TEST_F(BoardMotion, DevelopersReadTheStateOfItemsOnTheBoard)
{
    Open(Switcher::Testing::LevelFromPicture(fullBoard));
    auto& labels = Board().Owner().Get<BoardLabels>();
    labels.ShowItemViewDebug = true;
    Swipe({4, 4}, {5, 4});
    // Two steps in, the swap is still going on, so its states are there to be read.
    Step(2);
    std::string text;
    for (const Engine::Text* label : Board().Owner().AllInTree<Engine::Text>())
        text += label->Content;
    EXPECT_NE(text.find("Swapping, FirstMovedItem, HorizontalMove"), std::string::npos) << text;
    Show("labels");
}

// A piece under a finger moves, and comes to rest as it was, however often it is touched.
TEST_F(BoardMotion, APieceAnswersTheFinger)
{
    Open(Switcher::Testing::LevelFromPicture(fullBoard));
    const Engine::Object& picture =
        Board().Views.GetGridItemView(*Simulation().Grid().GetItem({4, 4}))->Foreground->Owner();
    const Engine::Vec3f rest = picture.LocalScale;
    // Each touch comes one step after the last, while the piece is still swollen. If that size
    // were taken for its rest, it would grow with every touch and never come back to the scale it
    // had.
    for (int touch = 0; touch < 5; ++touch)
    {
        Tap({4, 4});
        Step();
        EXPECT_GT(picture.LocalScale.x, rest.x * 1.02f);
    }
    Step(30);
    EXPECT_EQ(picture.LocalScale, rest);
}

TEST_F(BoardMotion, WhatDoesNotFollowTheFingerShakes)
{
    const struct
    {
        const char* What;
        // The same cell in From and To makes the touch a tap, a different one a swipe.
        GridCoordinate From;
        GridCoordinate To;
        bool Shakes;
    } touches[] = {{"a piece that is swapped back", {0, 0}, {1, 0}, false},
                   {"a chained piece", {0, 1}, {0, 0}, true},
                   {"a piece beside a chained one", {0, 0}, {0, 1}, true},
                   {"a piece beside a crate", {1, 0}, {2, 0}, true},
                   {"a piece at the edge", {0, 0}, {0, -1}, true},
                   {"a piece that is only touched", {0, 0}, {0, 0}, false},
                   {"a chained bomb", {1, 1}, {1, 1}, true},
                   {"a bomb", {3, 1}, {3, 1}, false}};
    for (const auto& [what, from, to, shakes] : touches)
    {
        // The first line is row 1, with the chained piece at {0, 1}, the chained bomb at {1, 1}
        // and the bomb at {3, 1}. The crate is at {2, 0}.
        Open(Switcher::Testing::LevelFromPicture("R+ O+ G O\nB Y x R"));
        // A bomb that goes off takes its view along within the two steps. The reference is then
        // empty, which counts as not shaking.
        const Engine::Ref<Engine::Object> visual = VisualAt(from);
        from == to ? Tap(from) : Swipe(from, to);
        Step(2);
        EXPECT_EQ(visual && visual->LocalRotation != Engine::Vec3f(), shakes) << what; // a bomb has gone
    }
}

// A window opens while a finger rests on a piece. What it does on the window moves nothing below.
TEST_F(BoardMotion, AFingerOnAWindowMovesNoPiece)
{
    Open(Switcher::Testing::LevelFromPicture(fullBoard));
    flow.Stage.Input.Press(0, ScreenAt({4, 4}));
    Step();
    // A child of the game screen that takes touches and, at 5000 by 5000, is large enough to cover
    // the whole board.
    Engine::Object& window = flow.Stage.Root().FindInTree<GameScreenView>()->Owner().AddChild("Window");
    window.Add<Engine::Rect>().SetSize({5000, 5000});
    window.Add<Engine::Image>().TakesTouches = true;
    std::string heard;
    const auto clicked =
        Board().Touches.CellClicked.Connect([&](const CellInteractionEvent&) { heard += "click "; });
    const auto dragged =
        Board().Touches.CellDragged.Connect([&](const CellInteractionEvent&) { heard += "drag "; });
    // The finger lifts where it was pressed, which would be a click on the cell if the window were
    // not in between.
    flow.Stage.Input.Lift(0, ScreenAt({4, 4}));
    Step();
    Swipe({1, 1}, {2, 1});
    EXPECT_EQ(heard, "");
    window.Destroy();
    // The same swipe is heard once the window is gone. That shows the listeners do work and the
    // silence before was due to the window.
    Swipe({1, 1}, {2, 1});
    EXPECT_EQ(heard, "drag ");
}

// The red and yellow pieces dress up from the bottom row on, one every 50 milliseconds. Who comes later comes
// dressed up, and who is under a cloud needs no time. Capitals are dressed up, a * is still in its gift box.
TEST_F(BoardMotion, PiecesDressUpOneAfterTheOther)
{
    flow.World.CousinsAvailable = {Switcher::GridColor::Red, Switcher::GridColor::Yellow};
    Switcher::LevelData level = Switcher::Testing::Refill(Switcher::Testing::LevelFromPicture(R"(
        G R R B
        R B G Y
        B G B G )"));
    // Cells are counted from the lowest row, so with four columns index 7 is {3, 1}, the yellow
    // piece.
    level.Grid->Cells[7].Overlay = Switcher::GridItemData{
        Switcher::GridItemType::Cloud, Switcher::GridColor::None, Switcher::GridItemConfig::Health1};
    Open(std::move(level));
    // Reads the board from the top row down, with a space between rows. The sign is the first
    // letter of the color's name.
    const auto picture = [this]
    {
        std::string board;
        for (int y = 2; y >= 0; --y)
            for (int x = 0; x < 4; ++x)
            {
                const Switcher::GridItem& piece = *Simulation().Grid().GetItem({x, y});
                const Engine::SpriteRenderer& shown = *Board().Views.GetGridItemView(piece)->Foreground;
                const bool isDressed = shown.Picture->Name.find("cousin") != std::string::npos;
                const char sign = Engine::EnumName(piece.Color)[0];
                board += !shown.IsEnabled() ? '*' : isDressed ? sign : static_cast<char>(std::tolower(sign));
                board += x == 3 && y > 0 ? " " : "";
            }
        return board;
    };
    const Engine::Task<> party = Controller().TriggerPiecesTransformationAsync();
    const auto after = [&](int milliseconds)
    {
        flow.Stage.Step(std::chrono::milliseconds(milliseconds));
        return picture();
    };
    EXPECT_EQ(picture(), "grrb *bgy bgbg");
    // At 50 milliseconds the red piece at {1, 2} gets its box. The yellow one under the cloud is
    // dressed at the same moment and takes up no turn.
    EXPECT_EQ(after(50), "g*rb *bgY bgbg");
    EXPECT_EQ(after(50), "g**b *bgY bgbg");
    // The boxes were put on at 0, 50 and 100 milliseconds. At 660 only the first has opened, at
    // 810 all three have.
    EXPECT_EQ(after(560), "g**b RbgY bgbg");
    EXPECT_EQ(after(150), "gRRb RbgY bgbg");
    // The last piece is dressed, but the task still runs for a while.
    EXPECT_FALSE(party.IsDone());
    after(220);
    EXPECT_TRUE(party.IsDone());

    // Brings the red piece up beside the other two. The three go, and of those that drop in, the
    // yellow one is dressed from the start.
    Swipe({0, 1}, {0, 2});
    Settle();
    EXPECT_EQ(picture(), "Yggb gbgY bgbg") << "a yellow one has dropped in";
}

} // namespace Vorsk::Game::Testing

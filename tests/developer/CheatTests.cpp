/*
 * Opens the cheat menu in a level by touch, puts each of its items on the board and looks at what
 * the level reports afterwards. A level in which a cheat was used reports no progress even with
 * its goals completed, while one left alone reports all of it. The tests go through real touches
 * and then watch the simulation's grid for the outcome.
 */
#include "analytics/GameRoundStatistics.h"
#include "developer/DeveloperAtPlay.h"
#include "developer/cheats/SwitcherCheatUIMenu.h"
#include "game/session/LevelLoss.h"

namespace Vorsk::Developer
{

using Switcher::GridColor;
using Switcher::GridItemType;

class Cheats : public DeveloperAtPlay
{
protected:
    SwitcherCheatUIMenu& Menu() { return InLevel<SwitcherCheatUIMenu>(); }
    // The upper right corner is at Screen.Size, so the distance is taken off both axes. Pressing
    // and lifting at one place makes it a tap.
    void PressAt(Engine::Vec2f fromUpperRight)
    {
        const Engine::Vec2f place = Game.Root->Stage().Screen.Size - fromUpperRight;
        Game.Touch(place, place);
    }
    // Where a piece of another colour lies.
    Switcher::GridCoordinate OtherPiece(GridColor color)
    {
        const Switcher::CellGrid& grid = Board().Simulation().Grid();
        for (int y = 0; y < grid.Height(); ++y)
            for (int x = 0; x < grid.Width(); ++x)
                if (const auto* item = grid.GetItem({x, y});
                    item && item->Type == GridItemType::Piece && item->Color != color)
                    return {x, y};
        return Switcher::GridCoordinate::Null;
    }
    // What the level reports of itself when the player leaves it.
    float ReportedProgress()
    {
        // The round is taken by reference before the level ends and read after it has been left.
        // No frame is stepped in between.
        Engine::Scope& level = Scene()->Game().Services();
        const auto& round = level.Get<Switcher::GameRoundStatistics>().GameRound();
        // With its goals completed an honest level reports 1, so a 0 can't come from a lack of
        // progress.
        Board().GoalsHandler().CompleteLevel();
        Game.Get<Engine::TaskScope>().Start(level.Get<Game::LevelLoss>().QuitToWorld(true));
        return round.LevelProgression;
    }
};

TEST_F(Cheats, OpenAndCloseInTheCorner)
{
    OpenLevel();
    EXPECT_FALSE(Menu().Owner().IsActive());
    // The corner is a square of 200 pixels: 201 on either axis misses it, while 200 on both still
    // hits.
    PressAt({201, 100});
    PressAt({100, 201});
    EXPECT_FALSE(Menu().Owner().IsActive());
    PressAt({200, 200});
    EXPECT_TRUE(Menu().Owner().IsActive());
    PressAt({1, 1});
    EXPECT_FALSE(Menu().Owner().IsActive());
}

TEST_F(Cheats, PutTheirItemWhereTheDeveloperTaps)
{
    OpenLevel();
    PressAt({100, 100});
    // In the order of the menu's buttons, since the two are matched by index.
    constexpr std::array<Switcher::GridItemTypeColor, 9> items{
        {{GridItemType::Piece, GridColor::Red},
         {GridItemType::Piece, GridColor::Blue},
         {GridItemType::Piece, GridColor::Green},
         {GridItemType::Piece, GridColor::Yellow},
         {GridItemType::Colorbomb, GridColor::None},
         {GridItemType::Bomb, GridColor::None},
         {GridItemType::Missile, GridColor::None},
         {GridItemType::LineblastHorizontal, GridColor::None},
         {GridItemType::LineblastVertical, GridColor::None}}};
    const std::vector<Engine::Button*> buttons = Menu().Owner().AllInTree<Engine::Button>();
    ASSERT_EQ(buttons.size(), items.size());
    const Switcher::CellGrid& grid = Board().Simulation().Grid();
    for (std::size_t i = 0; i < items.size(); ++i)
    {
        // Must not be of the wanted colour already, or the check below would succeed before
        // anything was placed.
        const Switcher::GridCoordinate cell = OtherPiece(items[i].Color);
        Tap(*buttons[i]);
        Game.TouchBoard({cell});
        // Asks the grid anew each time, because the cheat may put another item in the cell.
        const auto isThere = [&]
        {
            const Switcher::GridItem* item = grid.GetItem(cell);
            return item && item->Type == items[i].Type && item->Color == items[i].Color;
        };
        EXPECT_TRUE(Game.StepUntil(isThere, 60)) << i;
        // A new item can set off matches and falling pieces. The next cell is chosen once the
        // board is at rest, so that it doesn't move away under the tap.
        Game.StepUntil([&] { return Board().Simulation().IdleState().IsGridIdle(); });
    }
    EXPECT_TRUE(Board().HasCheated());
    EXPECT_EQ(ReportedProgress(), 0);
}

TEST_F(Cheats, LeaveOtherLevelsToReport)
{
    // The counterpart to the test above: the same way out of the level, but without a cheat.
    OpenLevel();
    EXPECT_FALSE(Board().HasCheated());
    EXPECT_EQ(ReportedProgress(), 1);
}

} // namespace Vorsk::Developer

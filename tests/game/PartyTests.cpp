/*
 * Checks how pieces of the party's colour are counted and shown as score pops. A swipe on a small
 * board makes the first match, and then the handle is called directly to see that counting stops
 * at the end of a level and starts from zero when it follows one again. A separate test covers
 * where a pop appears.
 */
#include "economy/WorldToGameContext.h"
#include "engine/stage/Object.h"
#include "game/CousinCurrencyHandle.h"
#include "game/GameTest.h"
#include "game/hud/GameScreenView.h"
#include "game/hud/SwitcherScorePop.h"
#include "switcher/BoardPicture.h"

#include <string>
#include <vector>

namespace Vorsk::Game::Testing
{

class Party : public GameTest
{
protected:
    std::vector<std::string> Pops()
    {
        std::vector<std::string> texts;
        for (const SwitcherScorePop* pop : flow.Stage.Root().AllInTree<SwitcherScorePop>())
            texts.push_back(pop->_text->Content);
        return texts;
    }
};

TEST_F(Party, CountsThePiecesInItsDressThatLeaveTogether)
{
    flow.World.CousinsAvailable = {Switcher::GridColor::Red};
    Open(Switcher::Testing::Refill(Switcher::Testing::LevelFromPicture(R"(
        R Y G B
        Y B R G
        R R B Y )")));
    // Made after Open because it takes the controller and the board of the running level.
    CousinCurrencyHandle party(flow.World, Controller(), Board(),
                               *flow.Stage.Root().FindInTree<GameScreenView>(), flow.Assets);
    party.FollowLevel();
    // Brings the red piece of the middle row down between two reds and a blue, so the bottom row
    // reads R R R.
    Swipe({2, 1}, {2, 0});
    while (Pops().empty())
        Step();
    EXPECT_EQ(Pops(), std::vector<std::string>{"+3"});
    EXPECT_EQ(party.GetCollected(), 3);
    Step(120);
    EXPECT_TRUE(Pops().empty());

    // Once the level is completed, further red pieces must leave the count at 3.
    Simulation().LevelCompletedPost.Raise();
    party.CollectPieces(*Simulation().Grid().GetItem({0, 2}));
    party.SpawnAllCollectedPopups();
    EXPECT_EQ(party.GetCollected(), 3);

    party.FollowLevel();
    int red = 0;
    const Switcher::CellGrid& grid = Simulation().Grid();
    for (int index = 0; index < grid.CellCount(); ++index)
    {
        // Each cell is expected to hold an item here, since the refill has had 120 frames to close
        // the gaps.
        const Switcher::GridItem& item = *grid.GetAtIndex(index).Item;
        red += item.Color == Switcher::GridColor::Red ? 1 : 0;
        party.CollectPieces(item);
    }
    party.SpawnAllCollectedPopups();
    EXPECT_EQ(party.GetCollected(), red) << "Another level counts anew.";
}

TEST(PartyPlace, IsInTheMiddle)
{
    // This is the middle of the outer bounds and not the average: y runs from 0 to 3 and gives
    // 1.5, where the average would be 1.
    EXPECT_EQ(CousinCurrencyHandle::FindMiddle({{0, 0}, {2, 0}, {1, 3}}), (Engine::Vec3f{1, 1.5f, 0}));
}

} // namespace Vorsk::Game::Testing

/*
 * Lets coins fly up from items and compares the coins on the stage with what the reward calculator
 * counts. A coin is in progress while it flies and part of the reward afterwards, whether it has
 * landed or was cut short. Flights and calculator belong to the scene, so a level has to be open
 * first.
 */
#include "economy/CoinRewardCalculator.h"
#include "game/GameTest.h"
#include "game/PlacedItems.h"
#include "game/views/AboveInterface.h"
#include "game/views/CoinSwitcherSpawnHandle.h"
#include "ui/effects/CanvasParticle.h"
#include "ui/lookups/UISpriteLookup.h"

namespace Vorsk::Game::Testing
{

using Switcher::GridItemType;

class CoinFlights : public GameTest
{
protected:
    // The cell must hold an item, as it is dereferenced.
    void Celebrate(Switcher::GridCoordinate cell)
    {
        Flights().SpawnCoinToBeCollectedCelebration(*Simulation().Grid().GetItem(cell),
                                                    Board().TransformSwitcherCoordToWorld(cell));
    }
    CoinSwitcherSpawnHandle& Flights() { return Scene().Services().Get<CoinSwitcherSpawnHandle>(); }
    CoinRewardCalculator& Rewards() { return Scene().Services().Get<CoinRewardCalculator>(); }
};

TEST_F(CoinFlights, CountOnceWhetherTheyLandOrAreCutShort)
{
    Open(LevelWith({{{2, 2}, GridItemType::Bomb}}));
    Celebrate({1, 1}); // a piece is worth nothing
    EXPECT_EQ(Rewards().RewardsInProgress, 0);
    Celebrate({2, 2});
    EXPECT_EQ(Rewards().RewardsInProgress, 1);
    Step(30);
    Show("celebration-coin");
    Step(60);
    EXPECT_EQ(Rewards().RewardsInProgress, 0);
    EXPECT_EQ(Rewards().GetCurrentReward(), 1);

    Celebrate({2, 2});
    Step(30);
    // The second coin is hidden in mid-air and the reward locked in. The 60 steps after that would
    // let it land and count again, but the total goes from 1 to 2 and no further.
    Flights().HideAllActiveFlyingCoinElements();
    Rewards().LockInReward();
    Step(60);
    EXPECT_EQ(Rewards().GetCurrentReward(), 2);
}

TEST_F(CoinFlights, EndWithTheirLevel)
{
    Switcher::LevelData level = LevelWith({{{1, 2}, GridItemType::Butterfly}});
    // Three are asked for, so hitting one butterfly doesn't finish the level.
    level.Config->Goals = {{GridItemType::Butterfly, Switcher::GridColor::None, 3}};
    Open(std::move(level));
    const Engine::Object& above = flow.Stage.Root().GetInTree<AboveInterface>().Owner();
    // The layer may have children of its own, so the count is compared with this and not with
    // zero.
    const std::size_t resting = above.Children().size();
    Hit({1, 2});
    Step(20);
    EXPECT_GT(above.Children().size(), resting);
    const Engine::Task<> next = Controller().StartAsync(LevelWith({}));
    while (!next.IsDone())
        Step();
    EXPECT_EQ(above.Children().size(), resting);
}

TEST_F(CoinFlights, ShowWhatAPetPays)
{
    Open(PetLevel(". . . . . . . . .\n. . . . . . . . .", Switcher::ZandorModeType::Lure));
    // Only an item that is worth something sends a coin, so a bomb takes the place of what was
    // there.
    Simulation().ReplaceItem({0, 0}, GridItemType::Bomb, Switcher::GridItemConfig::Default,
                             Switcher::GridItemState::None);
    Flights().SetupIfPetModeActive(true);
    Celebrate({0, 0});
    const auto flying = flow.Stage.Root().AllInTree<Shared::CanvasParticle>();
    ASSERT_EQ(flying.size(), 1);
    const auto& sprites = flow.Services().Get<Shared::UISpriteLookup>();
    EXPECT_EQ(flying.front()->image->Picture,
              sprites.UICouisinPiece.at({GridItemType::Piece, Switcher::GridColor::Red}));
}

} // namespace Vorsk::Game::Testing

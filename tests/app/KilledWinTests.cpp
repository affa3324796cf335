#include "LongRun.h"
#include "app/PlayerInLevel.h"
#include "people/SaveLureManager.h"

#include <algorithm>
#include <chrono>
#include <random>

namespace Vorsk::Shared
{

// Somebody whose phone ends the game at any moment between his last goal and his rest at home, and again on
// the way there.
//     SWITCHER_LONG_TESTS=1 build/release/app_tests --gtest_filter='KilledWins.*' --gtest_random_seed=1
class KilledWins : public PlayerInLevel
{
protected:
    struct Kind
    {
        int Level;
        int Moves; // with what the level pays, they make 40 coins
        bool IsAboutPet;
    };

    void Win(const Kind& kind)
    {
        auto& yard = Game.Get<SaveLureManager>();
        yard.Reset();
        yard.TrySavePet({.id = Guest}, 3);
        Game.Get<ILevelProgressionManager>().SetLevelStreak(0);
        Game.Get<ICurrencyInventory>().Deposit({Consumable::SocialBooster2, std::chrono::hours(1)}, "test");
        Own(Consumable::Coin, 500);
        Game.Get<LifeManager>().SetLife(3);
        OpenLevel(kind.Level);
        Board().Simulation().Moves().SetAmount(kind.Moves);
        ReachGoals();
        _most = 0;
    }

    // Touches what leads home, sooner or later.
    void GoHome(int frames)
    {
        const int patience = 1 + Roll(120);
        for (int frame = 0; frame < frames; ++frame)
        {
            Game.Step();
            _most = std::max(_most, WonCoins());
            if (frame % patience != 0 || !Scene())
                continue;
            if (InLevel<Game::WinScreenView>().Owner().IsActive())
                Game.Tap(*InLevel<Game::WinScreenView>().playButton);
            else if (Roll(4) == 0)
                Game.TouchBoard({}); // skips the end
        }
    }

    void Rest()
    {
        ASSERT_TRUE(Game.StepUntilIn("World"));
        Game.Step(200);
    }

    void CheckAccount(const Kind& kind)
    {
        EXPECT_EQ(Game.Get<ILevelProgressionManager>().CurrentLevel(), kind.Level + 1);
        EXPECT_EQ(Game.Get<LifeManager>().Life(), 3);
        EXPECT_GE(Owned(Consumable::Coin), 500 + 80);
        EXPECT_LE(Owned(Consumable::Coin), 500 + _most) << "power-ups that the end makes are worth some too";
        const std::vector<CollectedPet> pets = Game.Get<SaveLureManager>().CollectedPets().AllPets();
        ASSERT_EQ(pets.size(), kind.IsAboutPet ? 2u : 1u);
        EXPECT_EQ(pets[0].EatenFoodAmount, kind.IsAboutPet ? 0 : 1);
        EXPECT_EQ(pets.back().EatenFoodAmount, kind.IsAboutPet ? 0 : 1);
        EXPECT_EQ(pets.back().StartFoodAmount, kind.IsAboutPet ? 2 : 3);
    }

    int Roll(int count) { return std::uniform_int_distribution(0, count - 1)(_chance); }

    static constexpr std::int64_t Guest = -1100;

private:
    int _most = 0; // that the level was seen to bring
    std::mt19937 _chance{7 + std::uint32_t(testing::UnitTest::GetInstance()->random_seed())};
};

TEST_F(KilledWins, AreBookedOnce)
{
    constexpr Kind kinds[] = {{21, 20, false}, {20, 30, true}, {24, 30, true}};
    for (int kill = 0; kill < (IsLongRun ? 1000 : 9) && !HasFailure(); ++kill)
    {
        const Kind& kind = kinds[kill % std::size(kinds)];
        Win(kind);
        const int frames = 1 + Roll(1000);
        SCOPED_TRACE("kill " + std::to_string(kill) + ", after " + std::to_string(frames) + " frames");
        GoHome(frames);
        Game.Kill();
        EXPECT_GE(Owned(Consumable::Coin), 500 + 80) << "before anything else changes the wallet";
        for (int again = Roll(3); again > 0; --again)
        {
            Game.Step(Roll(60));
            Game.Kill();
        }
        Rest();
        CheckAccount(kind);
        const int coins = Owned(Consumable::Coin);
        Game.Kill();
        Rest();
        CheckAccount(kind);
        EXPECT_EQ(Owned(Consumable::Coin), coins);
    }
}

} // namespace Vorsk::Shared

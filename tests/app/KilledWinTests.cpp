#include "LongRun.h"
#include "app/PlayerInLevel.h"
#include "people/SaveLureManager.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <optional>
#include <random>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// Somebody whose phone ends the game at any moment between his last goal and his rest at home, and again on
// the way there. Whatever a kill in one of those frames would leave is kept while he plays, and then tried.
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

    void OpenLevel(const Kind& kind)
    {
        auto& yard = Game.Get<SaveLureManager>();
        yard.Reset();
        yard.TrySavePet({.id = -1100}, 3);
        Game.Get<ILevelProgressionManager>().SetLevelStreak(0);
        Game.Get<ICurrencyInventory>().Deposit({Consumable::SocialBooster2, std::chrono::hours(1)}, "test");
        Own(Consumable::Coin, 500);
        auto& lives = Game.Get<LifeManager>();
        lives.SetLife(LifeManager::MaxLives); // so that none grows back for half an hour
        lives.SetLife(3);
        PlayerInLevel::OpenLevel(kind.Level);
        Board().Simulation().Moves().SetAmount(kind.Moves);
    }

    // Answers what kills would leave, each once, and counts the moments.
    std::vector<std::filesystem::path> Win()
    {
        std::vector<std::filesystem::path> moments;
        std::optional<std::string> last;
        _most = 0;
        ReachGoals();
        const Engine::Connection stepped = Game.Stepped.Connect(
            [&]
            {
                ++Moments;
                _most = std::max(_most, WonCoins());
                auto written = Engine::ReadFile(Engine::UserDataFolder() / "preferences");
                if (written == last)
                    return;
                last = std::move(written);
                moments.push_back(Game.Folder / ("moment" + std::to_string(Moments)).c_str());
                Game.KeepWritten(moments.back());
            });
        const int patience = 1 + Roll(120); // until he touches what leads home
        for (int atHome = 0, frame = 0; atHome < (IsLongRun ? 600 : 120); ++frame)
        {
            Game.Step();
            atHome += !Scene();
            if (frame % patience != 0 || !Scene())
                continue;
            if (InLevel<Game::WinScreenView>().Owner().IsActive())
                Game.Tap(*InLevel<Game::WinScreenView>().playButton);
            else if (Roll(4) == 0)
                Game.TouchBoard({}); // skips the end
        }
        return moments;
    }

    void Rest() { ASSERT_TRUE(IsLongRun ? Game.StepUntilHome() : Game.StepUntilIn("World")); }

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

    int Roll(int count) { return std::uniform_int_distribution(0, count - 1)(Chance); }

    int Moments = 0;
    std::mt19937 Chance{7 + std::uint32_t(testing::UnitTest::GetInstance()->random_seed())};

private:
    int _most = 0; // that the level was seen to bring
};

TEST_F(KilledWins, AreBookedOnce)
{
    // All pets go home at midnight.
    Game.Clock.Advance(std::chrono::days(1) - Game.Clock.UtcNow().TimeOfDay());
    constexpr Kind kinds[] = {{21, 20, false}, {20, 30, true}, {12, 30, true}};
    for (int win = 0; win < (IsLongRun ? 15 : 3) && !HasFailure(); ++win)
    {
        const Kind& kind = kinds[win % std::size(kinds)];
        OpenLevel(kind);
        std::vector<std::filesystem::path> moments = Win();
        std::ranges::shuffle(moments, Chance);
        if (!IsLongRun)
            moments.resize(std::min<std::size_t>(moments.size(), 2));
        for (const std::filesystem::path& moment : moments)
        {
            SCOPED_TRACE("win " + std::to_string(win) + ", " + moment.filename().string());
            Game.StartFrom(moment);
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
    RecordProperty("moments", Moments);
}

} // namespace Vorsk::Shared

/*
 * Taps at random through the game while a scripted store pays, pays twice, refuses or stays
 * silent. A handler on currency changes checks that coins leave at a known price and counts the
 * large gains as purchases. The handler has to be connected again after each restart, and is cut
 * while the test itself sets amounts. At the end the number of different confirmed purchases must
 * equal the number of gains, and on the way there must be a way home from wherever the taps have
 * led.
 */
#include "LongRun.h"
#include "app/PlayerAtHome.h"
#include "economy/store/OvrinIAPManager.h"

#include <algorithm>
#include <random>
#include <set>
#include <string>
#include <vector>

namespace Vorsk::Shared
{

// Somebody who taps anywhere at any speed, closes the game at any moment, and has a store that answers as it
// likes.
class HastyPlayer : public PlayerAtHome
{
protected:
    HastyPlayer() { Watch(); }

    // Gives 0 to count - 1, so count has to be at least 1.
    int Roll(int count) { return std::uniform_int_distribution(0, count - 1)(_chance); }

    void Restart()
    {
        Game.Restart();
        Watch();
    }

    // Coins leave for three boosters or for lives, at their price, and come for money.
    void Watch()
    {
        // Boosters have to arrive before their coins leave: going from 0 to 3 sets _got to 3, and
        // then a fall from 2000 to 1100 coins passes as a price of 900.
        _changes = Game.Get<ICurrencyInventory>().CurrencyChanged.Connect(
            [this](Consumable consumable, std::int32_t now, std::int32_t before)
            {
                if (consumable != Consumable::Coin)
                    _got = now - before;
                else if (now < before)
                {
                    const bool isForBoosters =
                        _got == 3 && (before - now == 900 || before - now == 1500 || before - now == 1900);
                    // The price has to be taken before the lives are filled, as with five of them
                    // 900 coins no longer count as paid for lives.
                    const bool isForLives = before - now == 900 && Game.Get<LifeManager>().Life() < 5;
                    EXPECT_TRUE(isForBoosters || isForLives) << before - now << " coins are gone";
                    // The same three boosters cannot explain a second loss of coins.
                    _got = 0;
                }
                else if (now - before >= FewestCoinsSold)
                    ++Bought;
            });
    }

    void BecomePoor()
    {
        // Setting the coins from 2000 to 500 would look like a charge of 1500, and setting them
        // higher could look like a purchase.
        _changes.Disconnect();
        Game.Get<LifeManager>().InfiniteLives = false;
        Game.Get<LifeManager>().SetLife(0);
        Own(Consumable::Coin, Roll(3000));
        for (const Consumable booster : CurrencyGroup::PreGameBoosters)
            Own(booster, 0);
        Watch();
    }

    void TapAnywhere()
    {
        const std::vector<const ButtonView*> buttons = Game.Buttons();
        if (Roll(10) == 0 || buttons.empty())
        {
            const Engine::Vec2f pixel{float(Roll(540)), float(Roll(960))};
            Game.Touch(pixel, pixel);
        }
        else
            Game.Tap(*buttons[std::size_t(Roll(int(buttons.size())))]);
        // With buttons on the screen, two times out of three at most two frames pass, so the next
        // tap comes while the last one still has its effect.
        Game.Step(buttons.empty() || Roll(3) == 0 ? Roll(60) : Roll(3));
    }

    // Whatever is open can be left by touch alone.
    bool LeadsHome()
    {
        // A round closes one page, or waits if there is nothing to close. Two waits are 1260
        // frames, or 21 seconds at 60 frames a second, longer than the 12 seconds within which the
        // store answers.
        for (int taps = 0; taps < 30; ++taps)
        {
            Game.Step(30);
            if (Game.Root->Scenes().Name() != "World")
                return true; // in a level
            const std::vector<const ButtonView*> buttons = Game.Buttons();
            if (std::ranges::find(buttons, &Game.Home().Play) != buttons.end())
                return true;
            const auto out = std::ranges::find_if(buttons,
                                                  [](const ButtonView* button)
                                                  {
                                                      const std::string& name = button->Owner().Name;
                                                      return name == "Close" || name == "Continue" ||
                                                             name == "Leave" || name == "Home"; // the page
                                                  });
            if (out != buttons.end())
                Game.Tap(**out);
            else
                Game.Step(60 * 10); // the store works
        }
        return false;
    }

    // Everything that is sold for money has coins with it; gifts have fewer.
    static constexpr int FewestCoinsSold = 250;
    // Belongs to the test and not to the game, so it goes on counting over restarts.
    int Bought = 0;

private:
    std::mt19937 _chance{7};
    Engine::Connection _changes;
    int _got = 0;
};

TEST_F(HastyPlayer, IsNeverChargedTwiceNorStuck)
{
    using enum Engine::StoreAnswer;
    const int taps = IsLongRun ? 10'000 : 300;
    for (int tap = 0; tap < taps && !HasFailure(); ++tap)
    {
        // An answer stays until it has been used, and then the next one is drawn.
        if (Game.Store.Script.empty())
            Game.Store.Script = {{std::array{Paid, PaidTwice, Refused, None}[std::size_t(Roll(4))],
                                  std::chrono::milliseconds(Roll(12'000))}};
        if (Game.Root->Scenes().Name() == "Game")
            ComeHomeAt(6 + Roll(60));
        if (Roll(20) == 0)
            BecomePoor();
        TapAnywhere();
        if (tap % 100 == 99)
            EXPECT_TRUE(LeadsHome()) << "after " << tap + 1 << " taps";
        if (Roll(100) == 0)
            Restart();
    }
    // The last purchase may still be open. After the restart 900 frames pass, or 15 seconds, more
    // than the slowest answer takes.
    Restart();
    Game.Step(60 * 15);
    // The set drops repeats: a purchase confirmed twice counts once, and must have brought its
    // coins once.
    EXPECT_EQ(std::set(Game.Store.Confirmed.begin(), Game.Store.Confirmed.end()).size(), std::size_t(Bought));
    // Without a purchase the line above would compare 0 with 0 and prove nothing.
    EXPECT_GT(Bought, 0);
}

} // namespace Vorsk::Shared
